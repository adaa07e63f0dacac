/*
 * Shows one course order, named by the `orderId` of the address, and offers to sign its agreement,
 * cancel it or pay for it. The order is loaded whenever the page is shown and when agreements
 * change. A cancellation tells the other pages by an event and then leaves this one.
 */
import { ref } from 'vue'
import { useAction } from '@/page/action'
import { useAnswer } from '@/page/answers'
import { events, modal, toast, usePage } from '@/runtime'
import { agreementQuery, AGREEMENTS_CHANGED } from '@/services/account/agreements'
import { cancelOrder as askToCancel, COURSE_ORDERS_CHANGED, getOrderDetail } from '@/services/account/course-orders'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

export const useOrderDetailModule = registerModuleCustom('orderDetailModule', () => {
  const page = usePage<{ orderId: string; isShow: string }>()
  const { orderId, isShow } = page.query
  const session = useSession()
  const orderInfo = useAnswer(getOrderDetail, () => ({ userId: session.uid, orderId }), { covers: true })
  page.onShow(orderInfo.load)
  // Before the learner is back, so that they aren't asked to sign once more.
  page.on(AGREEMENTS_CHANGED, orderInfo.load)

  const isNegotiating = ref(false)
  // Query values are text, so `isShow` is compared with '1', not with the number. Hiding the page
  // sets the flag back, and the `onShow` above doesn't raise it again.
  page.onReady(() => (isNegotiating.value = isShow === '1'))
  page.onHide(() => (isNegotiating.value = false))

  /** Once signed, the agreement can only be read. */
  const openAgreement = (): Promise<boolean> =>
    page.open('/packages/me/views/agreement/agreementSign/agreementSign', agreementQuery(orderId, orderInfo.data?.treatyId))

  const cancelOrder = useAction(async () => {
    if (!(await modal({ content: '确定取消该订单' }))) return
    const { code } = await askToCancel({ userId: session.uid, orderId })
    if (code !== 200) return
    // The event goes out before `page.back()`: the order list resets on it, so it is already
    // renewing itself when the learner returns. After a refused dialog or a code other than 200
    // neither happens, and the page stays.
    events.emit(COURSE_ORDERS_CHANGED, {})
    void toast('取消成功', 'success')
    await page.back()
  })

  // Opens the same shop page, with the same query, as the order list does for an unpaid order.
  const pay = (): Promise<boolean> => page.open('/packages/shop/pages/order_details/index', { order_id: orderId, isCourse: 1 })

  return { orderInfo, isNegotiating, openAgreement, cancelOrder, pay }
})
