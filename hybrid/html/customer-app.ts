/*
 * Mounts `OtherApp` for customer management; whatever `settings.customerApp` also names replaces
 * the values here.
 */
import { createApp } from 'vue'
import '../page'
import { settings } from '../settings'
import OtherApp from './OtherApp.vue'

createApp(OtherApp, { name: '客户管理', lines: ['客户资料随身带', '跟进记录、待办提醒，随时查看'], ...settings.customerApp }).mount('#page')
