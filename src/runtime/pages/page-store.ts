import { inject, reactive, type Reactive } from 'vue'
import type { OpenedPage } from './opened-page'
import { OPENED_PAGE } from './use-page'

/** The store of the page that the calling component belongs to; made at the page's first call. */
export type PageStore<Store> = () => Reactive<Store>

function pageOf(name: string): OpenedPage {
  const page = inject(OPENED_PAGE)
  if (!page) throw new Error(`${name} outside a page`)
  return page
}

/** A store that belongs to one opened page: fresh when the page loads, gone when it closes. */
export const definePageStore =
  <Store extends object>(name: string, setup: () => Store): PageStore<Store> =>
  () => {
    const page = pageOf(name)
    if (!page.stores.has(name)) page.stores.set(name, page.scope.run(() => reactive(setup())))
    return page.stores.get(name) as Reactive<Store>
  }

/** What the page's own script holds, as such a store. */
export const namePageStore = (name: string, state: object): void => void pageOf(name).stores.set(name, reactive(state))
