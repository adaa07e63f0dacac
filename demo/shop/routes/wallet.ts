/*
 * Shows a member's balance and bill, and takes in money by recharge or from commission. What is
 * read depends on the calling phone, since each call is answered from the purse that this phone
 * spends. A recharge changes no balance here: it is registered, a payment is opened for it, and
 * the credit follows when the shop hears that it was paid. A transfer of commission is booked at
 * once.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { quotas, rechargeNotes } from '../../data/wallet'
import { number, same, text } from '../../fields'
import { toCents, toYuan } from '../../money'
import { ok, pageOf, Refusal, type Call, type Routes } from '../../topic'
import { spentBy } from '../orders'
import { openPayment, paySwitches, wechatConfig } from '../payments'
import { commissionOf } from '../promotion'
import { newRecharge } from '../recharges'
import { book, bookingRecord, COINS_BOUGHT, purseOf, purseOn, RECHARGED, TRANSFERRED, wallet, type Booking } from '../wallet'

function neededRecharge(call: Call, member: Member) {
  // Checked before the recharge is created, so a refused member leaves no recharge behind.
  if (!wallet(member).canRecharge) throw new Refusal(500, '暂未开放余额充值')
  const { number: orderNo, price: amount } = newRecharge(call, member)
  return { orderNo, amount }
}

/** A page counts bookings; each stands under its day. */
function byDay(bookings: Booking[]) {
  // A Map keeps the order in which its keys were first set, so days come out in the order of the
  // bookings, here the newest first.
  const days = new Map<string, object[]>()
  for (const booking of bookings) {
    const date = booking.time.slice(0, 10)
    days.set(date, [...(days.get(date) ?? []), bookingRecord(booking)])
  }
  return [...days].map(([date, list]) => ({ date, list }))
}

/** A member's balance, and how money gets into it. */
export const routes: Routes = {
  'GET /api-shop/front/user/getuserDalance': (call) => {
    const member = needMember(call)
    const { balance, bill } = purseOf(call, member)
    // Chosen by title, so refunds, transferred commission and the bonus of a recharge aren't
    // counted, though they raise the balance too.
    const recharged = bill.filter(({ title }) => [RECHARGED, COINS_BOUGHT].includes(title)).reduce((sum, { amount }) => sum + amount, 0)
    return ok({ nowMoney: toYuan(balance), recharge: toYuan(recharged), orderStatusSum: toYuan(spentBy(member)) })
  },

  'GET /api-shop/front/user/getBillList': (call) => {
    const { bill } = purseOf(call, needMember(call))
    const { type } = call.data
    // An amount of 0 would count as expenditure. A type other than these three matches nothing and
    // gives an empty list.
    const asked = bill.filter(({ amount }) => same(type, 'all') || same(type, amount > 0 ? 'income' : 'expenditure'))
    // `total` counts the bookings that match, not the days or the entries of this page.
    return ok({ list: byDay(pageOf(call, asked)), total: asked.length })
  },

  'GET /api-shop/front/user/getRechargeApi': (call) => {
    // Called only for its refusal of callers who aren't signed in; the quotas are the same for
    // everybody.
    needMember(call)
    const rechargeQuota = quotas.map(({ id, price, bonus }) => ({ id, price: String(price), giveMoney: String(bonus) }))
    return ok({ rechargeQuota, rechargeAttention: rechargeNotes })
  },

  'POST /api-shop/front/user/appWechat': (call) => {
    const member = needMember(call)
    // Comes first because the arguments below already create the recharge.
    if (!number(paySwitches(member).payWeixinOpen)) throw new Refusal(500, '请选择其他支付方式')
    return ok({ jsConfig: wechatConfig(openPayment(call, member, neededRecharge(call, member), 'wxpay')) })
  },

  'POST /api-shop/front/user/alipayFull': (call) => {
    const member = needMember(call)
    return ok({ alipayRequest: openPayment(call, member, neededRecharge(call, member), 'alipay') })
  },

  'POST /api-shop/front/user/transferIn': (call) => {
    const member = needMember(call)
    // Takes plain digits with at most two decimals: `36.5` becomes 3650, while `-1`, `0.001` and
    // an empty text become 0. A real 0 ends in the same refusal.
    const amount = /^\d+(\.\d{1,2})?$/.test(text(call.data.price)) ? toCents(call.data.price) : 0
    if (!amount) throw new Refusal(500, '请输入正确的金额')
    if (amount > commissionOf(call, member)) throw new Refusal(500, '可用佣金不足')
    // On an iPhone the commission goes to the coins, otherwise to the money.
    book(member, purseOn(call), TRANSFERRED, amount)
    return ok()
  },
}
