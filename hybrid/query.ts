import { decodeQuery } from '@/runtime/pages/address'

/** A value as it stands in the page's address: still encoded, which is how the services take it. Its name may be written in any case. */
export function getQueryVariable(name: string): string {
  for (const pair of location.search.slice(1).split('&')) {
    const [key = '', ...value] = pair.split('=')
    if (key.toLowerCase() === name.toLowerCase()) return value.join('=')
  }
  return ''
}

/** The same as a person reads it. */
export const queryText = (name: string): string => decodeQuery(`text=${getQueryVariable(name)}`).text!

/** Puts what the address says into the elements `data-query="<name>"`, as text. Without a value they keep their own. */
export function fillFromQuery(): void {
  for (const place of document.querySelectorAll<HTMLElement>('[data-query]')) {
    place.textContent = queryText(place.dataset.query!) || place.textContent
  }
}
