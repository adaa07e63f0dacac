/*
 * Shows the contract that the address names; with neither `contractId` nor `recordId` there,
 * `info` is undefined.
 */
import { createApp } from 'vue'
import '../../page'
import ContractText from './ContractText.vue'
import { linkedContract } from './signing-session'

createApp(ContractText, { info: linkedContract() }).mount('#contract')
