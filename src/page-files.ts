import './styles/shop-themes.css'
import type { Component } from 'vue'
import { leadThroughForms } from './runtime/next-field'
import { startsOffline } from './runtime/starts-offline'

type PageModule = { default: Component }

/** Most other pages have them, so they come with where those lie. */
export { default as NoRows } from './components/NoRows.vue'
export { default as PageFoot } from './components/PageFoot.vue'
export { default as PagedList } from './components/PagedList.vue'

// Pages begin with a small letter, as their addresses do; a page's own components, beside it, with a capital.
const files = {
  ...import.meta.glob<PageModule>(['./{views,pages,packages}/**/[a-z]*.vue', '!./views/homes/home/home.vue']),
  ...import.meta.glob<PageModule>('./sample/*.vue', { base: '../tests' }),
}

// The first screen has no form.
leadThroughForms()

/** What draws the services' texts. Where it came later than the answers, it would push away what stands below them. */
const fetchTexts = (): void => void import('./components/RichText.vue').catch(() => undefined)

/** Once the first screen stands: for the other pages, and for starts without a network. */
export function prepare(): void {
  fetchTexts()
  startsOffline()
}

/** Fetches a page's own chunk. */
export async function loadPage(path: string): Promise<PageModule> {
  const page = await files[`.${path}.vue`]!()
  fetchTexts()
  return page
}
