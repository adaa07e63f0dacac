/** Whether it leads to the web. Any other address that comes from outside may run a script as one of our own. */
export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address)

/** Undefined unless it leads to the web. `URL.canParse` is unknown to iPhones that stay on iOS 16. */
export function partsOf(address: string): URL | undefined {
  try {
    return isWebAddress(address) ? new URL(address) : undefined
  } catch {
    return undefined
  }
}
