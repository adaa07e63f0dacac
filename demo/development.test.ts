/*
 * Checks that the outbox outlives a fresh import of the development module.
 */
import { expect, it, vi } from 'vitest'
import { listen } from './http'

it('an edit of the code leaves what was done', async () => {
  let { answerInDevelopment } = await import('./development')
  // The arrow reads the variable at each request, so the running server uses the newly imported
  // function later on.
  const server = `http://localhost:${await listen((request, response) => answerInDevelopment(request, response, () => undefined), 0)}`
  const get = async (path: string) => (await fetch(server + path)).text()

  await fetch(`${server}/api-pro/common/sendCode?phone=13700000001`, { method: 'POST' })
  const outbox = await get('/demo/outbox')
  expect(outbox).toContain('13700000001')
  // Without this the second import would return the cached module and prove nothing.
  vi.resetModules()
  ;({ answerInDevelopment } = await import('./development'))
  expect(await get('/demo/outbox')).toBe(outbox)
})
