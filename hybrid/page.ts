import '@/styles/theme.css'
import '@/styles/global.css'
import './page.css'

/** How every web page beside the app looks: in the colours of the learner's school, where the app has left them. */
try {
  document.documentElement.className = `theme-${JSON.parse(localStorage.themeName)}`
} catch {
  // Opened outside the app: its own colours.
}
