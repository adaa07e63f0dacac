import { encodeQR } from 'qr'

/** Picture of a code that leads to this address. */
export const qrCode = (address: string): string =>
  `data:image/svg+xml;base64,${btoa(encodeQR(address, 'svg').replace('<svg', '<svg width="490" height="490"'))}`
