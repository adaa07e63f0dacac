import { ifRefused } from '@/calls'
import { isUnheard, sendOnce } from '@/page'
import { sameId } from '@/utils/ids'
import { orderComment, orderRefundVerify } from './after-sale'
import { changing } from './changes'
import { getOrderDetail, orderCancel, orderDel, orderTake, type OrderInfo } from './my-orders'

type Named = Pick<OrderInfo, 'id' | 'orderId'>

/** Undefined when it is gone; rejects while nobody can tell. */
const findOrder = (orderNo: string): Promise<OrderInfo | undefined> => getOrderDetail({ orderNo }).catch(ifRefused)

/** The shop refuses each of these the second time. After a lost answer the order tells whether it is done. */
function changeOnce(
  change: string,
  orderNo: string,
  send: () => Promise<unknown>,
  isDone: (order?: OrderInfo) => unknown,
  told: { content?: object; former?: string } = {},
): Promise<unknown> {
  const look = async () => Number(Boolean(isDone(await findOrder(orderNo))))
  return changing(sendOnce([change, orderNo], { send, look, before: 0, ...told }))
}

/** Whether that was asked of an order without an answer: when the order is gone later, it has worked. */
export const mayHaveEnded = (change: 'cancel' | 'delete', orderNo: string): boolean => isUnheard(change, orderNo)

const isGone = (order?: OrderInfo): boolean => !order

export const cancelOrder = ({ id, orderId }: Named): Promise<unknown> => changeOnce('cancel', orderId, () => orderCancel(id), isGone)

export const deleteOrder = ({ id, orderId }: Named): Promise<unknown> => changeOnce('delete', orderId, () => orderDel(id), isGone)

/** It has arrived. */
export const takeOrder = ({ id, orderId }: Named): Promise<unknown> =>
  changeOnce(
    'take',
    orderId,
    () => orderTake(id),
    (order) => order && order.status > 1,
  )

export const askRefund = (request: Parameters<typeof orderRefundVerify>[0]): Promise<unknown> =>
  changeOnce(
    'refund',
    request.uni,
    () => orderRefundVerify(request),
    (order) => order?.refundStatus,
    { content: request, former: '上次的退款申请已提交' },
  )

export const reviewProduct = (review: Parameters<typeof orderComment>[0]): Promise<unknown> =>
  changeOnce(
    `review ${review.unique} of`,
    review.orderNo,
    () => orderComment(review),
    (order) => order?.status === 3 || order?.orderInfoList.find(({ unique }) => sameId(unique, review.unique))?.isReply,
    { content: review, former: '上次的评价已发布' },
  )
