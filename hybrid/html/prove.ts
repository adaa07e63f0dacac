/*
 * Mounts `YearlyProof` at `#proof`, after `../page` has run.
 */
import { createApp } from 'vue'
import '../page'
import YearlyProof from './YearlyProof.vue'

createApp(YearlyProof).mount('#proof')
