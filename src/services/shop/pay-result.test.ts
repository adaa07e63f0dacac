/*
 * Follows `usePayResult` through minutes of polling on fake timers, with the order's record mocked
 * and the wallet's confirmation always refused. The shared `paid` flag plays the shop's knowledge,
 * so flipping it lets the next poll find the payment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { getOrderDetail, type OrderInfo } from './my-orders'
import { usePayResult } from './pay-result'

vi.mock('./my-orders', () => ({ getOrderDetail: vi.fn() }))
vi.mock('./payment', () => ({ renewBalance: vi.fn() }))
vi.mock('./checkout-payment', () => ({ reportTask: vi.fn() }))

let paid = false
beforeEach(() => {
  vi.useFakeTimers()
  paid = false
  vi.mocked(getOrderDetail).mockImplementation(async () => ({ orderId: '7', payType: 'weixin', paid }) as OrderInfo)
})
afterEach(() => vi.useRealTimers())

/** The shop hears of no payment unless it says so. */
const open = (query: string) =>
  openPage(() => {
    useSession().setUserInfo({ userId: 7 })
    return usePayResult('7', { confirm: () => Promise.reject('未收到支付结果'), refused: '订单支付异常' })
  }, query)

test.each([
  ['unsure=1', '支付结果确认中', '暂未收到付款'],
  ['', '订单支付异常', '订单支付异常'],
])('a payment that the shop hears of after minutes is found while the page stays open: %s', async (query, soon, late) => {
  const { result, page } = open(query)
  // Past the first 2000 ms: the plain page has had its confirmation refused by now, while the
  // unsure page still has checks ahead.
  await vi.advanceTimersByTimeAsync(2500)
  expect(result.payResult).toBe(soon)
  // The unsure page's checks end after 2 + 3 + 5 + 8 = 18 seconds, which turns its wording to the
  // late one.
  await vi.advanceTimersByTimeAsync(180_000)
  expect(result.payResult).toBe(late)
  paid = true
  // Polls are 15 seconds apart by now, so 20 seconds contain at least one.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(result.payResult).toBe('支付成功')
  const calls = vi.mocked(getOrderDetail).mock.calls.length
  await vi.advanceTimersByTimeAsync(60_000)
  expect(getOrderDetail).toHaveBeenCalledTimes(calls)
  page.close()
})

test('a payment that came too late and was given back is no success', async () => {
  // Both `paid` and a refund are set, because the refund has to win over the payment.
  const refunded = { orderId: '7', paid: true, refundStatus: 2, refundReasonWap: '该团已满员' } as unknown as OrderInfo
  vi.mocked(getOrderDetail).mockResolvedValue(refunded)
  const { result, page } = open('unsure=1')
  await vi.advanceTimersByTimeAsync(100)
  expect(result).toMatchObject({ payResult: '已退款', reason: '该团已满员' })
  page.close()
})
