/*
 * Turns a pre-order into an order and takes that order to its payment, from the balance or through
 * a payment opened for Alipay or WeChat. Creating an order files it under the member and writes
 * its number back onto the pre-order, which is how a repeated request finds what the first one
 * made. Paying looks the order up by that number, and the two result queries merely read whether
 * it has been marked paid. The calls therefore run in the order create, pay, query, with a
 * pre-order made beforehand.
 */
import { isMobile } from '../../../src/utils/account-rules'
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { flag, number, text } from '../../fields'
import { toCents, toYuan } from '../../money'
import { newNumber } from '../../numbers'
import { findSchool } from '../../school/catalogue'
import { ok, Refusal, type Call, type Fields, type Routes } from '../../topic'
import { checkActivity } from '../activity-lines'
import { findAddress } from '../addresses'
import { freshOrder } from '../new-order'
import { checkLine, obstacle } from '../obstacles'
import type { Order } from '../order-record'
import { neededOrder, neededPreOrder, ordersOf, type PreOrder } from '../orders'
import { hasPayment, openPayment, paySwitches, wechatConfig } from '../payments'
import { isSent, PICKUP, priceOf } from '../pricing'
import { payFromBalance } from '../settling'
import { cart } from './cart'
import { findStore, hasPickup } from './pickup-stores'

/** Where an order goes, written down as it is now: the address may change later. */
function deliveryOf(member: Member, { lines }: PreOrder, given: Fields): Order['delivery'] {
  // Whatever type was sent, all but pickup is recorded as 1 and needs an address found for this
  // member.
  if (number(given.shippingType) !== PICKUP) {
    const address = findAddress(member, given.addressId)
    if (!address) throw new Refusal(500, '请选择收货地址')
    const { realName, phone: userPhone, province, city, district, detail } = address
    return { shippingType: 1, realName, userPhone, userAddress: province + city + district + detail, storeId: 0 }
  }
  const [realName, userPhone, store] = [text(given.realName).trim(), text(given.phone), findStore(given.storeId)]
  // Pickup takes a school that offers it, lines that are all of the kind that is sent, and a store
  // that exists.
  if (!hasPickup(member) || !lines.every(isSent) || !store) throw new Refusal(500, '暂无门店,请选择其他方式')
  if (!realName || !isMobile(userPhone)) throw new Refusal(500, '请填写联系人或联系人电话')
  return { shippingType: PICKUP, realName, userPhone, userAddress: store.address + store.detailedAddress, storeId: store.id }
}

function newOrder(call: Call, member: Member, preOrder: PreOrder, former?: Order): Order {
  // A repeat keeps the earlier number, so it replaces the order under the same key; a new number
  // is drawn only when there is none.
  const { lines, orderNo = newNumber(call) } = preOrder
  // Another window may have ordered them, or removed them from the cart.
  const isGone = (id: number): boolean => !cart(member).lines.some(({ cartId }) => cartId === id)
  // A former order has already taken its lines out of the cart, so without the test for it every
  // repeat of a cart order would be refused.
  if (!former && preOrder.cartIds.some(isGone)) throw new Refusal(500, '购物车商品已变化，请重新下单')
  for (const line of lines) {
    // Both checks already ran for the pre-order and run again because things may have changed
    // since. On a repeat they are also given the number of the former order.
    checkLine(call, member, line, preOrder.orderNo)
    checkActivity(call, member, line, preOrder.orderNo)
  }
  const price = priceOf(member, preOrder, call.data)
  // The points last computed for the member must still be available: if 300 were shown and 200 are
  // left, the order is refused. When none were computed, at least 1 has to be usable.
  if (flag(call.data.useIntegral) && price.points < (preOrder.points ?? 1)) throw new Refusal(500, '积分不足，请重新确认价格')
  const { couponId, mark, payType } = call.data
  const delivery = deliveryOf(member, preOrder, call.data)
  return freshOrder(member, { orderNo, lines, delivery, price, couponId: price.coupon && number(couponId), mark: text(mark), payType: text(payType) }, former)
}

