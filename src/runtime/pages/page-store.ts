import { inject, reactive, type Reactive } from 'vue'
import { navigation } from './navigation'
import type { OpenedPage } from './opened-page'
import { OPENED_PAGE } from './use-page'

export interface PageStore<Store> {
  /** The store of the page that the calling component belongs to; made at the page's first call. */
  (): Reactive<Store>
  /** For code outside the page: the store of the topmost page that has one of this name. */
  topmost(): Reactive<Store> | undefined
}

/** A store that belongs to one opened page: fresh when the page loads, gone when it closes. */
export function definePageStore<Store extends object>(
  name: string,
  setup: () => Store,
  created?: (page: OpenedPage) => void,
): PageStore<Store> {
  const use = (): Reactive<Store> => {
    const page = inject(OPENED_PAGE)
    if (!page) throw new Error(`${name} outside a page`)
    if (!page.stores.has(name)) {
      created?.(page)
      page.stores.set(name, page.scope.run(() => reactive(setup())))
    }
    return page.stores.get(name) as Reactive<Store>
  }
  use.topmost = () => {
    const page = [...navigation.pages()].reverse().find((opened) => opened.stores.has(name))
    return page?.stores.get(name) as Reactive<Store> | undefined
  }
  return use
}
