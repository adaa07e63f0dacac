/*
 * Keeps the signed-in learner's course orders as a paged list, narrowed by a chosen status, and
 * lets them cancel an order or open it. The list takes its user and status from a getter over the
 * session and `active`, and `loadPage` brings the service's reply into the shape that is handed to
 * the pager. A cancellation passes the dialog and the service before the list starts anew.
 */
import type { Flags, Params, Reply } from '@/calls/request'
import { useAction } from '@/page/action'
import { usePager } from '@/page/answers'
import { keptChoice } from '@/page/kept-choice'
import { modal, toast, usePage } from '@/runtime'
import { cancelOrder as askToCancel, COURSE_ORDERS_CHANGED, getOrderList, ORDER_STATUS, type CourseOrder } from '@/services/account/course-orders'
import { followShop } from '@/services/shop/changes'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

export const ALL = -1

/** The service decides how many rows a page has. */
async function loadPage(params: Params, flags: Flags): Promise<Reply<CourseOrder[]>> {
  // `pageSize: undefined` has to follow the spread, as it overrides a size in `params`. The rows
  // lie one level deeper, in `data.data`; a reply without them gives an empty array.
  const reply = await getOrderList({ ...params, pageSize: undefined }, flags)
  return { ...reply, data: reply.data?.data ?? [], rows: reply.data?.data ?? [] }
}

export const useMyOrderModule = registerModuleCustom('myOrderModule', () => {
  const page = usePage()
  const session = useSession()
  /** The status that is shown, or `ALL`. */
  const active = keptChoice('status', ALL)
  // Without a login the getter gives `undefined` instead of parameters. `ALL` is turned into an
  // undefined status, so that -1 isn't sent as if it were one.
  const list = usePager(
    loadPage,
    () => (session.isLogin ? { userId: session.uid, status: active.value === ALL ? undefined : active.value } : undefined),
    { covers: true, pageSize: 5, isFixed: true },
  )
  // It may have been paid or cancelled in the shop.
  followShop(() => void list.refresh())
  page.on(COURSE_ORDERS_CHANGED, list.reset)

  const cancelOrder = useAction(
    async ({ orderId }: CourseOrder) => {
      if (!(await modal({ content: '确定取消该订单' }))) return
      const { code } = await askToCancel({ userId: session.uid, orderId })
      // With another code the list stays as it is and no success is told.
      if (code !== 200) return
      void toast('取消成功', 'success')
      await list.reset()
    },
    ({ orderId }) => orderId,
  )

  /** What isn't paid yet can be paid in the shop. */
  function navigateTo({ orderId, status }: CourseOrder): void {
    // The status may come as text, which `===` would never match with a number, hence `Number`.
    // The shop's page takes the id as `order_id`, the detail page as `orderId`.
    if (Number(status) === ORDER_STATUS.unpaid) void page.open('/packages/shop/pages/order_details/index', { order_id: orderId, isCourse: 1 })
    else void page.open('/packages/me/views/myOrder/orderDetail/orderDetail', { orderId, isShow: 0 })
  }

  return { active, list, cancelOrder, navigateTo }
})
