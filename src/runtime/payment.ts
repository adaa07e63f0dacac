import { httpRequest, isFromGateway, NoAnswer, type RequestOptions } from './http'
import { navigation } from './pages/navigation'
import { phone } from './phone'
import { isPlayed } from './played'
import { standIn } from './stand-in'

/** As WeChat's wallet takes it. */
export interface WechatOrder {
  appid: string
  noncestr: string
  package: 'Sign=WXPay'
  partnerid: string
  prepayid: string
  timestamp: number
  sign: string
}

/** Alipay's wallet takes its order as one signed text. */
export type PaymentRequest = { provider: 'wxpay'; orderInfo: WechatOrder } | { provider: 'alipay'; orderInfo: string }

interface Due {
  school: string
  orderNo: string
  amount: number | string
}

/** Nobody can tell whether the wallet has paid: its service was asked to, and hasn't answered. */
export class PaymentUnclear extends Error {}

/** The person has thought better of it. */
export class PaymentCancelled extends Error {}

const wallets = { wxpay: '微信支付', alipay: '支付宝' }

/** Without them a payment goes over a page of the browser. */
export const hasWallets = isPlayed

/** A wallet believes only its own service, and learns from it what an order costs. */
async function askProvider<Body extends object>(call: RequestOptions): Promise<Body> {
  const { status, body } = await httpRequest<Body & { code?: number; msg?: string }>(call)
  if (isFromGateway(status)) throw new NoAnswer(String(status))
  if (status !== 200 || (body.code ?? 200) !== 200) throw new Error(`not paid: ${body.msg ?? status}`)
  return body
}

/**
 * Hands an order to the phone's wallet. Done when that has paid it; rejects when it failed, with `PaymentCancelled` when the
 * person thinks better of it, and with `PaymentUnclear` when it may have paid.
 */
export async function requestPayment({ provider, orderInfo }: PaymentRequest): Promise<void> {
  if (!hasWallets() || (provider === 'wxpay' && !phone.hasWechat)) throw new Error('not paid: no wallet')
  const token = typeof orderInfo === 'string' ? orderInfo : orderInfo.prepayid
  const page = navigation.top()
  const { school, orderNo, amount } = await askProvider<Due>({ url: '/demo/pay/due', data: { provider, token } })
  if (navigation.top() !== page) throw new PaymentCancelled('not paid: the page was left')
  const outcome = await standIn('payment', {
    title: `${wallets[provider]} ¥${amount}`,
    content: `${school}\n订单编号 ${orderNo}`,
    answers: { paid: '支付', held: '已付款但商家未收到通知', failed: '支付失败', cancelled: '取消' },
  })
  if (outcome === 'cancelled') throw new PaymentCancelled('not paid: cancelled')
  if (outcome === 'failed') throw new Error('not paid: failed')
  const payment = { provider, token, notify: outcome === 'paid' }
  await askProvider({ url: '/demo/pay', method: 'POST', data: payment }).catch((error: unknown) => {
    throw error instanceof NoAnswer ? new PaymentUnclear(error.message) : error
  })
}
