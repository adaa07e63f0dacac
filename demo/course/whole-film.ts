import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { withTicket } from './tickets'

/** Our films are smaller than real lessons: behind each follows so many times as much of nothing, in a box that players skip. */
const FILLING = 3
const PART = 100_000
const PART_MS = 100

/** Where the whole of a film lies for who may keep it; `address`: where it is played. */
export const wholeFilm = (address: string): string => withTicket(address.replace('/videos/', '/videos/whole/'))

async function lessonOf(file: string): Promise<Buffer> {
  const film = await readFile(file)
  const filling = Buffer.alloc(film.length * FILLING)
  filling.writeUInt32BE(filling.length)
  filling.write('free', 4)
  return Buffer.concat([film, filling])
}

/** Sends a film to keep, or the rest of it, at the speed of a phone's line: 1 MB/s. */
export async function sendWhole(file: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const lesson = await lessonOf(file)
  const start = Number(/^bytes=(\d+)-$/.exec(request.headers.range ?? '')?.[1] ?? -1)
  const headers = { 'content-type': 'video/mp4', 'cache-control': 'no-store', 'accept-ranges': 'bytes' }
  if (start >= lesson.length) return void response.writeHead(416, { 'content-range': `bytes */${lesson.length}` }).end()
  const rest = lesson.subarray(Math.max(start, 0))
  const range = { 'content-range': `bytes ${start}-${lesson.length - 1}/${lesson.length}` }
  response.writeHead(start < 0 ? 200 : 206, { ...headers, 'content-length': rest.length, ...(start >= 0 && range) })
  for (let at = 0; at < rest.length && !response.destroyed; at += PART) {
    response.write(rest.subarray(at, at + PART))
    await wait(PART_MS)
  }
  response.end()
}
