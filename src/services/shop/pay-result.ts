import { computed, reactive, ref, watch } from 'vue'
import { notice, toast, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { useAnswer } from '../answers'
import { toLogin } from '../links'
import { isUnanswered, refusalText } from '../request-shop'
import { shopAnswer } from './answers'
import { getOrderDetail, type OrderInfo } from './order'

/** So long the shop may take to hear of a payment before it is asked to look itself. */
const PATIENCE = 2000

const PAID = '支付成功'
const UNPAID = '未支付'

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
  const page = usePage()
  const session = useSession()
  const loadRefusal = ref('')
  const ask = (): ReturnType<typeof getOrderDetail> =>
    getOrderDetail(orderNo).catch((refusal: unknown) => {
      loadRefusal.value = refusalText(refusal)
      throw refusal
    })
  const order = useAnswer(shopAnswer(ask), () => (orderNo && session.isLogin ? { orderNo } : undefined))
  const confirmation = reactive({ state: 'due' as 'due' | 'asked' | 'given' | 'refused' | 'unanswered', refusal: '' })

  const isPaid = computed(() => Boolean(order.data?.paid) || confirmation.state === 'given')
  const isRefused = computed(() => !isPaid.value && confirmation.state === 'refused')
  const isWaiting = computed(() => order.state === 'loading' || confirmation.state === 'asked')
  const payResult = computed(() => {
    if (order.data?.payType === 'offline') return '订单创建成功'
    if (isPaid.value) return PAID
    if (isWaiting.value || !order.data) return '订单查询中...'
    return isRefused.value ? refused : UNPAID
  })

  async function askOnceMore(): Promise<void> {
    confirmation.state = 'asked'
    try {
      await confirm(orderNo)
      confirmation.state = 'given'
    } catch (refusal) {
      Object.assign(confirmation, { state: isUnanswered(refusal) ? 'unanswered' : 'refused', refusal: refusalText(refusal) })
      if (page.isFront()) void toast(confirmation.refusal)
    }
  }

  watch(
    () => order.data,
    (record) => {
      // Another member's turn.
      if (!record) confirmation.state = 'due'
      else if (!record.paid && confirmation.state === 'due' && canConfirm(record)) {
        confirmation.state = 'asked'
        page.after(PATIENCE, () => void askOnceMore())
      }
    },
  )
  watch(isWaiting, (waits, _, onEnd) => waits && onEnd(notice.show('正在加载中')), { immediate: true })
  watch(payResult, (text) => (text === PAID || text === UNPAID) && page.setTitle(text))

  page.onShow(() => void order.load())
  if (!orderNo) void toast('缺少参数无法查看订单支付状态').then(() => page.back())
  else if (!session.isLogin) void toLogin()

  return reactive({
    orderNo,
    order,
    isPaid,
    isRefused,
    payResult,
    /** Nobody can tell; why is in `refusal`, as is why an order isn't paid. */
    hasFailed: computed(() => order.state === 'failed' || (!isPaid.value && confirmation.state === 'unanswered')),
    refusal: computed(() => (order.data ? confirmation.refusal : loadRefusal.value)),
    reload: () => void (order.data ? askOnceMore() : order.load()),
  })
}

export type PayResult = ReturnType<typeof usePayResult>
