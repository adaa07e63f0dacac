import { onScopeDispose } from 'vue'
import { definePageStore, type PageStore } from '@/runtime'
import { coverFirstLoad, hideLoadingCustom } from './loading'

/**
 * The store of one page, named after it. It covers the page until its first answer; a page that has something to show at
 * once passes `showLoadding: false`.
 */
export function registerModuleCustom<Store extends object>(
  name: string,
  module: () => Store,
  { showLoadding = false }: { showLoadding?: boolean } = { showLoadding: true },
): PageStore<Store> {
  return definePageStore(name, module, (page) => {
    if (!showLoadding) return
    coverFirstLoad(page.id)
    page.scope.run(() => onScopeDispose(() => hideLoadingCustom(page.id)))
  })
}
