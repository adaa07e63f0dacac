/*
 * Checks that a reminder stays silent while a payment runs on a front page, and afterwards reaches
 * only the member it was begun for. Each case holds a payment open by keeping its resolver, then
 * settles it under fake timers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { messages } from '@/runtime'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { duringPayment, remindMember } from './order-reminders'

beforeEach(() => {
  openPage(() => undefined)
  messages.modals = []
  useSession().setUserInfo({ userId: 1 })
})

test.each([
  ['who ordered, once nothing is being paid any more', () => undefined, 1],
  ['nobody else', () => useSession().clearUserInfo(), 0],
])('of an order that needs looking after hears %s', async (_, change, heard) => {
  vi.useFakeTimers()
  let end = (): void => undefined
  void duringPayment({ isFront: () => true }, () => new Promise<void>((resolve) => (end = resolve)))
  remindMember({ content: '尚未支付', confirmText: '查看订单', to: '/packages/shop/pages/order_details/index' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(messages.modals).toHaveLength(0)
  change()
  end()
  // `remindMember` looks again every 300 ms, so one second surely covers its next look.
  await vi.advanceTimersByTimeAsync(1000)
  expect(messages.modals).toHaveLength(heard)
  vi.useRealTimers()
})
