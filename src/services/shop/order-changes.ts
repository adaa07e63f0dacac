import { isRefused, isUnanswered } from '@/calls/refusals'
import { dataOf } from '@/calls/shop-answers'
import { sameId } from '@/utils/ids'
import { orderComment, orderRefundVerify } from './after-sale'
import { changing } from './changes'
import { getOrderDetail, orderCancel, orderDel, orderTake, type OrderInfo } from './my-orders'

type Named = Pick<OrderInfo, 'id' | 'orderId'>

/** Changes that have got no answer. */
const unclear = new Set<string>()

/** Undefined when it is gone; rejects while nobody can tell. */
async function findOrder(orderNo: string): Promise<OrderInfo | undefined> {
  try {
    return await dataOf(getOrderDetail({ orderNo }))
  } catch (refusal) {
    if (isRefused(refusal)) return undefined
    throw refusal
  }
}

/**
 * The shop does each of these once. After a lost answer the order tells whether it is done, also when another try is refused:
 * then it ends like a success.
 */
async function changeOnce(change: string, orderNo: string, asked: Promise<unknown>, isDone: (order?: OrderInfo) => boolean): Promise<void> {
  const own = `${change} ${orderNo}`
  try {
    await asked
  } catch (refusal) {
    if (isUnanswered(refusal)) unclear.add(own)
    if (!unclear.has(own) || !(await findOrder(orderNo).then(isDone, () => false))) throw refusal
  }
  unclear.delete(own)
}

/** Whether that was asked of an order without an answer: when the order is gone later, it has worked. */
export const mayHaveEnded = (change: 'cancel' | 'delete', orderNo: string): boolean => unclear.has(`${change} ${orderNo}`)

const isGone = (order?: OrderInfo): boolean => !order

export const cancelOrder = ({ id, orderId }: Named): Promise<void> => changing(changeOnce('cancel', orderId, orderCancel(id), isGone))

export const deleteOrder = ({ id, orderId }: Named): Promise<void> => changing(changeOnce('delete', orderId, orderDel(id), isGone))

/** It has arrived. */
export const takeOrder = ({ id, orderId }: Named): Promise<void> =>
  changing(changeOnce('take', orderId, orderTake(id), (order) => Boolean(order && order.status > 1)))

export const askRefund = (request: Parameters<typeof orderRefundVerify>[0]): Promise<void> =>
  changing(changeOnce('refund', request.uni, orderRefundVerify(request), (order) => Boolean(order?.refundStatus)))

export function reviewProduct(review: Parameters<typeof orderComment>[0]): Promise<void> {
  const { unique, orderNo } = review
  const isReviewed = (order?: OrderInfo): boolean => Boolean(order?.orderInfoList.find((line) => sameId(line.unique, unique))?.isReply)
  return changing(changeOnce(`review ${unique} of`, orderNo, orderComment(review), isReviewed))
}
