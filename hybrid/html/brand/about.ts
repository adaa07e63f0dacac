/*
 * Mounts `BrandAbout` at `#site`, with the style sheet that the home page loads too.
 */
import { createApp } from 'vue'
import './brand.css'
import BrandAbout from './BrandAbout.vue'

createApp(BrandAbout).mount('#site')
