/*
 * Plays the payment provider for wallets, which ask and pay directly, and for browsers, which get
 * a form. The form carries the token and the return address through to its own submission. Paying
 * and telling the shop are separate steps, so a notice can be held back and sent later.
 */
import { escapeHtml, text } from '../fields'
import { dueOf, neededPayment, pay, tellShop, unheard } from '../payments'
import { ok, Refusal, Reply, type Call, type Routes } from '../topic'
import { webPage } from '../web-page'

/**
 * Status 303 makes the browser fetch the target with GET after it has posted a form.
 */
const goTo = (location: string): Reply => new Reply(303, '', { location })

/** Where the pay page leads back to. */
function returnAddress({ data }: Call): string {
  const address = text(data.redirect_url)
  // Needs an absolute http or https address; testing whether it parses keeps the constructor below
  // from throwing.
  if (!/^https?:\/\//.test(address) || !URL.canParse(address)) throw new Refusal(400, '返回地址不正确', 400)
  return new URL(address).href
}

const choices = { paid: '支付', unheard: '已付款但商家未收到通知', failed: '支付失败', cancelled: '取消' }

/** What wallets ask of the payment provider, and its pay page for browsers. */
export const routes: Routes = {
  'GET /demo/pay/due': (call) => dueOf(call, neededPayment(call, call.data.provider, call.data.token)),

  'POST /demo/pay': (call) => {
    // Only a literal false holds the notice back; leaving the field out lets it go.
    pay(call, neededPayment(call, call.data.provider, call.data.token), call.data.notify !== false)
    return ok()
  },

  'GET /demo/pay/browser': (call) => {
    const back = returnAddress(call)
    const token = text(call.data.token)
    const { school, orderNo, amount } = dueOf(call, neededPayment(call, 'wxpay', token))
    const buttons = Object.entries(choices).map(([choice, label]) => `<p><button name="choice" value="${choice}">${label}</button></p>`)
    return webPage(
      '微信支付',
      `<p>${school}</p><p>订单 ${orderNo}</p><p><b>￥${amount}</b></p>
<form method="post" action="/demo/pay/browser">
<input type="hidden" name="token" value="${escapeHtml(token)}"><input type="hidden" name="redirect_url" value="${escapeHtml(back)}">
${buttons.join('')}</form>`,
    )
  },

  'POST /demo/pay/browser': (call) => {
    // Comes before the payment, so a bad address is refused while nothing has been paid.
    const back = returnAddress(call)
    const { choice, token } = call.data
    // A failed or cancelled choice changes nothing and just leads back.
    if (choice === 'paid' || choice === 'unheard') pay(call, neededPayment(call, 'wxpay', token), choice === 'paid')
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
