import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'

/** In bytes: some 15 s of our smallest films. */
const ANSWER = 100_000
const ANSWER_MS = 12_000

/**
 * Sends a film hardly faster than it plays, as a busy service does. An answer brings some seconds and ends when most of them
 * are played: so the player has little in hand, and soon notices that the network is gone.
 */
export async function sendPaced(file: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const film = await readFile(file)
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? []
  const start = Math.min(Number(from ?? 0), film.length - 1)
  const answer = film.subarray(start, Math.min(start + ANSWER, Number(to || Infinity) + 1))
  response.writeHead(206, {
    'content-type': 'video/mp4',
    'cache-control': 'no-store',
    'content-range': `bytes ${start}-${start + answer.length - 1}/${film.length}`,
    'content-length': answer.length,
  })
  response.write(answer.subarray(0, -1))
  if (answer.length === ANSWER) await wait(ANSWER_MS)
  response.end(answer.subarray(-1))
}
