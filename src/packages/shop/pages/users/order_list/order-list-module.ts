/*
 * Holds the member's orders by status, with the counts beside them and the payment that may still
 * be due. The chosen status feeds the pager, and a change in the shop renews both the list and the
 * counts. Cancelling and deleting go the same way: ask the learner, call the shop, then take the
 * row out of the list. A refusal of the shop ends that way before the row is dropped.
 */
import { watch } from 'vue'
import { keptChoice, useAction, useAnswer, usePager } from '@/page'
import { modal, notice, registerModuleCustom, toast } from '@/runtime'
import { SHOP_CHANGED } from '@/services/shop/changes'
import { useDuePayment } from '@/services/shop/due-payment'
import { getOrderList, orderData, type OrderListItem, type OrderListType } from '@/services/shop/my-orders'
import { cancelOrder, deleteOrder } from '@/services/shop/order-changes'

export const useOrderListModule = registerModuleCustom(() => {
  /** Of the tab that shows. */
  const orderStatus = keptChoice<OrderListType>('orderStatus', 0)
  const counts = useAnswer(orderData, undefined, { renewedBy: [SHOP_CHANGED] })
  const orders = usePager(getOrderList, () => ({ type: orderStatus.value }), { covers: true, renewedBy: [SHOP_CHANGED], pageSize: 20 })
  // The list offers to try again for both.
  watch(
    () => orders.rows,
    () => counts.state === 'failed' && void counts.load(),
  )

  const payment = useDuePayment({ shown: () => orders.rows, renew: () => Promise.all([counts.load(), orders.refresh()]) })

  // The filtered rows are a new array even if none was taken out, so the watcher above runs and
  // counts that had failed are asked for again.
  const drop = ({ id }: OrderListItem): void => void (orders.rows = orders.rows.filter((row) => row.id !== id))

  const ofRow = ({ id }: OrderListItem): number => id
  // The due payment is forgotten before the question is put, so also when the learner then
  // declines.
  function agree(content: string): Promise<boolean | undefined> {
    payment.forget()
    return modal({ content, confirmColor: '#f55850' })
  }

  const orderCancelled = useAction(async (order: OrderListItem) => {
    if (!order.id) throw '缺少订单号无法取消订单'
    if (!(await agree('确定取消该订单'))) return
    await notice.during(cancelOrder(order), '正在取消中')
    drop(order)
    void toast('取消成功', 'success')
  }, ofRow)

  const delOrder = useAction(async (order: OrderListItem) => {
    if (!(await agree('确定删除该订单'))) return
    await notice.during(deleteOrder(order))
    drop(order)
    void toast('删除成功', 'success')
  }, ofRow)

  const isLocked = (order: OrderListItem): boolean => orderCancelled.busyWith(order) || delOrder.busyWith(order) || payment.isSettling(order)

  return { orderStatus, counts, orders, payment, orderCancelled, delOrder, isLocked }
})
