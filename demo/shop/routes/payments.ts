import { escapeHtml, flag, text } from '../../fields'
import { ok, Refusal, Reply, type Call, type Routes } from '../../topic'
import { webPage } from '../../web-page'
import { obstacle } from '../obstacles'
import { neededPayment, unheard } from '../payments'
import { dueOf, pay, tellShop } from '../settling'

const goTo = (location: string): Reply => new Reply(303, '', { location })

const answers = { paid: '支付', unheard: '已付款但商家未收到通知', failed: '支付失败', cancelled: '取消' }

/** Where the pay page leads back to. */
function returnAddress({ data }: Call): string {
  const address = text(data.redirect_url)
  if (!/^https?:\/\//.test(address) || !URL.canParse(address)) throw new Refusal(400, '返回地址不正确', 400)
  return new URL(address).href
}

/** Both companies' pages look alike. */
const titles = { wxpay: '微信支付', alipay: '支付宝' }

/** Of a payment that is made on a page. */
const paymentOnPage = (call: Call) => neededPayment(call, call.data.provider ?? 'wxpay', call.data.token)

const hidden = (fields: Record<string, string>): string =>
  Object.entries(fields)
    .map(([name, value]) => `<input type="hidden" name="${name}" value="${escapeHtml(value)}">`)
    .join('')

/** What wallets ask of the payment provider, and its pay page for browsers. */
export const routes: Routes = {
  'GET /demo/pay/due': (call) => dueOf(call, neededPayment(call, call.data.provider, call.data.token)),

  'POST /demo/pay': (call) => {
    pay(call, neededPayment(call, call.data.provider, call.data.token), flag(call.data.notify))
    return ok()
  },

  'GET /demo/pay/browser': (call) => {
    const back = returnAddress(call)
    const payment = paymentOnPage(call)
    const title = titles[payment.provider]
    const reason = obstacle(call, payment)
    if (reason) return webPage(title, `<div class="pay"><p>${reason}</p><p><a href="${escapeHtml(back)}">返回商家</a></p></div>`)
    const { school, orderNo, amount } = dueOf(call, payment)
    const buttons = Object.entries(answers).map(([answer, label]) => `<button name="answer" value="${answer}">${label}</button>`)
    return webPage(
      title,
      `<form class="pay" method="post" action="/demo/pay/browser">${hidden({ provider: payment.provider, token: payment.token, redirect_url: back })}
<p>${school}<br>订单 ${orderNo}</p><b>￥${amount}</b>${buttons.join('')}</form>`,
    )
  },

  // Where the shop sends an order that it has signed for Alipay. Its own result page is where that leads back to.
  'GET /api-shop/front/pay/alipay/h5': (call) => {
    const { provider, token, orderNo } = neededPayment(call, 'alipay', call.data.form)
    const result = new URLSearchParams({ out_trade_no: orderNo, payChannel: 'appAlipay', unsure: '1' })
    const back = `${call.origin}/mobile/packages/shop/pages/users/alipay_return/alipay_return?${result}`
    return goTo(`/demo/pay/browser?${new URLSearchParams({ provider, token, redirect_url: back })}`)
  },

  // Whoever comes back to the page by the browser's back key sees in the app that it was paid.
  'POST /demo/pay/browser': (call) => {
    const back = returnAddress(call)
    const payment = paymentOnPage(call)
    const answer = text(call.data.answer)
    if (['paid', 'unheard'].includes(answer) && !obstacle(call, payment)) pay(call, payment, answer === 'paid')
    return goTo(back)
  },

  // Lets through a notice that was held back.
  'POST /demo/pay/notices': (call) => {
    const payment = unheard(call).find(({ orderNo }) => orderNo === text(call.data.orderNo))
    if (!payment) throw new Refusal(404, '没有待发送的通知', 404)
    tellShop(call, payment)
    return goTo('/demo')
  },
}
