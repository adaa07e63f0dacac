/*
 * Mounts `OtherApp` for the call centre; `settings.callApp` is spread last, so it wins over the
 * values here.
 */
import { createApp } from 'vue'
import '../page'
import { settings } from '../settings'
import OtherApp from './OtherApp.vue'

createApp(OtherApp, { name: '呼叫中心', lines: ['来电去电，一处接听', '通话记录自动归入客户名下'], ...settings.callApp }).mount('#page')
