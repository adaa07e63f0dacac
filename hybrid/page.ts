import '@/styles/theme.css'
import '@/styles/global.css'
import './page.css'
import { leadThroughForms } from '@/runtime/next-field'
import { showHandedOver } from './message'

leadThroughForms()

/** How every web page beside the app begins: in the colours of the learner's school, where the app has left them. */
try {
  showHandedOver()
  document.documentElement.className = `theme-${JSON.parse(localStorage.themeName)}`
} catch {
  // Opened outside the app, or where the browser keeps nothing: its own colours.
}
