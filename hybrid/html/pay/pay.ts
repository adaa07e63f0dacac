/*
 * Mounts `PayForm` at `#form`, after `../../page` has run.
 */
import { createApp } from 'vue'
import '../../page'
import PayForm from './PayForm.vue'

createApp(PayForm).mount('#form')
