import '@/styles/theme.css'
import '@/styles/global.css'
import './page.css'
import { showHandedOver } from './message'

/** How every web page beside the app begins: in the colours of the learner's school, where the app has left them. */
try {
  showHandedOver()
  document.documentElement.className = `theme-${JSON.parse(localStorage.themeName)}`
} catch {
  // Opened outside the app, or where the browser keeps nothing: its own colours.
}
