import { inject, reactive, type Reactive } from 'vue'
import { OPENED_PAGE } from './use-page'

/**
 * A store that belongs to one opened page and is shared by its components: made at the page's first call, gone when it closes.
 * Returns how they get at it.
 */
export const registerModuleCustom =
  <Store extends object>(setup: () => Store): (() => Reactive<Store>) =>
  () => {
    const page = inject(OPENED_PAGE)
    if (!page) throw new Error('a page store outside a page')
    if (!page.stores.has(setup))
      page.stores.set(
        setup,
        page.scope.run(() => reactive(setup())),
      )
    return page.stores.get(setup) as Reactive<Store>
  }
