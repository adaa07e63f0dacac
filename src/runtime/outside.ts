import { log } from './log'

/** Hands a web address to the phone's browser, and with it the App Store's pages to the store. */
export function openOutside(address: string): void {
  if (/^https?:\/\//i.test(address)) open(address, '_blank', 'noopener')
  else log.error('not a web address', address)
}

/** Opens the phone's dialler with the number filled in. */
export function dial(number: string): void {
  Object.assign(document.createElement('a'), { href: `tel:${number.replace(/[^\d+*#,]/g, '')}` }).click()
}
