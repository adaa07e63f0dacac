/*
 * Renders a single button back to `contract.html`, which names no contract and so opens the held
 * one.
 */
import { createApp, h } from 'vue'
import '../../page'
import LeadOnButton from '../../LeadOnButton.vue'
import './signSuccess.css'

createApp(() => h(LeadOnButton, { to: './contract.html' }, () => '查看合同')).mount('#contract')
