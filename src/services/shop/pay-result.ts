import { isUnanswered, refusalText } from '@/calls'
import { computed, reactive, ref, watch } from 'vue'
import { useAction, useAnswer } from '@/page'
import { notice, toast, usePage } from '@/runtime'
import { reportTask } from './checkout-payment'
import { getOrderDetail, type OrderInfo } from './my-orders'
import { orLeave } from './or-leave'
import { renewBalance } from './payment'

/** So long the shop may take to hear of a payment before it is asked to look itself. */
const PATIENCE = 2000
/** After these the shop is asked again about a payment that it may still be at, or hasn't heard of yet. */
const CHECKS = [2000, 3000, 5000, 8000]
/** Then, and about any other order, this often: it may be paid in another window, and some payments are heard of very late. */
const LATER = 15_000

/** Value of `status`. */
const CANCELLED = '2'

const PAID = '支付成功'
const REFUNDED = '已退款'
const UNPAID = '未支付'
const UNSURE = '支付结果确认中'
const UNHEARD = '暂未收到付款'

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
  const page = usePage<{ unsure: string; status: string }>()
  /** It may have been paid, whatever the shop has heard. */
  const isUnsure = page.query.unsure === '1'
  const isCancelled = page.query.status === CANCELLED
  /** The learner is told at once how it stands; what the shop finds out is added when it comes. */
  const isTold = isUnsure || isCancelled
  /** The checks that follow a payment are over. */
  const isLate = ref(false)
  const order = useAnswer(orLeave(getOrderDetail), () => (orderNo ? { orderNo } : undefined))
  const confirmation = reactive({ state: 'due' as 'due' | 'asked' | 'given' | 'refused' | 'unanswered', refusal: '' })

  const isPaid = computed(() => Boolean(order.data?.paid) || confirmation.state === 'given')
  /** The payment came too late, say for a group that was full by then. */
  const isRefunded = computed(() => order.data?.refundStatus === 2)
  const isRefused = computed(() => !isPaid.value && !isTold && confirmation.state === 'refused')
  const isWaiting = computed(() => order.state === 'loading' || reload.busy || (confirmation.state === 'asked' && !isTold))
  const payResult = computed(() => {
    if (order.data?.payType === 'offline') return '订单创建成功'
    if (isRefunded.value) return REFUNDED
    if (isPaid.value) return PAID
    if (isUnsure && order.data) return isLate.value ? UNHEARD : UNSURE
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
    if (isConfirmable()) await askOnceMore()
    if (isTold && confirmation.state === 'refused') void toast(confirmation.refusal)
  })

  async function keepAsking(waits: number[]): Promise<void> {
    while (!isPaid.value) {
      const wait = waits.shift() ?? LATER
      await new Promise<void>((resolve) => void page.after(wait, resolve))
      if (page.isShown()) await order.load()
      if (page.isShown() && isUnsure && isConfirmable()) await askOnceMore()
      isLate.value = !waits.length
    }
  }

  watch(
    () => order.data,
    (record) => {
      // Another member's turn.
      if (!record) confirmation.state = 'due'
      else if (!isUnsure && confirmation.state === 'due' && isConfirmable()) {
        confirmation.state = 'asked'
        page.after(PATIENCE, () => void askOnceMore())
      }
    },
  )
  watch(isWaiting, (waits, _, onEnd) => waits && onEnd(notice.show('正在加载中')), { immediate: true })
  watch(isPaid, (isNow) => {
    if (!isNow) return
    reportTask(orderNo)
    if (isUnsure) renewBalance()
  })
  watch(payResult, (text) => [PAID, REFUNDED, UNPAID].includes(text) && page.setTitle(text))

  if (!orderNo) void toast('缺少参数无法查看订单支付状态').then(() => page.back())
  void keepAsking(isUnsure ? [...CHECKS] : [])

  return reactive({
    orderNo,
    order,
    isPaid,
    isRefunded,
    isRefused,
    /** It may be paid by now. */
    isOpen: computed(() => Boolean(order.data) && order.data?.payType !== 'offline' && !isPaid.value),
    payResult,
    /** What the learner had better know meanwhile. */
    hint: computed(() => {
      if (!isUnsure || !order.data || isPaid.value) return ''
      return isLate.value ? '如已付款，请勿重复购买，结果会自动更新' : '正在核对付款，请勿重复购买'
    }),
    /** Why it isn't paid. */
    reason: computed(() => {
      if (isRefunded.value) return order.data!.refundReasonWap
      if (isPaid.value || order.data?.payType === 'offline') return ''
      return isCancelled ? '取消支付' : isRefused.value ? confirmation.refusal : ''
    }),
    /** Nobody can tell; `refusal` says why. */
    hasFailed: computed(() => order.state === 'failed' || (!isPaid.value && !isTold && confirmation.state === 'unanswered')),
    refusal: computed(() => confirmation.refusal),
    reload,
  })
}

export type PayResult = ReturnType<typeof usePayResult>
