import { expect, test } from 'vitest'
import { address, ask } from '../../testing'

const film = `${address}/static/videos/listen-360.mp4`

async function switchOn(wifi: string): Promise<string> {
  return (await ask('POST /demo/tv/on', { name: '客厅电视', wifi })).body.data
}

/** What the television's page does once a phone has sent it something. */
async function answer(id: string, plays: boolean): Promise<string> {
  const { cast } = (await ask(`POST /demo/tv/${id}/news`, { version: 0 })).body.data
  await ask(`POST /demo/tv/${id}/tried`, { cast: cast.id, plays })
  return cast.address
}

test('a television is found in its own Wi-Fi only, until it is switched off', async () => {
  const id = await switchOn('楼上')
  const found = async (wifi: string) => (await ask('GET /demo/tv/found', { wifi })).body.data
  expect(await found('楼上')).toEqual([{ id, name: '客厅电视' }])
  expect(await found('楼下')).toEqual([])
  await ask(`POST /demo/tv/${id}/off`)
  expect(await found('楼上')).toEqual([])
  expect((await ask(`POST /demo/tv/${id}/cast`, { address: film })).status).toBe(404)
})

test.for([true, false])('a phone hears that its film plays only once it does: %s', async (plays) => {
  const id = await switchOn('')
  const [{ status }, path] = await Promise.all([ask(`POST /demo/tv/${id}/cast`, { address: film }), answer(id, plays)])
  expect([status, path]).toEqual([plays ? 200 : 504, film])
})

test.for(['', 'javascript:alert(1)', 'blob:http://localhost/1', '/static/../demo', 'http://localhost:1/mobile/'])(
  'a television opens our films only, not %s',
  async (other) => expect((await ask(`POST /demo/tv/${await switchOn('')}/cast`, { address: other })).status).toBe(400),
)

test('who has lost the television to another phone steers it no more', async () => {
  const id = await switchOn('')
  const [{ body }] = await Promise.all([ask(`POST /demo/tv/${id}/cast`, { address: film }), answer(id, true)])
  const steer = async () => (await ask(`POST /demo/tv/${id}/steer`, { cast: body.data, isPaused: true })).status
  expect(await steer()).toBe(200)
  void ask(`POST /demo/tv/${id}/cast`, { address: film })
  await expect.poll(steer).toBe(409)
})
