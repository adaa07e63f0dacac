import { expect, test, vi } from 'vitest'
import { messages } from '@/runtime'
import { useAction } from './action'

test('a burst of taps is one job; another row of a list can be dealt with meanwhile', async () => {
  const ends: (() => void)[] = []
  const job = vi.fn((_row: number) => new Promise<void>((resolve) => ends.push(resolve)))
  const remove = useAction(job, (row) => row)
  const taps = [remove(1), remove(1), remove(2)]
  expect(job.mock.calls).toEqual([[1], [2]])
  ends[0]!()
  expect(await Promise.all(taps.slice(0, 2))).toEqual([true, false])
  expect(remove.busy).toBe(true)
  ends[1]!()
  await taps[2]
  expect(remove.busy).toBe(false)
})

test('a refusal is shown, and the next tap tries again', async () => {
  const order = useAction(() => Promise.reject('商品库存不足'))
  expect(await order()).toBe(false)
  expect(messages.toast?.text).toBe('商品库存不足')
  messages.toast = null
  await order()
  expect(messages.toast).not.toBe(null)
})
