/** Whether it leads to the web. Any other address that comes from outside may run a script as one of our own. */
export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address)
