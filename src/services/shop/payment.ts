import {
  browserAddress, cache, isIos, leaveFor, modal, navigation, notice, PaymentUnclear, requestPayment, storage, systemFacts, toast,
  type Page, type PageAddress, type QueryInput,
} from '@/runtime'
import { pause } from '@/utils/time'
import { isUnanswered, refusalText } from '../request-shop'
import { getUserInfo } from '../session'
import { getOrderDetail, orderPay, wechatQueryPayResult, type JsConfig, type PayAnswer, type PayChannel, type PayRequest, type PayType } from './order'
import { integralSave } from './user'

const PAY_STATUS = '/packages/shop/pages/order_pay_status/index'
const ALIPAY_RETURN = '/packages/shop/pages/users/alipay_return/alipay_return'

const DETAILS = '/packages/shop/pages/order_details/index'

/** Where payments lead: whoever loses the network right after paying must still be told how it went. */
export const fetchResultPages = (): Promise<unknown> =>
  Promise.all(([PAY_STATUS, ALIPAY_RETURN] as const).map((to) => navigation.fetch(to)))

const TASK_KEPT_SECONDS = 7 * 24 * 3600

const PAID = '支付成功'
const FAILED = '支付失败'

export const wechatChannel = (): PayChannel => (isIos() ? 'weixinAppIos' : 'weixinAppAndroid')

/** Asks the shop to begin with the payment of an order. Its answer says how it is paid, whatever was asked for. */
export async function startPayment(order: Omit<PayRequest, 'appId' | 'appPackageName' | 'openId'>): Promise<PayAnswer> {
  const { appId } = systemFacts()
  const app = isIos() ? { appId, appPackageName: '' } : { appId: null, appPackageName: appId }
  const { data } = await orderPay({ ...order, ...app, openId: storage.get<string>('openId') })
  return data
}

/** Rejects when the wallet hasn't paid; with `PaymentUnclear` it may have. */
export function payByWechat({ appId, nonceStr, partnerid, packages, timeStamp, paySign }: JsConfig): Promise<void> {
  const order = { appid: appId, noncestr: nonceStr, package: 'Sign=WXPay', partnerid, prepayid: packages } as const
  return requestPayment({
    provider: 'wxpay',
    orderInfo: { ...order, timestamp: Number(timeStamp), sign: isIos() ? 'MD5' : paySign },
  })
}

/** Rejects as that does. */
export const payByAlipay = (orderInfo: string): Promise<void> => requestPayment({ provider: 'alipay', orderInfo })

/** A pay page in the browser takes the app's place. It leads back to the order's result, of which the shop may hear later. */
export function payInBrowser({ mwebUrl = '' }: JsConfig, orderNo: string): void {
  const result = browserAddress(PAY_STATUS, { order_id: orderNo, status: 1, unsure: 1 })
  leaveFor(`${mwebUrl}&redirect_url=${encodeURIComponent(result)}`)
}

type Outcome = 'paid' | 'failed' | 'unclear'

/** Orders whose payment has been tried, and how that went: the learner has been told. */
const outcomes = new Map<string, Outcome>()

/** Before the shop has heard of a payment it holds the order for unpaid. */
const mayBePaid = (orderNo: string): boolean => ['paid', 'unclear'].includes(outcomes.get(orderNo) ?? '')

interface Told {
  msg?: string
  status?: 1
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
}

/** How a payment has ended: what the learner is told, and where that leads. */
interface Ending {
  tell?: () => unknown
  go?: () => unknown
  /** For who has left the checkout meanwhile. */
  remind?: () => void
}

/** What is being ordered or paid, each by the page that it began on. */
const payments = new Set<{ page: Page }>()

/** Nothing speaks of other orders until this is done, or its page is left. */
export async function duringPayment(page: Page, work: () => Promise<unknown>): Promise<void> {
  const own = { page }
  payments.add(own)
  await work().finally(() => payments.delete(own))
}

const isPaying = (): boolean => [...payments].some(({ page }) => page.isFront())

interface Offer {
  content: string
  confirmText: string
  to: PageAddress
  query?: QueryInput
  /** Nothing is left to say. */
  isDone?: () => boolean | Promise<boolean>
}

/**
 * Of an order that needs looking after, said wherever the learner is, once nothing is being paid there: over a wallet it would
 * seem to speak of what that asks for.
 */
export function offerOrder({ content, confirmText, to, query, isDone = () => false }: Offer): void {
  void (async () => {
    do {
      while (isPaying()) await pause(300)
      if (await isDone()) return
    } while (isPaying())
    if (await modal({ content, confirmText, cancelText: '稍后再看' })) await navigation.open(to, query)
  })()
}

const isPaid = (orderNo: string): Promise<boolean> => getOrderDetail(orderNo).then(({ data }) => data.paid, () => false)

