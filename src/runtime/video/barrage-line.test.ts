import { expect, test, vi } from 'vitest'
import { httpRequest } from '../http'
import { createBarrageLine } from './barrage-line'

vi.mock('../http', () => ({ httpRequest: vi.fn() }))

const idsSent = () => vi.mocked(httpRequest).mock.calls.map(([{ data }]) => (data as { id: string }).id)

test('a comment without an answer has failed, and is known when it is sent again; a new one is another', async () => {
  const sent = vi.fn()
  const line = createBarrageLine('/cloud', { accept: () => undefined, sent })
  line.setVideo('film')
  const item = { content: '加油', fc: '0xffffff', pt: 1000 }
  vi.mocked(httpRequest).mockRejectedValueOnce(new Error('no answer')).mockResolvedValue({ status: 200, statusText: '', body: {} })
  await line.send(item)
  await line.send({ ...item, pt: 9000 })
  await line.send(item)
  expect(sent.mock.calls).toEqual([[false], [true], [true]])
  const [first, again, other] = idsSent()
  expect(again).toBe(first)
  expect(other).not.toBe(first)
})
