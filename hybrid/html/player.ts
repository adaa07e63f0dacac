/*
 * Mounts `WebPlayer` at `#player`; `virtual:glyphs.css` comes from the build, not from a file
 * beside this one.
 */
import { createApp } from 'vue'
import 'virtual:glyphs.css'
import '../page'
import WebPlayer from './WebPlayer.vue'

createApp(WebPlayer).mount('#player')
