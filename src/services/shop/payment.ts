import { getServerUrl, isUnanswered } from '@/calls'
import { browserAddress, cache, isIos, leaveFor, modal, PaymentCancelled, PaymentUnclear, requestPayment, storage, systemFacts } from '@/runtime'
import { getUserInfo } from '@/services/account/session'
import { changing } from './changes'
import { orderPay, type JsConfig, type PayAnswer, type PayRequest } from './order'
import { duringPayment, type PayPlace } from './order-reminders'

/**
 * The way of a payment:
 * 1. `checkout` has priced what is bought and opens the page for it. `purchase` is what is chosen there, and makes the order.
 * 2. `checkout-payment` pays the new order, tells how that went and leads to the result. What was left unpaid, `due-payment`
 *    lets the member pay on a page of orders, in the popup `<Payment>`. Both offer the ways to pay of `pay-items`.
 * 3. Here the shop is asked how it wants to be paid, and that wallet is opened, which is `requestPayment()` of the runtime.
 * 4. `pay-result` asks, on the pages that show the result, until the shop has heard of it.
 *
 * The shop's calls are those of `order`. Who has gone elsewhere meanwhile hears of their order by `order-reminders`.
 */

export const PAY_STATUS = '/packages/shop/pages/order_pay_status/index'

/** How the shop wants to be paid, with what that wallet is called with. */
type Due = Pick<PayAnswer, 'payType' | 'jsConfig' | 'alipayRequest'>

/**
 * How a try to pay has ended. "unclear": it may be paid. "left": the learner had gone before a wallet could open. "inBrowser":
 * it is to be paid on a page of the browser, where `payInBrowser()` leads.
 */
type Outcome = 'paid' | 'failed' | 'cancelled' | 'unclear' | 'left' | 'inBrowser'

interface Tried extends Partial<Due> {
  outcome: Outcome
  /** Of an order: the number with which the shop goes on, which may be another one. */
  orderNo?: string
}

const KEPT_SECONDS = 24 * 3600

/** What has come of each order that was tried to be paid; the learner has been told. It outlives a reload. */
const keyOf = (orderNo: string): string => `tried:${orderNo}`
const outcomeOf = (orderNo: string): Outcome | '' => cache.get<Outcome>(keyOf(orderNo))

export const wasTried = (orderNo: string): boolean => Boolean(outcomeOf(orderNo))

/** Before the shop has heard of a payment it holds the order for unpaid. */
export const mayBePaid = (orderNo: string): boolean => ['paid', 'unclear', 'inBrowser'].includes(outcomeOf(orderNo))

/** The balance is part of the member's record. */
export const renewBalance = (): void => void getUserInfo()

/** Nobody can tell yet whether it is paid. The words stay until they are read. */
export const warnOfPayingTwice = (): Promise<unknown> => modal({ content: '支付结果待确认，请先查看余额，以免重复充值', showCancel: false })

type OrderPayment = Omit<PayRequest, 'appId' | 'appPackageName' | 'openId'>

function askShop(order: OrderPayment): Promise<Due> {
  const { appId } = systemFacts()
  const app = isIos() ? { appId, appPackageName: '' } : { appId: null, appPackageName: appId }
  return orderPay({ ...order, ...app, openId: storage.get<string>('openId') })
}

function payByWechat({ appId, nonceStr, partnerid, packages, timeStamp, paySign }: JsConfig): Promise<void> {
  const order = { appid: appId, noncestr: nonceStr, package: 'Sign=WXPay', partnerid, prepayid: packages } as const
  return requestPayment({
    provider: 'wxpay',
    orderInfo: { ...order, timestamp: Number(timeStamp), sign: isIos() ? 'MD5' : paySign },
  })
}

async function useWallet({ payType, jsConfig, alipayRequest }: Due): Promise<Outcome> {
  try {
    await (payType === 'alipay' ? requestPayment({ provider: 'alipay', orderInfo: alipayRequest! }) : payByWechat(jsConfig!))
    return 'paid'
  } catch (error) {
    if (error instanceof PaymentUnclear) return 'unclear'
    return error instanceof PaymentCancelled ? 'cancelled' : 'failed'
  }
}

async function settle(page: PayPlace, due: Due, payChannel = ''): Promise<Tried> {
  if (due.payType === 'yue') return { ...due, outcome: 'paid' }
  // Nobody is there any more to pay.
  if (!page.isFront()) return { ...due, outcome: 'left' }
  const isOnPage = due.payType === 'weixinh5' || (due.payType === 'alipay' && payChannel === 'weixinh5')
  if (isOnPage) return { ...due, outcome: 'inBrowser' }
  const outcome = await useWallet(due)
  return { ...due, outcome: outcome === 'cancelled' && !page.isFront() ? 'left' : outcome }
}

/**
 * Pays an order from that page: asks the shop how, opens the wallet that it names, and remembers what has come of it. Rejects
 * with the shop's refusal, and without an answer where nothing can have been paid.
 */
export const payForOrder = (page: PayPlace, order: OrderPayment): Promise<Tried> =>
  changing(
    duringPayment(page, async () => {
      const { orderNo, payType, payPrice } = order
      /** Without a wallet only the balance pays, or nothing is left to pay. */
      const isBookable = payType === 'yue' || !Number(payPrice)
      const former = outcomeOf(orderNo)
      const note = (outcome: Outcome | ''): void => (outcome ? cache.set(keyOf(orderNo), outcome, KEPT_SECONDS) : storage.remove(keyOf(orderNo)))
      // From now on the shop may book it at any moment.
      if (isBookable) note('unclear')
      try {
        const tried = await settle(page, await askShop(order), order.payChannel)
        note(tried.outcome === 'left' ? former : tried.outcome)
        if (tried.payType === 'yue') renewBalance()
        return tried
      } catch (refusal) {
        if (isBookable && isUnanswered(refusal)) return { outcome: 'unclear' }
        note(former)
        throw refusal
      }
    }),
  )

/** Pays what is no order, such as a recharge of the balance: `ask` tells how the shop wants it. Rejects as `ask` does. */
export const payWithoutOrder = (page: PayPlace, ask: () => Promise<Due>): Promise<Tried> =>
  changing(
    duringPayment(page, async () => {
      const tried = await settle(page, await ask())
      if (tried.outcome === 'paid' || tried.outcome === 'unclear') renewBalance()
      return tried
    }),
  )

/**
 * A pay page in the browser takes the app's place. It leads back to the order's result, of which the shop may hear later: with
 * Alipay the shop has signed what is to be paid, and knows the way back.
 */
export function payInBrowser({ payType, jsConfig, alipayRequest = '' }: Partial<Due>, orderNo: string): void {
  if (payType === 'alipay') return leaveFor(`${getServerUrl()}/api-shop/front/pay/alipay/h5?form=${encodeURIComponent(alipayRequest)}`)
  const result = browserAddress(PAY_STATUS, { order_id: orderNo, status: 1, unsure: 1 })
  leaveFor(`${jsConfig?.mwebUrl ?? ''}&redirect_url=${encodeURIComponent(result)}`)
}
