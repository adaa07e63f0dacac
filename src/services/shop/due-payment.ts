import { computed, reactive, ref, shallowRef } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { useAction } from '../action'
import type { OrderListItem } from './my-orders'
import { getPayConfig, type PaySwitches } from './order'
import { balanceItem, payItems, type PayItem } from './pay-items'
import { renewBalance } from './payment'

type Due = Pick<OrderListItem, 'orderId' | 'payPrice'>

/**
 * For a page with orders that are still to be paid: what `<Payment>` there needs. `choose` picks from the ways to pay that the
 * shop takes.
 */
export function useDuePayment(choose = (items: PayItem[]): PayItem[] => items) {
  const page = usePage()
  const session = useSession()
  const switches = shallowRef<PaySwitches>()
  const due = shallowRef<Due>({ orderId: '', payPrice: '0' })
  const isOpen = ref(false)

  const payMode = computed(() => {
    const balance = { ...balanceItem('', '余额支付'), number: session.userInfo.nowMoney }
    return switches.value ? choose(payItems(switches.value, balance)) : []
  })

  async function askSwitches(): Promise<void> {
    switches.value ??= (await getPayConfig()).data
  }
  // Where that fails, the tap asks again.
  if (session.isLogin) void askSwitches().catch(() => undefined)

  const goPay = useAction(async (order: Due) => {
    // A refund may have come, or a purchase on another phone.
    renewBalance()
    await askSwitches()
    if (!payMode.value.length) throw '商城暂未开通在线支付'
    due.value = order
    isOpen.value = page.isFront()
  }, ({ orderId }) => orderId)

  return reactive({ isOpen, due, payMode, goPay })
}
