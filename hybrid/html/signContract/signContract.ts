import { createApp } from 'vue'
import '../../page'
import SignaturePad from './SignaturePad.vue'
import './signContract.css'

// A line drawn down the page would otherwise scroll it, and the arrow keys would too.
document.body.addEventListener('touchmove', (event) => event.preventDefault(), { passive: false })
addEventListener('keydown', (event) => event.key.startsWith('Arrow') && event.preventDefault())

createApp(SignaturePad).mount('#pad')
