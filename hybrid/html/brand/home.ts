/*
 * Mounts `BrandHome` at `#site`, with the style sheet shared with the about page.
 */
import { createApp } from 'vue'
import './brand.css'
import BrandHome from './BrandHome.vue'

createApp(BrandHome).mount('#site')
