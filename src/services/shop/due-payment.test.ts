/*
 * Takes one payment of order 7 through fake time, to show how long it stays locked and how often
 * the shop is asked.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { openPage } from '@/testing'
import { useDuePayment } from './due-payment'

afterEach(() => void vi.useRealTimers())

test('an order that was tried to be paid is locked until the shop has answered, which is asked until it does', async () => {
  vi.useFakeTimers()
  const orders = shallowRef<object[]>([])
  const renew = vi.fn(async () => undefined)
  const { result: payment } = openPage(() => useDuePayment({ shown: () => orders.value, renew }))
  const order = { orderId: '7', payPrice: '1' }
  // A new array each time, as the watcher on `shown` runs only for another list; advancing by 0
  // lets it run.
  const answer = (): Promise<unknown> => ((orders.value = []), vi.advanceTimersByTimeAsync(0))

  payment.begin('7')
  // Asked for before the payment has ended: it tells nothing of that.
  await answer()
  expect(payment.isSettling(order)).toBe(true)
  void payment.settle('7')
  // Asked at once, after 5 s and after 10 s: three times.
  await vi.advanceTimersByTimeAsync(11_000)
  expect([payment.isSettling(order), renew.mock.calls.length]).toEqual([true, 3])
  await answer()
  expect(payment.isSettling(order)).toBe(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(renew).toHaveBeenCalledTimes(3)
})
