/*
 * Sends a change whose answer is lost and checks what the caller learns from a look at the order.
 * The calls to the shop are mocked, while the code behind the three changes that joins sending and
 * looking runs for real. The first test has the look right after the loss, the second a later try,
 * when the first look has failed too.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { isRefusal, refuse, UNANSWERED, unanswered, type Refusal } from '@/calls'
import { orderComment, orderRefundVerify } from './after-sale'
import { getOrderDetail, orderCancel, type OrderInfo } from './my-orders'
import { askRefund, cancelOrder, reviewProduct } from './order-changes'

// The mock has these two functions only: a test of `takeOrder` or `deleteOrder` needs `orderTake`
// or `orderDel` here as well.
vi.mock('./my-orders', () => ({ getOrderDetail: vi.fn(), orderCancel: vi.fn() }))
vi.mock('./after-sale', () => ({ orderComment: vi.fn(), orderRefundVerify: vi.fn() }))

/**
 * Gives each case an order number of its own, so that none meets the unanswered try of another.
 */
let orders = 0
/** What the shop answers when it is asked for the order: a record, or why there is none. */
const answering = (answer: Partial<OrderInfo> | Refusal): void =>
  void vi.mocked(getOrderDetail).mockImplementation(() => (isRefusal(answer) ? Promise.reject(answer) : Promise.resolve(answer as OrderInfo)))
const gone = refuse('refused', '订单不存在')

const reviewed = (isReply: boolean) => ({ orderInfoList: [{ unique: 2, isReply }] }) as OrderInfo

const changes = {
  cancel: { call: orderCancel, change: (orderId: string) => cancelOrder({ id: 1, orderId }) },
  refund: { call: orderRefundVerify, change: (uni: string) => askRefund({ uni } as Parameters<typeof askRefund>[0]) },
  review: { call: orderComment, change: (orderNo: string) => reviewProduct({ orderNo, unique: 2 } as Parameters<typeof reviewProduct>[0]) },
}

beforeEach(() => {
  vi.resetAllMocks()
  setActivePinia(createPinia())
})

// Being gone proves a cancellation but no refund, which needs a `refundStatus` other than 0; a
// review needs `isReply` on its line or status 3.
test.each<[keyof typeof changes, string, Partial<OrderInfo> | Refusal, boolean]>([
  ['cancel', 'is gone', gone, true],
  ['cancel', 'is still there', { refundStatus: 0 }, false],
  ['cancel', 'can’t be asked for', UNANSWERED, false],
  ['cancel', 'can’t be told by a shop in trouble', unanswered('系统异常'), false],
  ['refund', 'is in a refund', { refundStatus: 1 }, true],
  ['refund', 'isn’t in a refund', { refundStatus: 0 }, false],
  ['refund', 'is gone', gone, false],
  ['review', 'has its review', reviewed(true), true],
  ['review', 'is done', { status: 3, orderInfoList: [] }, true],
  ['review', 'has no review', reviewed(false), false],
])('after a lost answer to a %s the order %s: done %s', async (name, _, order, isDone) => {
  const { call, change } = changes[name]
  vi.mocked(call).mockRejectedValue(UNANSWERED)
  answering(order)
  const end = await change(`order ${++orders}`).then(() => true, (refusal: unknown) => refusal)
  // Undone, the caller gets the very refusal of the lost call, not that of the look.
  expect(end).toBe(isDone || UNANSWERED)
})

test('once the network is back, a second try finds out that the first one has worked; of another order it is a refusal', async () => {
  vi.mocked(orderRefundVerify).mockRejectedValueOnce(UNANSWERED).mockRejectedValue('该订单已申请退款')
  answering(UNANSWERED)
  await expect(changes.refund.change('A')).rejects.toBe(UNANSWERED)
  answering({ refundStatus: 1 })
  await changes.refund.change('A')
  // No try for B was left unanswered, so its refusal comes through, although the look would show a
  // refund here too.
  await expect(changes.refund.change('B')).rejects.toBe('该订单已申请退款')
})
