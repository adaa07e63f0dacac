import { isUnanswered, orNothing, refusalText, UNANSWERED } from '@/calls'
import { cache, modal, navigation, notice, replaceFormerRelease, storage, toast, type Page } from '@/runtime'
import { pause } from '@/utils/time'
import { getOrderDetail } from './my-orders'
import { wechatQueryPayResult, type PayChannel, type PayType } from './order'
import { duringPayment, remindMember } from './order-reminders'
import { mayBePaid, PAY_STATUS, payForOrder, payInBrowser, wasTried } from './payment'
import { integralSave } from './user'

const ALIPAY_RETURN = '/packages/shop/pages/users/alipay_return/alipay_return'
const DETAILS = '/packages/shop/pages/order_details/index'

/** Where payments lead: whoever loses the network right after paying must still be told how it went. */
export const fetchResultPages = (): Promise<unknown> => Promise.all(([PAY_STATUS, ALIPAY_RETURN] as const).map((to) => navigation.fetch(to)))

/** Nothing is ordered without them. */
export const needResultPages = (): Promise<unknown> =>
  fetchResultPages().catch(async () => {
    await replaceFormerRelease()
    throw UNANSWERED
  })

const TASK_KEPT_SECONDS = 7 * 24 * 3600

const PAID = '支付成功'
const FAILED = '支付失败'

interface Told {
  msg?: string
  /** 1 paid, 2 cancelled. */
  status?: 1 | 2
  unsure?: 1
}

/** An order that is there mustn't be made again: what has become of it takes the checkout's place. */
export const showPayStatus = (page: Page, orderNo: string, told: Told = mayBePaid(orderNo) ? { unsure: 1 } : {}): Promise<boolean> =>
  page.replace(PAY_STATUS, { order_id: orderNo, ...told })

interface Payment {
  orderNo: string
  payType: PayType
  payChannel: PayChannel | ''
  /** As the learner has been shown it. */
  payPrice: string
  /** It holds ordinary products only. */
  isNormal: boolean
  /** The points task that has led here. */
  taskId?: string | null
  /** The page knows nothing of its order and could only make another: the result takes its place, however the payment ends. */
  isOver?: boolean
  /** What shows meanwhile. */
  waiting?: string
}

/** How a payment has ended: what the learner is told, and where that leads. */
interface Ending {
  tell?: () => unknown
  go?: () => unknown
  /** For who has left the checkout meanwhile. */
  remind?: () => void
}

const isPaid = async (orderNo: string): Promise<boolean> => Boolean((await getOrderDetail({ orderNo }).catch(orNothing))?.paid)

/** Who has come back meanwhile, or has another window open, may have paid it. */
const remindOfUnpaid = (orderNo: string): void =>
  remindMember({
    content: `订单已提交，尚未支付\n订单编号 ${orderNo}`,
    confirmText: '查看订单',
    to: DETAILS,
    query: { order_id: orderNo },
    isDone: () => wasTried(orderNo) || isPaid(orderNo),
  })

const taskKey = (orderNo: string): string => `payTask:${orderNo}`

/** The order is known to be paid, which may take until after a restart: the points task that has led to it is reported, once. */
export function reportTask(orderNo: string): void {
  const taskId = storage.get<string>(taskKey(orderNo))
  storage.remove(taskKey(orderNo))
  if (taskId) integralSave(taskId)
}

const tellPaid = (ms: number) => (): Promise<void> => {
  void toast(PAID)
  return pause(ms)
}

const tellFailed = (): Promise<unknown> => modal({ content: FAILED, showCancel: false })

async function pay(page: Page, { isNormal, taskId, isOver, ...order }: Omit<Payment, 'waiting'>): Promise<Ending> {
  const { orderNo } = order
  const showResult = (told?: Told) => () => showPayStatus(page, orderNo, told)
  const showAlipayResult =
    (told = {}) =>
    () =>
      page[isOver ? 'replace' : 'open'](ALIPAY_RETURN, { out_trade_no: orderNo, payChannel: 'appAlipay', ...told })
  const remind = (): void =>
    remindMember({
      content: `订单可能已支付，请先查看支付结果，以免重复购买\n订单编号 ${orderNo}`,
      confirmText: '查看结果',
      to: PAY_STATUS,
      query: { order_id: orderNo, unsure: 1 },
    })
  if (taskId) cache.set(taskKey(orderNo), taskId, TASK_KEPT_SECONDS)

  let tried: Awaited<ReturnType<typeof payForOrder>>
  try {
    tried = await payForOrder(page, { ...order, scene: isNormal ? 0 : 1177 })
  } catch (refusal) {
    const tell = (): unknown => toast(refusalText(refusal))
    const remindUnpaid = (): void => remindOfUnpaid(orderNo)
    if (isUnanswered(refusal)) return { tell, go: showResult(), remind: remindUnpaid }
    if (await isPaid(orderNo)) return { tell, go: showResult() }
    return { tell, go: () => page.back().then(remindUnpaid), remind: remindUnpaid }
  }

  const { outcome, payType } = tried
  const isAlipay = payType === 'alipay'
  if (outcome === 'left') return { remind: () => remindOfUnpaid(orderNo) }
  if (outcome === 'inBrowser') {
    storage.remove(taskKey(orderNo))
    const result = isAlipay ? showAlipayResult({ unsure: 1 }) : showResult({ unsure: 1 })
    // The browser's back key leads from the pay page to where the app was left.
    return { tell: () => pause(100), go: async () => (isOver && (await result()), payInBrowser(tried, orderNo)) }
  }
  if (outcome === 'unclear') return { go: (isAlipay ? showAlipayResult : showResult)({ unsure: 1 }), remind }
  if (outcome === 'cancelled') return { go: (isAlipay ? showAlipayResult : showResult)({ status: 2 }) }
  // The wallet refuses what another window has paid.
  if (outcome === 'failed' && (await isPaid(orderNo))) return { go: showResult() }
  if (outcome !== 'paid') return { tell: tellFailed, go: isAlipay ? showAlipayResult() : showResult({ msg: FAILED }) }
  if (payType === 'weixin') {
    try {
      await wechatQueryPayResult(orderNo)
    } catch (refusal) {
      if (isUnanswered(refusal)) return { go: showResult({ unsure: 1 }), remind }
      return { tell: () => void toast(refusalText(refusal)), go: isOver ? showResult({}) : undefined }
    }
  }
  reportTask(orderNo)
  if (payType === 'yue') return { tell: () => toast(PAID), go: showResult({ status: 1 }) }
  return isAlipay ? { tell: tellPaid(1000), go: showAlipayResult({ unsure: 1 }) } : { tell: tellPaid(2000), go: showResult({ msg: PAID }) }
}

/**
 * Pays a new order from its checkout, tells the learner how it went, and leads on to the result; done when all that has
 * ended. Who has left the checkout meanwhile isn't asked to pay and stays where they are, but hears of an order that is
 * unpaid, or may be paid.
 */
export const payOrder = (page: Page, { waiting = '订单支付中', ...payment }: Payment): Promise<void> =>
  duringPayment(page, async () => {
    if (!page.isFront()) return remindOfUnpaid(payment.orderNo)
    let isUnderWay = true
    // The shop may be at it for long.
    page.onUnload(() => isUnderWay && void toast('付款仍在处理中，请勿重复购买'))
    const { tell, go, remind } = await notice.during(pay(page, payment), waiting).finally(() => (isUnderWay = false))
    await tell?.()
    if (page.isFront()) await go?.()
    else remind?.()
  })
