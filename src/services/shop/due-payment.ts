import { computed, reactive, ref, shallowReactive, shallowRef, watch } from 'vue'
import { orNothing } from '@/calls'
import { useAction } from '@/page'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import type { OrderListItem } from './my-orders'
import { getPayConfig, type PaySwitches } from './order'
import { balanceItem, payItems, type PayItem } from './pay-items'
import { renewBalance } from './payment'

type Due = Pick<OrderListItem, 'orderId' | 'payPrice'>

interface Options {
  /** What the page shows of its orders: another record or list after each answer. */
  shown: () => unknown
  /** Asks the shop how they stand. */
  renew: () => Promise<unknown>
  /** Picks from the ways to pay that the shop takes. */
  choose?: (items: PayItem[]) => PayItem[]
}

/** While the shop can't be reached it is asked again so often. */
const AGAIN_MS = 5000

/** For a page with orders that are still to be paid: what `<DuePayment>` there needs. */
export function useDuePayment({ shown, renew, choose = (items) => items }: Options) {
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
    asked ??= getPayConfig()
      .then((answered) => void (switches.value = answered))
      .finally(() => (asked = undefined))
    await asked
  }
  // Where that fails, the tap asks again.
  if (session.isLogin) void askSwitches().catch(orNothing)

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

  /** Those that were tried to be paid, until the shop has told what has become of that, and whether the try is over. */
  const settling = shallowReactive(new Map<string, boolean>())
  watch(shown, () => {
    for (const [orderNo, isOver] of settling) if (isOver) settling.delete(orderNo)
  })
  async function settle(orderNo: string): Promise<void> {
    settling.set(orderNo, true)
    await renew()
    page.after(AGAIN_MS, () => void (settling.get(orderNo) && settle(orderNo)))
  }

  return reactive({
    isOpen,
    due,
    payMode,
    goPay,
    forget,
    settle,
    isOpening: ({ orderId }: Due): boolean => open.busy && wanted.value?.orderId === orderId,
    begin: (orderNo: string): void => void settling.set(orderNo, false),
    isSettling: ({ orderId }: Due): boolean => settling.has(orderId),
  })
}
