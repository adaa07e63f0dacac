import { log } from './log'

function isWebAddress(address: string): boolean {
  const is = /^https?:\/\//i.test(address)
  if (!is) log.error('not a web address', address)
  return is
}

/** Hands a web address to the phone's browser, and with it the App Store's pages to the store. */
export function openOutside(address: string): void {
  if (isWebAddress(address)) open(address, '_blank', 'noopener')
}

/** Puts a web page in the app's own place. It leads back by the browser's back key, or by the address of one of our pages. */
export function leaveFor(address: string): void {
  if (isWebAddress(address)) location.assign(address)
}

/** Opens the phone's dialler with the number filled in. */
export function dial(number: string): void {
  Object.assign(document.createElement('a'), { href: `tel:${number.replace(/[^\d+*#,]/g, '')}` }).click()
}
