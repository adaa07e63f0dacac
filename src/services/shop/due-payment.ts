import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { useAction } from '../action'
import type { OrderListItem } from './my-orders'
import { getPayConfig, type PaySwitches } from './order'
import { balanceItem, payItems, type PayItem } from './pay-items'
import { renewBalance } from './payment'

type Due = Pick<OrderListItem, 'orderId' | 'payPrice'>

/**
 * For a page with orders that are still to be paid: what `<Payment>` there needs. `renew` asks the shop how the orders stand;
 * `choose` picks from the ways to pay that the shop takes.
 */
export function useDuePayment(renew: () => Promise<unknown>, choose = (items: PayItem[]): PayItem[] => items) {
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

  /** Of several orders tapped on a slow line the last one is meant; none, once the learner has turned to something else. */
  const wanted = shallowRef<Due>()
  const forget = (): void => void (wanted.value = undefined)
  page.onHide(forget)

  const open = useAction(async () => {
    // A refund may have come, or a purchase on another phone.
    renewBalance()
    await askSwitches().catch((refusal: unknown) => {
      if (wanted.value) throw refusal
    })
    if (!wanted.value) return
    if (!payMode.value.length) throw '商城暂未开通在线支付'
    due.value = wanted.value
    isOpen.value = true
  })

  function goPay(order: Due): void {
    wanted.value = order
    void open()
  }

  /** Those that were tried to be paid, until the shop has told what has become of that. */
  const settling = shallowReactive(new Set<string>())
  async function settle(orderNo: string): Promise<void> {
    await renew()
    settling.delete(orderNo)
  }

  return reactive({
    isOpen, due, payMode, goPay, forget, settle,
    isOpening: ({ orderId }: Due): boolean => open.busy && wanted.value?.orderId === orderId,
    begin: (orderNo: string): void => void settling.add(orderNo),
    isSettling: ({ orderId }: Due): boolean => settling.has(orderId),
  })
}
