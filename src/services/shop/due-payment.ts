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

  let asked: Promise<void> | undefined
  async function askSwitches(): Promise<void> {
    if (switches.value) return
    asked ??= getPayConfig().then(({ data }) => void (switches.value = data)).finally(() => (asked = undefined))
    await asked
  }
  // Where that fails, the tap asks again.
  if (session.isLogin) void askSwitches().catch(() => undefined)

  /** Of several orders tapped on a slow line the last one is meant. */
  let latest: Due | undefined

  const goPay = useAction(async (order: Due) => {
    latest = order
    // A refund may have come, or a purchase on another phone.
    renewBalance()
    await askSwitches()
    if (latest !== order) return
    if (!payMode.value.length) throw '商城暂未开通在线支付'
    due.value = order
    isOpen.value = page.isFront()
  }, ({ orderId }) => orderId)

  return reactive({ isOpen, due, payMode, goPay })
}
