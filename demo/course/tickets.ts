import { createHmac, randomBytes } from 'node:crypto'

/**
 * Neither a video nor a television, nor a phone that has scanned a code, can say who watches: what they open opens by its
 * address alone. So who may have it is decided where the address is handed out, and that one holds for this long.
 */
const LIFE = 12 * 60 * 60_000
const key = randomBytes(32)

/** Only the school can write a ticket, so it needs to remember none. */
const ticketFor = (path: string, ends: number): string => `${ends}.${createHmac('sha256', key).update(`${path} ${ends}`).digest('hex')}`

/** Files are asked for without their folder's name. */
const pathOf = (address: string): string => address.replace(/^.*\/static(?=\/)/, '')

/** The address with a ticket; each time it is another one. */
export const withTicket = (address: string): string => `${address}?ticket=${ticketFor(pathOf(address), Date.now() + LIFE)}`

export const withTickets = <T extends { playURL: string }>(urls: T[]): T[] => urls.map((url) => ({ ...url, playURL: withTicket(url.playURL) }))

export function isOpen(url: string): boolean {
  const [, path = '', ticket, ends] = /^([^?]+)\?ticket=((\d+)\.\w+)$/.exec(url) ?? []
  return Number(ends) > Date.now() && ticket === ticketFor(pathOf(path), Number(ends))
}
