import { computed, reactive, ref, watch } from 'vue'
import { notice, toast, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { useAction } from '../action'
import { useAnswer } from '../answers'
import { toLogin } from '../links'
import { isUnanswered, refusalText } from '../request-shop'
import { shopAnswer } from './answers'
import { getOrderDetail, type OrderInfo } from './order'
import { renewBalance, reportTask } from './payment'

/** So long the shop may take to hear of a payment before it is asked to look itself. */
const PATIENCE = 2000
/** After these the shop is asked again about a payment that it hasn't answered, and may still be at. */
const CHECKS = [2000, 3000, 5000, 8000]

const PAID = '支付成功'
const UNPAID = '未支付'
const UNSURE = '支付结果确认中'

interface Options {
  /** Lets the shop ask the wallet's own service about an order that it holds for unpaid; rejects with why it still is. */
  confirm: (orderNo: string) => Promise<unknown>
  /** Orders that this helps with. */
  canConfirm?: (order: OrderInfo) => boolean
  /** What is said of an order after that was refused. */
  refused?: string
}

/** What has become of the payment of an order, for the pages that a payment leads to. */
export function usePayResult(orderNo = '', { confirm, canConfirm = () => true, refused = UNPAID }: Options) {
  const page = usePage<{ unsure: string }>()
  const session = useSession()
  const isUnsure = ref(page.query.unsure === '1')
  const loadRefusal = ref('')
  const ask = (): ReturnType<typeof getOrderDetail> => {
    loadRefusal.value = ''
    return getOrderDetail(orderNo).catch((refusal: unknown) => {
      loadRefusal.value = refusalText(refusal)
      throw refusal
    })
  }
  const order = useAnswer(shopAnswer(ask), () => (orderNo && session.isLogin ? { orderNo } : undefined))
  const confirmation = reactive({ state: 'due' as 'due' | 'asked' | 'given' | 'refused' | 'unanswered', refusal: '' })

  const isPaid = computed(() => Boolean(order.data?.paid) || confirmation.state === 'given')
  const isRefused = computed(() => !isPaid.value && !isUnsure.value && confirmation.state === 'refused')
  const isWaiting = computed(() => order.state === 'loading' || reload.busy || (confirmation.state === 'asked' && !isUnsure.value))
  const payResult = computed(() => {
    if (order.data?.payType === 'offline') return '订单创建成功'
    if (isPaid.value) return PAID
    if (isUnsure.value && order.data) return UNSURE
    if (isWaiting.value || !order.data) return '订单查询中...'
    return isRefused.value ? refused : UNPAID
  })

  const isConfirmable = (): boolean => Boolean(order.data && !order.data.paid && canConfirm(order.data))

  async function askOnceMore(): Promise<void> {
    confirmation.state = 'asked'
    try {
      await confirm(orderNo)
      confirmation.state = 'given'
    } catch (refusal) {
      Object.assign(confirmation, { state: isUnanswered(refusal) ? 'unanswered' : 'refused', refusal: refusalText(refusal) })
    }
  }

  const reload = useAction(async () => {
    await order.load()
    if (loadRefusal.value) void toast(loadRefusal.value)
    else if (isConfirmable()) await askOnceMore()
  })

  async function check([wait, ...later]: number[]): Promise<void> {
    if (!wait || isPaid.value) return void (isUnsure.value = false)
    await new Promise<void>((resolve) => void page.after(wait, resolve))
    await order.load()
    if (isConfirmable()) await askOnceMore()
    await check(later)
  }

  watch(
    () => order.data,
    (record) => {
      // Another member's turn.
      if (!record) confirmation.state = 'due'
      else if (!isUnsure.value && confirmation.state === 'due' && isConfirmable()) {
        confirmation.state = 'asked'
        page.after(PATIENCE, () => void askOnceMore())
      }
    },
  )
  watch(isWaiting, (waits, _, onEnd) => waits && onEnd(notice.show('正在加载中')), { immediate: true })
  watch(isPaid, (isNow) => {
    if (!isNow) return
    reportTask(orderNo)
    if (isUnsure.value) renewBalance()
  })
  watch(payResult, (text) => (text === PAID || text === UNPAID) && page.setTitle(text))

  page.onShow(() => void order.load())
  if (!orderNo) void toast('缺少参数无法查看订单支付状态').then(() => page.back())
  else if (!session.isLogin) void toLogin()
  if (isUnsure.value) void check(CHECKS)

  return reactive({
    orderNo,
    order,
    isPaid,
    isRefused,
    isUnsure,
    /** It may be paid by now. */
    isOpen: computed(() => Boolean(order.data) && order.data?.payType !== 'offline' && !isPaid.value),
    payResult,
    /** Nobody can tell; why is in `refusal`, as is why an order isn't paid. */
    hasFailed: computed(() => order.state === 'failed' || (!isPaid.value && !isUnsure.value && confirmation.state === 'unanswered')),
    refusal: computed(() => (order.data ? confirmation.refusal : loadRefusal.value)),
    reload,
  })
}

export type PayResult = ReturnType<typeof usePayResult>
