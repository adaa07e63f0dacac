/*
 * Mounts `BindPage` at `#page`, once the setup in `../page` has run.
 */
import { createApp } from 'vue'
import '../page'
import BindPage from './BindPage.vue'

createApp(BindPage).mount('#page')
