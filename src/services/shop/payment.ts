import { browserAddress, isIos, leaveFor, modal, notice, requestPayment, storage, systemFacts, toast, type Page } from '@/runtime'
import { pause } from '@/utils/time'
import { isUnanswered, refusalText } from '../request-shop'
import { getUserInfo } from '../session'
import { orderPay, wechatQueryPayResult, type JsConfig, type PayAnswer, type PayChannel, type PayRequest, type PayType } from './order'
import { integralSave } from './user'

const PAY_STATUS = '/packages/shop/pages/order_pay_status/index'
const ALIPAY_RETURN = '/packages/shop/pages/users/alipay_return/alipay_return'

const PAID = '支付成功'
const FAILED = '支付失败'

export const wechatChannel = (): PayChannel => (isIos() ? 'weixinAppIos' : 'weixinAppAndroid')

/** Asks the shop to begin with the payment of an order. Its answer says how it is paid, whatever was asked for. */
export async function startPayment(order: Pick<PayRequest, 'orderNo' | 'payType' | 'payChannel' | 'scene'>): Promise<PayAnswer> {
  const { appId } = systemFacts()
  const app = isIos() ? { appId, appPackageName: '' } : { appId: null, appPackageName: appId }
  const { data } = await orderPay({ ...order, ...app, openId: storage.get<string>('openId') })
  return data
}

/** Rejects when the wallet hasn't paid. */
export function payByWechat({ appId, nonceStr, partnerid, packages, timeStamp, paySign }: JsConfig): Promise<void> {
  const order = { appid: appId, noncestr: nonceStr, package: 'Sign=WXPay', partnerid, prepayid: packages } as const
  return requestPayment({
    provider: 'wxpay',
    orderInfo: { ...order, timestamp: Number(timeStamp), sign: isIos() ? 'MD5' : paySign },
  })
}

/** Rejects when the wallet hasn't paid. */
export const payByAlipay = (orderInfo: string): Promise<void> => requestPayment({ provider: 'alipay', orderInfo })

/** A pay page in the browser takes the app's place. It leads back to the order's result. */
export function payInBrowser({ mwebUrl = '' }: JsConfig, orderNo: string): void {
  const result = browserAddress(PAY_STATUS, { order_id: orderNo, status: 1 })
  leaveFor(`${mwebUrl}&redirect_url=${encodeURIComponent(result)}`)
}

/** An order that is there mustn't be made again: what has become of it takes the checkout's place. */
export const showPayStatus = (page: Page, orderNo: string, told: { msg?: string; status?: 1 } = {}): Promise<boolean> =>
  page.replace(PAY_STATUS, { order_id: orderNo, ...told })

interface Payment {
  orderNo: string
  payType: PayType
  payChannel: PayChannel | ''
  /** It holds ordinary products only. */
  isNormal: boolean
  /** The points task that has led here. */
  taskId?: string | null
}

/** How a payment has ended: what the learner is told, and where that leads. */
interface Ending {
  tell?: () => unknown
  go?: () => unknown
}

const tellPaid = (ms: number) => (): Promise<void> => {
  void toast(PAID)
  return pause(ms)
}

const tellFailed = (): Promise<boolean> => modal({ content: FAILED, showCancel: false })

const hasPaid = (wallet: Promise<void>): Promise<boolean> => wallet.then(() => true, () => false)

async function pay(page: Page, { isNormal, taskId, ...order }: Payment): Promise<Ending> {
  const { orderNo } = order
  const reportTask = (): void => void (taskId && integralSave(taskId))
  /** It is part of the member's record. */
  const renewBalance = (): void => void getUserInfo().catch(() => null)

  let answer: PayAnswer
  try {
    answer = await startPayment({ ...order, scene: isNormal ? 0 : 1177 })
  } catch (refusal) {
    if (!isUnanswered(refusal)) return { tell: () => toast(refusalText(refusal)), go: () => page.back() }
    // The shop may still be at it.
    await pause(2000)
    renewBalance()
    return { go: () => showPayStatus(page, orderNo) }
  }

  const { payType, jsConfig, alipayRequest } = answer
  if (payType === 'yue') {
    reportTask()
    renewBalance()
    return { tell: () => toast(PAID), go: () => showPayStatus(page, orderNo, { status: 1 }) }
  }
  // Nobody is there any more to pay.
  if (!page.isFront()) return {}
  if (payType === 'weixinh5') return { tell: () => pause(100), go: () => payInBrowser(jsConfig!, orderNo) }
  if (payType === 'alipay') {
    const go = (): Promise<boolean> => page.open(ALIPAY_RETURN, { out_trade_no: orderNo, payChannel: 'appAlipay' })
    if (!(await hasPaid(payByAlipay(alipayRequest!)))) return { tell: tellFailed, go }
    reportTask()
    return { tell: tellPaid(1000), go }
  }
  if (!(await hasPaid(payByWechat(jsConfig!)))) return { tell: tellFailed, go: () => showPayStatus(page, orderNo, { msg: FAILED }) }
  try {
    await wechatQueryPayResult(orderNo)
  } catch (refusal) {
    return { tell: () => void toast(refusalText(refusal)) }
  }
  reportTask()
  return { tell: tellPaid(2000), go: () => showPayStatus(page, orderNo, { msg: PAID }) }
}

/**
 * Pays a new order from its checkout, tells the learner how it went, and leads on to the result; done when all that has
 * ended. Who has left the checkout meanwhile isn't asked to pay, and stays where they are.
 */
export async function payOrder(page: Page, payment: Payment): Promise<void> {
  if (!page.isFront()) return
  const { tell, go } = await notice.during(pay(page, payment), '订单支付中')
  await tell?.()
  if (page.isFront()) await go?.()
}
