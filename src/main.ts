import './styles/theme.css'
import './styles/global.css'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { pages } from './pages'
import { installPages, log, navigation, startApp } from './runtime'

installPages(pages)

const app = createApp(App)
app.config.errorHandler = (error, _instance, where) => log.error(where, error)
app.use(createPinia())

startApp({ launch: () => {}, show: () => {} })
navigation.start()
app.mount('#app')
