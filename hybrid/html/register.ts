/*
 * Mounts `RegisterPage` at `#page`, after `../page` has run.
 */
import { createApp } from 'vue'
import '../page'
import RegisterPage from './RegisterPage.vue'

createApp(RegisterPage).mount('#page')
