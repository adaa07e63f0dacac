/*
 * Answers what a buyer asks after paying: refund quotes and applications, parcel tracking and
 * reviews. The routes find the caller's order first, and the helpers refuse by throwing, so a bad
 * request ends before the order is changed. A refund concerns just the lines that were sent:
 * `partOf` serves to quote them and `takeParcelOut` gives the order that the application is
 * written to. Reviews are kept per line in `order.reviewed`, which runs parallel to `order.items`
 * and decides when the order is done.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { refundReasons } from '../../data/orders'
import { dateTimeText } from '../../dates'
import { list, number, same, text } from '../../fields'
import { ownPicture, showPicture } from '../../pictures'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { productRow } from '../activities'
import { partOf, takeParcelOut } from '../order-parts'
import { ARRIVED, ASKED, DONE, type Order } from '../order-record'
import { neededOrder, shownOrders } from '../orders'
import { isSent } from '../pricing'
import { listed } from '../products'
import { ownReviews } from '../reviews'
import { stepsOf } from '../shipping'
import { orderById, orderRecord, stateOf } from './my-orders'

/**
 * Holds for a refund and for a review alike: eight pictures pass, a ninth is refused.
 */
const PICTURES = 8

/** What was sent can come back; who has bought a course or a membership with it keeps that. */
function neededRefundable(member: Member, orderNo: unknown): Order {
  const order = neededOrder(member, orderNo)
  if (!order.paid) throw new Refusal(500, '该订单未支付，不能申请退款')
  // Any status but 0 blocks, so neither a pending nor a granted refund can be asked for again.
  if (order.refund.status) throw new Refusal(500, '该订单已申请退款')
  // One sent line is enough, so a book bought with a course passes here, and a course alone does
  // not.
  if (!order.lines.some(isSent)) throw new Refusal(500, '课程等虚拟商品不支持退货，请联系客服')
  return order
}

/**
 * `ownPicture` gives undefined for an address it doesn't accept, and a single one refuses the
 * whole list. That check is what makes the cast below hold.
 */
function picturesOf(addresses: string[]): string[] {
  const pictures = addresses.map(ownPicture)
  if (pictures.length > PICTURES || pictures.includes(undefined)) throw new Refusal(400, '图片不正确')
  return pictures as string[]
}

/**
 * An empty text means no pictures; whatever fails to parse becomes a 400.
 */
function parsed(json: string): string[] {
  try {
    return json ? list(JSON.parse(json)) : []
  } catch {
    throw new Refusal(400, '图片不正确')
  }
}

/** The place of the line that a review is about; where the app names none, the next that has no review. */
function neededPlace(order: Order, unique: unknown): number {
  // The app counts from 1, so 2 means index 1. Without a number the first unreviewed line is
  // taken; if there is none, `indexOf` gives -1, which finds no item and is refused.
  const place = number(unique) ? number(unique) - 1 : order.reviewed.indexOf(false)
  if (!order.items[place]) throw new Refusal(500, '订单商品不存在')
  return place
}

/**
 * An empty score gives undefined and leaves the choice to the caller, while a given one must be a
 * whole number from 1 to 5.
 */
function starsOf(score: unknown): number | undefined {
  if (!text(score)) return undefined
  if (![1, 2, 3, 4, 5].includes(number(score))) throw new Refusal(400, '评分不正确')
  return number(score)
}

/** The best grade is that of who gives none. */
function review(call: Call, member: Member): void {
  const order = neededOrder(member, call.data.orderNo)
  const place = neededPlace(order, call.data.unique)
  const { productId, sku } = order.items[place]!
  const comment = text(call.data.comment).trim()
  if (stateOf(order) !== ARRIVED) throw new Refusal(500, '该订单不在待评价状态')
  if (order.reviewed[place]) throw new Refusal(500, '该商品已评价')
  if (!comment || comment.length > 500) throw new Refusal(500, '评价内容为1-500个字')
  const score = starsOf(call.data.productScore) ?? 5
  // Called just to refuse a bad score; the value is not kept.
  starsOf(call.data.serviceScore)
  const { userId, avatar, nickname } = member
  // The last check that can refuse the pictures, made before the review is stored and the line
  // marked.
  const pics = picturesOf(parsed(text(call.data.pics)))
  for (const picture of pics) showPicture(call, member, picture)
  ownReviews(call).unshift({ userId, productId, sku, comment, score, pics, avatar, nickname, createTime: dateTimeText(new Date()) })
  order.reviewed[place] = true
  // With two lines, the first review leaves the status alone and the second sets it to `DONE`.
  if (order.reviewed.every(Boolean)) order.status = DONE
}

/** What a buyer may want once an order is paid: their money back, a look at the parcel, and to say what they think. */
export const routes: Routes = {
  'GET /api-shop/front/order/applyRefund': (call) => {
    const { orderId, orderInfoList, payPrice } = orderRecord(partOf(neededRefundable(needMember(call), call.data.orderNo), isSent))
    return ok({ orderId, orderInfoList, payPrice })
  },

  'GET /api-shop/front/order/ordeRefundReason': () => ok(refundReasons),

  'POST /api-shop/front/order/orderRefundVerify': (call) => {
    const member = needMember(call)
    // Its answer was lost, and it comes again.
    if (shownOrders(member).some(({ from, refund }) => refund.status === ASKED && same(from, call.data.uni))) return ok()
    // The test for a repeat has to come before this: once the parcel is split off, the original
    // order has no sent line left and would be refused here.
    const order = neededRefundable(member, call.data.uni)
    const reason = text(call.data.text)
    if (!refundReasons.includes(reason)) throw new Refusal(500, '请选择退款原因')
    // A long explanation is cut to 500 characters, whereas a review that is too long is refused.
    const explanation = text(call.data.refund_reason_wap_explain).trim().slice(0, 500)
    const pictures = picturesOf(list(call.data.refund_reason_wap_img))
    // Reason and pictures are checked by now, so no order is split for a bad application. The new
    // record also wipes an earlier refusal.
    takeParcelOut(call, order).refund = { status: ASKED, reason, explanation, pictures, refusal: '', refusedAt: null }
    return ok()
  },

  'GET /api-shop/front/order/orderProduct': (call) => {
    const order = orderById(needMember(call), call.data.orderId)
    const { productId, image, productName, sku, price, payNum } = order.items[neededPlace(order, call.data.uni)]!
    return ok({ productId, image, sku, storeName: productName, truePrice: price, cartNum: payNum })
  },

  'POST /api-shop/front/order/orderComment': (call) => {
    review(call, needMember(call))
    return ok()
  },

  'GET /api-shop/front/order/getLogistics': (call) => {
    const order = neededOrder(needMember(call), call.data.orderNo)
    if (!same(order.deliveryType, 'express')) throw new Refusal(500, '该订单没有物流信息')
    // The parcel is shown by the first item of the order, however many it holds.
    const [first] = order.items
    const { deliveryName, deliveryId } = order
    return ok({
      product: { productImg: first!.image, productName: first!.productName, price: first!.price, payNum: first!.payNum },
      orderInfo: { deliveryName, deliveryId },
      expressList: stepsOf(order),
      hostProduct: listed.filter(({ recommended }) => recommended).map((product) => productRow(call, product)),
    })
  },
}
