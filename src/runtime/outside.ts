import { isWebAddress } from '@/utils/web-address'
import { log } from './log'

function leadsOut(address: string): boolean {
  const leads = isWebAddress(address)
  if (!leads) log.error('not a web address', address)
  return leads
}

/** Hands a web address to the phone's browser, and with it the App Store's pages to the store. */
export function openOutside(address: string): void {
  if (leadsOut(address)) open(address, '_blank', 'noopener')
}

/** Puts a web page in the app's own place. It leads back by the browser's back key, or by the address of one of our pages. */
export function leaveFor(address: string): void {
  if (leadsOut(address)) location.assign(address)
}

/** Opens the phone's dialler with the number filled in. */
export function dial(number: string): void {
  Object.assign(document.createElement('a'), { href: `tel:${number.replace(/[^\d+*#,]/g, '')}` }).click()
}
