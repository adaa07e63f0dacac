/*
 * Drives a barrage line while `httpRequest` is mocked, so that each test decides what the server
 * answers. The first follows the id that goes out with a comment through a failure, a repeat and a
 * new one; the second follows the fetching of comments through a useless answer and another try.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { httpRequest } from '../http'
import { createBarrageLine } from './barrage-line'

vi.mock('../http', () => ({ httpRequest: vi.fn() }))

const answer = (body: unknown, status = 200) => ({ status, statusText: '', body })
beforeEach(() => void vi.mocked(httpRequest).mockReset())

const idsSent = () => vi.mocked(httpRequest).mock.calls.map(([{ data }]) => (data as { id: string }).id)

test.each([
  ['without an answer', () => Promise.reject(new Error('no answer'))],
  ['whose answer a server on the way has lost', () => Promise.resolve(answer('<html>', 502))],
])('a comment %s has failed, and is known when it is sent again; a new one is another', async (_, lose) => {
  const sent = vi.fn()
  const line = createBarrageLine('/cloud', { accept: () => undefined, sent })
  line.setVideo('film')
  const item = { content: '加油', fc: '0xffffff', pt: 1000 }
  vi.mocked(httpRequest).mockImplementationOnce(lose).mockResolvedValue(answer({}))
  await line.send(item)
  // A different place doesn't matter: the id is kept because the content is the same.
  await line.send({ ...item, pt: 9000 })
  // The success before has cleared the remembered id, so even the same content gets a new one.
  await line.send(item)
  expect(sent.mock.calls).toEqual([[false], [true], [true]])
  const [first, again, other] = idsSent()
  expect(again).toBe(first)
  expect(other).not.toBe(first)
})

test('comments that come as no list are asked for again, and a row that is missing costs nobody the others', async () => {
  vi.useFakeTimers()
  const accept = vi.fn()
  const line = createBarrageLine('/cloud', { accept, sent: () => undefined })
  line.setVideo('film')
  const item = { content: '加油', fc: '0xffffff', pt: 9000 }
  vi.mocked(httpRequest).mockResolvedValueOnce(answer('<html>')).mockResolvedValueOnce(answer({ data: [null, item] }))
  await line.reach(1)
  expect(accept).not.toHaveBeenCalled()
  // Until this pause is over, `reach` would return without asking.
  vi.advanceTimersByTime(10_000)
  // 9000 ms lies past 5 s, so the item passes; `null` has no place to compare and drops out.
  await line.reach(5)
  expect(accept).toHaveBeenCalledWith([item])
  vi.useRealTimers()
})
