/*
 * Tests the demo television by playing both sides over HTTP: the phone, which knows only the
 * public id, and the television's page, which uses its secret key. Casting and steering answer
 * only after the television has reacted, so the tests run both sides at once; awaiting the phone
 * first would end in its timeout.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { address, ask } from '../../testing'

const film = `${address}/static/videos/listen-360.mp4`

interface Television {
  /** The phones' name for it. */
  id: string
  /** Its own. */
  key: string
}

const found = async (wifi: string) => (await ask('GET /demo/tv/found', { wifi })).body.data

/**
 * A Wi-Fi of its own for each television makes the first one found the right one, whatever other
 * tests have switched on.
 */
async function switchOn(wifi: string = randomUUID()): Promise<Television> {
  const key = (await ask('POST /demo/tv/on', { name: '客厅电视', wifi })).body.data
  return { key, id: (await found(wifi))[0].id }
}

/** What the television's page does once a phone has sent it something. */
async function answer({ key }: Television, plays: boolean): Promise<string> {
  // A new television has version 0 and a cast raises it, so this waits for the cast or answers at
  // once if it came first.
  const { cast } = (await ask(`POST /demo/tv/${key}/news`, { version: 0 })).body.data
  await ask(`POST /demo/tv/${key}/tried`, { cast: cast.id, plays })
  return cast.address
}

test('a television is found in its own Wi-Fi only, until it is switched off', async () => {
  const { id, key } = await switchOn('楼上')
  expect(await found('楼上')).toEqual([{ id, name: '客厅电视' }])
  expect(await found('楼下')).toEqual([])
  await ask(`POST /demo/tv/${key}/off`)
  expect(await found('楼上')).toEqual([])
  // The id has stopped working along with the key.
  expect((await ask(`POST /demo/tv/${id}/cast`, { address: film })).status).toBe(404)
})

test.for([true, false])('a phone hears that its film plays only once it does: %s', async (plays) => {
  const television = await switchOn()
  // The cast is held until `tried` arrives: true lets it succeed, false turns it into a 504.
  const [{ status }, path] = await Promise.all([ask(`POST /demo/tv/${television.id}/cast`, { address: film }), answer(television, plays)])
  expect([status, path]).toEqual([plays ? 200 : 504, film])
})

// Judged by the path after resolving: '/static/../demo' becomes '/demo', and '' becomes '/',
// neither of which lies in a folder of films.
test.for(['', 'javascript:alert(1)', 'blob:http://localhost/1', '/static/../demo', 'http://localhost:1/mobile/'])(
  'a television opens our films only, not %s',
  async (other) => expect((await ask(`POST /demo/tv/${(await switchOn()).id}/cast`, { address: other })).status).toBe(400),
)

test('a phone hears where the film is once the television has done what it was told, and nothing more when another one has it', async () => {
  const television = await switchOn()
  const [{ body }] = await Promise.all([ask(`POST /demo/tv/${television.id}/cast`, { address: film }), answer(television, true)])
  const steer = () => ask(`POST /demo/tv/${television.id}/steer`, { cast: body.data, isPaused: true })
  const news = (known: object) => ask(`POST /demo/tv/${television.key}/news`, known)
  // The cast made it version 1, so asking with 0 is answered at once.
  const { version } = (await news({ version: 0 })).body.data
  const steered = steer()
  // Still reports version 1, so second 7 doesn't count as obeying; the answer brings version 2.
  const told = await news({ version, second: 7, isPaused: false })
  // Reporting version 2 is what releases the phone's call, with 8.5. Not awaited, as this call
  // itself now waits for further news.
  void news({ version: told.body.data.version, second: 8.5, isPaused: true })
  expect((await steered).body.data).toEqual({ second: 8.5, isPaused: true })
  // Not awaited, since no television tries this film. Its new cast makes the phone's old cast id
  // invalid, and polling allows for the time until it has arrived.
  void ask(`POST /demo/tv/${television.id}/cast`, { address: film })
  await expect.poll(async () => (await steer()).status).toBe(409)
})

test('who finds a television learns neither what it plays nor how to steer it, and can’t switch it off', async () => {
  const television = await switchOn()
  await Promise.all([ask(`POST /demo/tv/${television.id}/cast`, { address: film }), answer(television, true)])
  // The id is no key, so `news` and `tried` find nothing; `steer` does take the id but lacks the
  // cast's own.
  for (const job of ['news', 'tried', 'steer']) expect((await ask(`POST /demo/tv/${television.id}/${job}`, { version: 0 })).status).not.toBe(200)
  await ask(`POST /demo/tv/${television.id}/off`)
  // The film is still there under the real key, so switching off by id had no effect.
  expect((await ask(`POST /demo/tv/${television.key}/news`, { version: 0 })).body.data.cast.address).toBe(film)
})
