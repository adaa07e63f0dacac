import { encodeQR } from 'qr'

/** A code that leads to an address of the host that has served the page. */
export const codeFor = (address: string): string =>
  `data:image/svg+xml,${encodeURIComponent(encodeQR(new URL(address, location.href).href, 'svg', { ecc: 'medium' }))}`
