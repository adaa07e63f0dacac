import './styles/shop-themes.css'
import type { Component } from 'vue'

type PageModule = { default: Component }

export { startsOffline } from './runtime/starts-offline'

/** Every other page has one, so it comes with where they lie. */
export { default as PagedList } from './components/PagedList.vue'

// Pages begin with a small letter, as their addresses do; a page's own components, beside it, with a capital.
const files = import.meta.glob<PageModule>(['./{views,pages,packages,sample}/**/[a-z]*.vue', '!./views/homes/home/home.vue'])

/** Fetches a page's own chunk; an address without a file yet shows a placeholder. */
export async function loadPage(path: string): Promise<PageModule> {
  const page = await (files[`.${path}.vue`] ?? (() => import('./components/Placeholder.vue')))()
  // Texts that came later than the page's answers would push away what stands below them. Where it fails, they fetch it themselves.
  void import('./components/RichText.vue').catch(() => undefined)
  return page
}
