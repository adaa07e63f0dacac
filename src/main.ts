import 'vant/es/style/base.css'
import './styles/theme.css'
import './styles/global.css'
import './styles/shop-themes.css'
import { createPinia } from 'pinia'
import { createApp, defineAsyncComponent } from 'vue'
import App from './App.vue'
import CustomContainer from './components/container/CustomContainer.vue'
import NavigationBar from './components/NavigationBar.vue'
import PageLink from './components/PageLink.vue'
import { pages } from './pages'
import { installPages, log, navigation, startApp } from './runtime'
import { restoreServerUrl } from './services/server'
import { launch, show } from './start'

const app = createApp(App)
app.config.errorHandler = (error, _instance, where) => log.error(where, error)
app.use(createPinia())
app.component('CustomContainer', CustomContainer).component('NavigationBar', NavigationBar).component('PageLink', PageLink)
// Not part of the first screen.
app.component('PagedList', defineAsyncComponent(() => import('./components/PagedList.vue')))
app.component('RichText', defineAsyncComponent(() => import('./components/RichText.vue')))
app.component('WebView', defineAsyncComponent(() => import('./runtime/WebView.vue')))

installPages(pages)
await restoreServerUrl()
startApp({ launch, show })
navigation.start()
app.mount('#app')
// Most glyphs are needed later than the first screen.
requestAnimationFrame(() => setTimeout(() => import('virtual:glyphs.css')))
