import { refusalText } from '@/calls'
import { computed } from 'vue'
import { useAction, useAnswer } from '@/page'
import { modal, navigation, registerModuleCustom, toast, usePage } from '@/runtime'
import { SHOP_CHANGED } from '@/services/shop/changes'
import { getPreOrder } from '@/services/shop/checkout'
import { useDuePayment } from '@/services/shop/due-payment'
import { getOrderDetail, qrcodeApi } from '@/services/shop/my-orders'
import { orLeave } from '@/services/shop/or-leave'
import { cancelOrder, deleteOrder, mayHaveEnded, takeOrder } from '@/services/shop/order-changes'
import type { PayItem } from '@/services/shop/pay-items'

const CANCELLED = '取消成功'
const DELETED = '删除成功'

export const useOrderDetailsModule = registerModuleCustom(() => {
  const page = usePage<{ order_id: string; courseId: string }>()
  /** `courseId`: the school's own order for a course has led here. */
  const { order_id: orderNo = '', courseId } = page.query
  /** Why there is no such order. */
  function tellEnd(refusal: unknown): string {
    if (mayHaveEnded('cancel', orderNo)) return CANCELLED
    return mayHaveEnded('delete', orderNo) ? DELETED : refusalText(refusal)
  }

  function close(): Promise<boolean> {
    if (!courseId) return page.switchTab('/views/me/me')
    // Nothing else leads back to the course orders.
    return navigation.beneath() ? page.back() : page.replace('/packages/me/views/myOrder/myOrder')
  }

  /** The page is about to go. */
  let isOver = false
  /** There is nothing left to see of the order. */
  async function leave(text: string): Promise<boolean> {
    isOver = true
    void toast(text)
    return (isOver = await close())
  }

  /** The shop may know nothing of an order that the school tells of: then its course is bought anew. */
  function leaveFor(refusal: unknown): Promise<boolean> {
    const text = tellEnd(refusal)
    return courseId && text !== CANCELLED ? page.replace('/packages/course/views/courseInfo/courseInfo', { id: courseId }) : leave(text)
  }

  const order = useAnswer(
    // Who has just asked for its end is told what has come of that.
    orLeave(getOrderDetail, async (refusal) => isOver || orderCancelled.busy || delOrder.busy || leaveFor(refusal)),
    () => (orderNo ? { orderNo } : undefined),
    { covers: true, renewedBy: [SHOP_CHANGED] },
  )
  /** In a refund there is nothing to do but to wait. */
  const isGoodsReturn = computed(() => Boolean(order.data?.refundStatus))
  const verifyCode = computed(() => (order.data?.paid && order.data.shippingType === 2 && order.data.verifyCode) || '')
  const codeImg = useAnswer(qrcodeApi, () => (verifyCode.value ? { text: verifyCode.value, width: '145', height: '145' } : undefined), { whenMissing: true })

  /** WeChat alone, unless the shop doesn't take it. */
  function choose(items: PayItem[]): PayItem[] {
    const wechat = items.filter(({ value }) => value === 'weixin')
    return wechat.length ? wechat : items
  }
  const payment = useDuePayment({ shown: () => order.data, renew: order.load, choose })

  const orderCancelled = useAction(async () => {
    payment.forget()
    if (!(await modal({ title: '提示', content: '确认取消该订单?' }))) return
    await cancelOrder(order.data!)
    await leave(CANCELLED)
  })

  const confirmOrder = useAction(async () => {
    if (!(await modal({ title: '确认收货', content: '为保障权益，请收到货确认无误后，再确认收货' }))) return
    await takeOrder(order.data!)
    void toast('操作成功', 'success')
    await order.load()
  })

  const delOrder = useAction(async () => {
    if (!(await modal({ content: '确定删除该订单', confirmColor: '#f55850' }))) return
    await deleteOrder(order.data!)
    await leave(DELETED)
  })

  const goOrderConfirm = useAction(() => getPreOrder(page, 'again', [{ orderNo }]))

  const isLocked = computed(() => orderCancelled.busy || confirmOrder.busy || delOrder.busy || Boolean(order.data && payment.isSettling(order.data)))

  return {
    orderNo,
    order,
    isGoodsReturn,
    verifyCode,
    codeImg,
    payment,
    orderCancelled,
    confirmOrder,
    delOrder,
    goOrderConfirm,
    isLocked,
  }
})
