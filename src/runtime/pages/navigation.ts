import { createBrowserHistory } from './browser-history'
import type { OpenedPage } from './opened-page'
import { toAddress, type QueryInput } from './address'
import { createStack, type Stack } from './stack'
import type { PageAddress, PageDefinition, TabPath } from './types'

/** Where the app lives on its server. */
export const BASE = import.meta.env.BASE_URL

interface Navigation extends Omit<Stack, 'open' | 'replace' | 'switchTab' | 'fetch'> {
  open(to: PageAddress, query?: QueryInput, from?: OpenedPage): Promise<boolean>
  replace(to: PageAddress, query?: QueryInput, from?: OpenedPage): Promise<boolean>
  switchTab(to: TabPath, from?: OpenedPage): Promise<boolean>
  fetch(to: PageAddress): Promise<void>
}

/**
 * The way from page to page. Set before the app's launch; the stack is empty until its first page opens. An address that
 * isn't written in the code, such as a link from a service, is followed.
 */
export let navigation: Navigation

/** Under which a browser opens a page of the app. */
export const browserAddress = (to: string, query?: QueryInput): string => location.origin + BASE + toAddress(to, query).full.slice(1)

export function installPages(pages: PageDefinition[]): Navigation {
  navigation = createStack({ pages, browser: createBrowserHistory(BASE) })
  return navigation
}
