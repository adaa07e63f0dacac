/*
 * Mounts `DownloadPage` at `#page`, after `../page` has run.
 */
import { createApp } from 'vue'
import '../page'
import DownloadPage from './DownloadPage.vue'

createApp(DownloadPage).mount('#page')
