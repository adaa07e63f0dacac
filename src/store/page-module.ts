import { definePageStore, type PageStore } from '@/runtime'
import { useScreen } from './screen'

/**
 * The store of one page, named after it. Registering it raises the loading overlay, which the page's first answer
 * lowers; a page that has something to show at once passes `showLoadding: false`.
 */
export function registerModuleCustom<Store extends object>(
  name: string,
  module: () => Store,
  { showLoadding = false }: { showLoadding?: boolean } = { showLoadding: true },
): PageStore<Store> {
  return definePageStore(name, module, () => {
    const screen = useScreen()
    screen.setIsLoadding(showLoadding)
    screen.setIsLoaddingBg(showLoadding)
  })
}
