import { expect, it, vi } from 'vitest'
import { listen } from './http'
import { decryptDes } from '../src/runtime/ciphers'
import { keys } from '../src/keys'

it('an edit of the code leaves what was done, and opens no further server', async () => {
  let { answerInDevelopment } = await import('./development')
  const server = `http://localhost:${await listen((request, response) => answerInDevelopment(request, response, () => undefined), 0)}`
  const get = async (path: string) => (await fetch(server + path)).text()
  const servers = async () => JSON.parse(decryptDes(await get('/static/tavrel.jpg'), keys.des)) as { url: string }[]

  await fetch(`${server}/api-pro/common/sendCode?phone=13700000001`, { method: 'POST' })
  const [outbox, known] = [await get('/demo/outbox'), await servers()]
  expect(outbox).toContain('13700000001')
  vi.resetModules()
  ;({ answerInDevelopment } = await import('./development'))
  expect(await get('/demo/outbox')).toBe(outbox)
  expect(await servers()).toEqual(known)
  expect(await (await fetch(`${known[1]!.url}/demo/outbox`)).text()).toBe(outbox)
})
