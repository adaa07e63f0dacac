import { createApp } from 'vue'
import '../../page'
import { leadOn } from '../../lead-on'
import ContractText from './ContractText.vue'
import { openedContract } from './signing-session'

createApp(ContractText, { info: openedContract(), signing: true }).mount('#contract')

// The browser may bring the page back as it was left, and the contract may be signed by now.
addEventListener('pageshow', ({ persisted }) => persisted && void leadOn(location.href))
