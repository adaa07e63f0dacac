/*
 * Mounts `LoginForm` at `#form`, with `login.css` imported after the component.
 */
import { createApp } from 'vue'
import '../../page'
import LoginForm from './LoginForm.vue'
import './login.css'

createApp(LoginForm).mount('#form')