/** Who has come back meanwhile, or has another window open, may have paid it. */
const remindOfUnpaid = (orderNo: string): void =>
  offerOrder({
    content: `订单已提交，尚未支付\n订单编号 ${orderNo}`,
    confirmText: '查看订单',
    to: DETAILS,
    query: { order_id: orderNo },
    isDone: () => outcomes.has(orderNo) || isPaid(orderNo),
  })

const taskKey = (orderNo: string): string => `payTask:${orderNo}`

/** The order is known to be paid, which may take until after a restart: the points task that has led to it is reported, once. */
export function reportTask(orderNo: string): void {
  const taskId = storage.get<string>(taskKey(orderNo))
  storage.remove(taskKey(orderNo))
  if (taskId) integralSave(taskId)
}

/** The balance is part of the member's record. */
export const renewBalance = (): void => void getUserInfo().catch(() => null)

const tellPaid = (ms: number) => (): Promise<void> => {
  void toast(PAID)
  return pause(ms)
}

const tellFailed = (): Promise<unknown> => modal({ content: FAILED, showCancel: false })

async function outcomeOf(orderNo: string, wallet: Promise<void>): Promise<Outcome> {
  const outcome = await wallet.then(() => 'paid' as const, (error: unknown) => (error instanceof PaymentUnclear ? 'unclear' : 'failed'))
  outcomes.set(orderNo, outcome)
  return outcome
}

async function pay(page: Page, { isNormal, taskId, ...order }: Payment): Promise<Ending> {
  const { orderNo } = order
  const showResult = (told?: Told) => () => showPayStatus(page, orderNo, told)
  const showAlipayResult = (told = {}) => () => page.open(ALIPAY_RETURN, { out_trade_no: orderNo, payChannel: 'appAlipay', ...told })
  const remind = (): void =>
    offerOrder({
      content: `订单可能已支付，请先查看支付结果，以免重复购买\n订单编号 ${orderNo}`,
      confirmText: '查看结果',
      to: PAY_STATUS,
      query: { order_id: orderNo, unsure: 1 },
    })
  if (taskId) cache.set(taskKey(orderNo), taskId, TASK_KEPT_SECONDS)

  let answer: PayAnswer
  try {
    answer = await startPayment({ ...order, scene: isNormal ? 0 : 1177 })
  } catch (refusal) {
    if (isUnanswered(refusal)) {
      outcomes.set(orderNo, 'unclear')
      return { go: showResult({ unsure: 1 }), remind }
    }
    const go = (await isPaid(orderNo)) ? showResult() : () => page.back()
    return { tell: () => toast(refusalText(refusal)), go }
  }

  const { payType, jsConfig, alipayRequest } = answer
  if (payType === 'yue') {
    reportTask(orderNo)
    renewBalance()
    return { tell: () => toast(PAID), go: showResult({ status: 1 }) }
  }
  // Nobody is there any more to pay.
  if (!page.isFront()) return { remind: () => remindOfUnpaid(orderNo) }
  if (payType === 'weixinh5') {
    storage.remove(taskKey(orderNo))
    return { tell: () => pause(100), go: () => payInBrowser(jsConfig!, orderNo) }
  }
  if (payType === 'alipay') {
    const outcome = await outcomeOf(orderNo, payByAlipay(alipayRequest!))
    if (outcome === 'unclear') return { go: showAlipayResult({ unsure: 1 }), remind }
    if (outcome === 'failed') return { tell: tellFailed, go: showAlipayResult() }
    reportTask(orderNo)
    return { tell: tellPaid(1000), go: showAlipayResult({ unsure: 1 }) }
  }
  const outcome = await outcomeOf(orderNo, payByWechat(jsConfig!))
  if (outcome === 'unclear') return { go: showResult({ unsure: 1 }), remind }
  if (outcome === 'failed') return { tell: tellFailed, go: showResult({ msg: FAILED }) }
  try {
    await wechatQueryPayResult(orderNo)
  } catch (refusal) {
    if (isUnanswered(refusal)) return { go: showResult({ unsure: 1 }), remind }
    return { tell: () => void toast(refusalText(refusal)) }
  }
  reportTask(orderNo)
  return { tell: tellPaid(2000), go: showResult({ msg: PAID }) }
}

/**
 * Pays a new order from its checkout, tells the learner how it went, and leads on to the result; done when all that has
 * ended. Who has left the checkout meanwhile isn't asked to pay and stays where they are, but hears of an order that is
 * unpaid, or may be paid.
 */
export const payOrder = (page: Page, payment: Payment): Promise<void> =>
  duringPayment(page, async () => {
    if (!page.isFront()) return remindOfUnpaid(payment.orderNo)
    let isUnderWay = true
    // The shop may be at it for long.
    page.onUnload(() => isUnderWay && void toast('付款仍在处理中，请勿重复购买'))
    const { tell, go, remind } = await notice.during(pay(page, payment), '订单支付中').finally(() => (isUnderWay = false))
    await tell?.()
    if (page.isFront()) await go?.()
    else remind?.()
  })
