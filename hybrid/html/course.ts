/*
 * A click on `#tell` shows an alert and, once that is closed, sends the app a message.
 */
import '@/components/main-button.css'
import '../page'
import { tellApp } from '../tell-app'

document.getElementById('tell')!.onclick = () => {
  alert('向应用发送消息')
  tellApp({ action: 'message' })
}
