import { createPinia, setActivePinia } from 'pinia'
import { createApp } from 'vue'
import { vi } from 'vitest'
import { installPages, navigation } from './runtime'
import { toAddress } from './runtime/pages/address'
import { OpenedPage } from './runtime/pages/opened-page'
import { OPENED_PAGE } from './runtime/pages/use-page'

/** For unit tests: opens a page that is in front and draws nothing, on a fresh phone, and runs in it what its script would. */
export function openPage<Result>(script: () => Result, query = ''): { page: OpenedPage; result: Result } {
  localStorage.clear()
  sessionStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  const definition = { title: '', buttons: [], path: '/test', tab: false, component: () => new Promise<never>(() => undefined) }
  const page = new OpenedPage(definition, toAddress(`/test?${query}`), 0)
  vi.spyOn(navigation, 'top').mockReturnValue(page)
  const app = createApp({}).provide(OPENED_PAGE, page)
  const result = app.runWithContext(() => page.scope.run(script)!)
  page.loaded = true
  page.show()
  return { page, result }
}
