import { ref } from 'vue'
import { modal, notice, toast, usePage } from '@/runtime'
import { useAction } from '@/services/action'
import { useAnswer, usePager } from '@/services/answers'
import { shopAnswer, shopList } from '@/services/shop/answers'
import { useDuePayment } from '@/services/shop/due-payment'
import { getOrderList, orderCancel, orderData, orderDel, type OrderListItem } from '@/services/shop/my-orders'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

export const useOrderListModule = registerModuleCustom('orderListModule', () => {
  const page = usePage()
  const session = useSession()
  /** The tab that shows, as `getOrderList` counts them. */
  const orderStatus = ref(0)
  const counts = useAnswer(shopAnswer(orderData), () => (session.isLogin ? {} : undefined), { beside: true })
  const orders = usePager(
    shopList(({ type, ...params }) => getOrderList({ ...params, type: Number(type) })),
    () => (session.isLogin ? { type: orderStatus.value } : undefined),
    { pageSize: 20 },
  )
  const payment = useDuePayment()

  function renew(): void {
    void counts.load()
    void orders.refresh()
  }
  page.onShow(renew)

  /** After a lost answer the list alone tells whether the order is gone. */
  async function remove({ id }: OrderListItem, asked: Promise<unknown>): Promise<void> {
    await asked.finally(renew)
    orders.rows = orders.rows.filter((row) => row.id !== id)
  }

  const ofRow = ({ id }: OrderListItem): number => id
  const agree = (content: string): Promise<boolean | undefined> => modal({ content, confirmColor: '#f55850' })

  const cancelOrder = useAction(async (order: OrderListItem) => {
    if (!order.id) return void toast('缺少订单号无法取消订单')
    if (!(await agree('确定取消该订单'))) return
    await remove(order, notice.during(orderCancel(order.id), '正在取消中'))
    void toast('取消成功', 'success')
  }, ofRow)

  const delOrder = useAction(async (order: OrderListItem) => {
    if (!(await agree('确定删除该订单'))) return
    await remove(order, notice.during(orderDel(order.id)))
    void toast('删除成功', 'success')
  }, ofRow)

  function goOrderDetails({ orderId }: OrderListItem): void {
    if (orderId) void page.open('/packages/shop/pages/order_details/index', { order_id: orderId })
    else void toast('缺少订单号无法查看订单详情')
  }

  return { orderStatus, counts, orders, payment, renew, cancelOrder, delOrder, goOrderDetails }
})
