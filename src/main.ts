/*
 * Builds the Vue app and brings it to its first screen, then fetches what can wait. Error
 * handling, the store and the global components come first, then the pages and the server address,
 * and only then is anything started and mounted. Components that the first screen can do without
 * are registered by name at once, but their code is loaded on demand. Of the style sheets, later
 * ones win over earlier ones of equal weight, so their order matters.
 */
import 'vant/es/style/base.css'
import './styles/theme.css'
import './styles/global.css'
import { createPinia } from 'pinia'
import { createApp, type Component } from 'vue'
import App from './App.vue'
import { tellUnheard } from './calls/refusals'
import { restoreServerUrl } from './calls/server'
import CustomContainer from './components/container/CustomContainer.vue'
import MainButton from './components/MainButton.vue'
import NavigationBar from './components/NavigationBar.vue'
import PageLink from './components/PageLink.vue'
import { pages } from './pages'
import { installPages, navigation, onUnheard, quietLine, startApp, untilFetched, whenNeeded } from './runtime'
import { launch, show } from './start'

const app = createApp(App)
app.config.errorHandler = tellUnheard
onUnheard(tellUnheard)
// This also makes the store the active one, so it can be used outside components from here on.
app.use(createPinia())
const everywhere = { CustomContainer, MainButton, NavigationBar, PageLink }
for (const [name, component] of Object.entries(everywhere)) app.component(name, component)
// Not part of the first screen.
for (const name of ['NoRows', 'PageFoot', 'PagedList'] as const)
  app.component(
    name,
    whenNeeded<Component>(async () => ({ default: (await import('./page-files'))[name] })),
  )
app.component(
  'RichText',
  whenNeeded(() => import('./components/RichText.vue')),
)
app.component(
  'WebView',
  whenNeeded(() => import('./runtime/WebView.vue')),
)

installPages(pages)
// All that follows waits for this, so nothing is started or mounted before the address is
// restored.
await restoreServerUrl()
startApp({ launch, show })
navigation.start()
app.mount('#app')
// Most glyphs are needed later than the first screen, and other pages later still.
requestAnimationFrame(() => setTimeout(() => untilFetched(() => import('virtual:glyphs.css'))))
// Not awaited, so it holds up nothing. `prepare` comes out of the fetched module and can run only
// after it has arrived.
void quietLine()
  .then(() => untilFetched(() => import('./page-files')))
  .then(({ prepare }) => prepare())
