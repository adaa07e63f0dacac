import { createBrowserHistory } from './browser-history'
import { createStack, type Stack } from './stack'
import type { PageDefinition } from './types'

/** Where the app lives on its server. */
export const BASE = import.meta.env.BASE_URL

/** The way from page to page. Set before the app's launch; the stack is empty until its first page opens. */
export let navigation: Stack

export function installPages(pages: PageDefinition[]): Stack {
  navigation = createStack({ pages, browser: createBrowserHistory(BASE) })
  return navigation
}