/** What a member has asked for, whatever way it is paid. */
const choicesOf = ({ price, couponId, delivery, mark }: Order): string => JSON.stringify([price, couponId, delivery, mark])

const created = ({ orderNo, price }: Order) => ok({ orderNo, payPrice: toYuan(price.due) })

/** The shop has been told, or it hasn't: what the app says of a payment counts for nothing. */
const confirm = (call: Call) => {
  if (!neededOrder(needMember(call), call.data.orderNo).paid) throw new Refusal(500, '暂未收到付款结果，请稍后查看订单')
  return ok()
}

/** What members have ordered, and how they pay it. */
export const routes: Routes = {
  // Asked again, because its answer was lost, it makes no second order. Once a payment has begun nothing about it changes.
  'POST /api-shop/front/order/orderCreate': (call) => {
    const member = needMember(call)
    const preOrder = neededPreOrder(call, member)
    // The number is set at the end of a successful create, so a repeat finds its former order
    // here.
    const former = ordersOf(member).get(preOrder.orderNo ?? '')
    if (former?.cancelled) throw new Refusal(500, '该订单已取消')
    if (former?.paid) return ok({ orderNo: former.orderNo })
    // Built even when a payment has begun, because its choices are then compared with those of the
    // former order. The way of paying isn't among them and may differ.
    const order = newOrder(call, member, preOrder, former)
    if (former && hasPayment(call, former)) {
      if (choicesOf(former) !== choicesOf(order)) throw new Refusal(500, '该订单已按其他选择提交，请到订单列表支付')
      return created(former)
    }
    // The refusals lie above this line, so a refused request leaves the filed order, the
    // pre-order's number and the cart lines alone.
    ordersOf(member).set(order.orderNo, order)
    preOrder.orderNo = order.orderNo
    const own = cart(member)
    own.lines = own.lines.filter(({ cartId }) => !preOrder.cartIds.includes(cartId))
    return created(order)
  },

  'POST /api-shop/front/order/orderPay': (call) => {
    const member = needMember(call)
    const order = neededOrder(member, call.data.orderNo)
    const { orderNo } = order
    // With nothing due there is nothing for a provider to collect, so such an order goes by way of
    // the balance whatever was chosen.
    const payType = order.price.due ? text(call.data.payType) : 'yue'
    const reason = obstacle(call, order)
    if (reason) throw new Refusal(500, reason)
    const { payPrice } = call.data
    // The app may leave the price out. If it sends one, it is compared in cents with what is due,
    // before any money moves.
    if (payPrice !== undefined && toCents(payPrice) !== order.price.due) throw new Refusal(500, '订单金额已变化，请核对订单后再支付')
    const due = { orderNo, amount: order.price.due }
    if (payType === 'yue') {
      payFromBalance(call, member, order)
      return ok({ payType, orderNo })
    }
    if (payType === 'alipay') {
      order.payType = payType
      return ok({ payType, orderNo, alipayRequest: openPayment(call, member, due, 'alipay') })
    }
    if (payType !== 'weixin' || paySwitches(member).payWeixinOpen !== '1') throw new Refusal(500, '请选择支付方式')
    order.payType = payType
    const jsConfig = wechatConfig(openPayment(call, member, due, 'wxpay'))
    const inBrowser = findSchool(member.orgDeptId)?.paysInBrowser || call.data.payChannel === 'weixinh5'
    // The order keeps 'weixin' even where the app is told 'weixinh5'. The address needs no
    // provider, since the pay page falls back to 'wxpay' and takes the token from here.
    return ok({
      orderNo,
      payType: inBrowser ? 'weixinh5' : payType,
      jsConfig: { ...jsConfig, ...(inBrowser && { mwebUrl: `/demo/pay/browser?token=${jsConfig.packages}` }) },
    })
  },

  'GET /api-shop/front/order/getPayConfig': (call) => ok(paySwitches(needMember(call))),

  'GET /api-shop/front/order/wechatQueryPayResult': confirm,
  'GET /api-shop/front/order/alipayQueryPayResult': confirm,
}
