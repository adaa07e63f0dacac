import { createHmac, randomBytes } from 'node:crypto'

/**
 * A film opens by its address alone, since neither a video nor a television can say who watches. So who may have it is
 * decided where the address is handed out, and that one holds for this long.
 */
const LIFE = 12 * 60 * 60_000
const key = randomBytes(32)

/** Only the school can write a ticket, so it needs to remember none. */
const ticketFor = (path: string, ends: number): string => `${ends}.${createHmac('sha256', key).update(`${path} ${ends}`).digest('hex')}`

/** From the folder of the films on. */
const pathOf = (address: string): string => address.slice(address.indexOf('/videos/'))

/** The film's address with a ticket; each time it is another one. */
export const withTicket = (address: string): string => `${address}?ticket=${ticketFor(pathOf(address), Date.now() + LIFE)}`

export const withTickets = <T extends { playURL: string }>(urls: T[]): T[] => urls.map((url) => ({ ...url, playURL: withTicket(url.playURL) }))

export function isOpen(url: string): boolean {
  const [, path = '', ticket, ends] = /^([^?]+)\?ticket=((\d+)\.\w+)$/.exec(url) ?? []
  return Number(ends) > Date.now() && ticket === ticketFor(pathOf(path), Number(ends))
}
