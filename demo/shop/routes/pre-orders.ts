/*
 * Gathers what a member wants to buy into a pre-order and prices it as the choices change. The
 * first route turns each entry into lines, checks and merges them, and files the result under a
 * new number; the other routes find it again by that number. Prices are computed afresh on each
 * call, and only the points last computed are remembered, because creating the order compares
 * against them. Once an order has been made of it, a pre-order can't be loaded for checkout again.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { courseRow, findCourse } from '../../course/courses'
import { opens } from '../../course/lessons'
import { flag, number, same, text } from '../../fields'
import { toYuan } from '../../money'
import { newNumber } from '../../numbers'
import { ok, Refusal, type Fields, type Routes } from '../../topic'
import { activityIds, activityIn, checkActivity } from '../activity-lines'
import { defaultAddress } from '../addresses'
import { couponRecord } from '../coupons'
import { lineRecords, type Line } from '../lines'
import { checkLine } from '../obstacles'
import { coursesOf, neededOrder, neededPreOrder, pointsLeft, preOrders } from '../orders'
import { paySwitches } from '../payments'
import { isSent, priceOf, priceRecord, usableCoupons } from '../pricing'
import { purseOf } from '../wallet'
import { cart } from './cart'
import { hasPickup } from './pickup-stores'

/** What an entry names: a SKU, a line of the cart, or all that an earlier order had. */
function boughtLines(member: Member, given: Fields): (Line & { cartId?: number })[] {
  // An order number goes before a cart line, and a cart line before a SKU, if an entry names more
  // than one.
  const { shoppingCartId, orderNo, productId, attrValueId, productNum, regionId } = given
  if (text(orderNo)) {
    const { lines } = neededOrder(member, orderNo)
    // One activity line is enough to refuse the whole earlier order.
    if (lines.some(({ activity }) => activity)) throw new Refusal(500, '活动商品不能再次购买')
    return lines
  }
  if (!text(shoppingCartId)) {
    return [{ productId: number(productId), skuId: number(attrValueId), count: number(productNum), regionId: text(regionId), activity: activityIn(given) }]
  }
  const line = cart(member).lines.find(({ cartId }) => same(cartId, shoppingCartId))
  if (!line) throw new Refusal(500, '购物车商品不存在')
  return [line]
}

/** One line for each SKU, so that none is bought beyond its stock by halves. */
function merged(lines: Line[]): Line[] {
  const bySku = new Map<string, Line>()
  for (const { productId, skuId, regionId, activity, count } of lines) {
    // The dash keeps the pairs apart: without it product 1 with SKU 23 and product 12 with SKU 3
    // would share a key.
    const key = `${productId}-${skuId}`
    // Entries of 2 and 3 pieces become one line of 5. The line is a new object, so those of the
    // cart or an earlier order aren't changed by the sum.
    bySku.set(key, { productId, skuId, regionId, activity, count: count + (bySku.get(key)?.count ?? 0) })
  }
  return [...bySku.values()]
}

/** Nobody pays for a course beside the package that it comes with. */
function checkOverlap(lines: Line[]): void {
  const courses = coursesOf({ lines }).map((id) => findCourse(id)!)
  // Finds the course that another one in the same purchase opens, and that is the one the message
  // names. Each is compared only with the others, never with itself.
  const twice = courses.find((course) => courses.some((other) => other !== course && opens(other, course)))
  if (twice) throw new Refusal(500, `所选课程中已包含“${courseRow(twice).courseName}”，请勿重复购买`)
}

/** What a member is about to buy, and what it costs. */
export const routes: Routes = {
  'POST /api-shop/front/order/preOrderApi': (call) => {
    const member = needMember(call)
    const { orderDetails } = call.data
    if (!Array.isArray(orderDetails) || !orderDetails.length) throw new Refusal(400, '参数校验失败')
    const bought = orderDetails.flatMap((given: Fields) => boughtLines(member, given))
    // Each entry is checked by itself before merging, since 3 and -1 would add up to an ordinary
    // 2. The sums are checked again below.
    for (const line of bought) checkLine(call, member, line)
    // Counts the entries before they are merged. Afterwards an activity entry and a plain one of
    // the same SKU would look like a single line.
    if (bought.length > 1 && bought.some(({ activity }) => activity)) throw new Refusal(500, '活动商品请单独购买')
    const lines = merged(bought)
    for (const line of lines) {
      checkLine(call, member, line)
      checkActivity(call, member, line)
    }
    checkOverlap(lines)
    const preOrderNo = newNumber(call)
    // Taken from the unmerged lines, because merging drops the cart ids. Entries that didn't come
    // from the cart add nothing.
    const cartIds = bought.flatMap(({ cartId }) => cartId ?? [])
    preOrders(call).set(preOrderNo, { preOrderNo, userId: member.userId, lines, cartIds })
    return ok({ preOrderNo })
  },

  'GET /api-shop/front/order/loadPreOrderApi': (call) => {
    const member = needMember(call)
    const preOrder = neededPreOrder(call, member)
    // Only loading is refused; creating the order again with the same pre-order stays possible,
    // for an answer that was lost.
    if (preOrder.orderNo) throw new Refusal(500, '该订单已提交')
    const { lines } = preOrder
    // The price below is computed for this same address, so the two shown together agree; 0 stands
    // for no address.
    const addressId = defaultAddress(member)?.id ?? 0
    return ok({
      orderInfoVo: {
        ...priceRecord(member, preOrder, priceOf(member, preOrder, { addressId })),
        addressId,
        orderDetailList: lineRecords(member, lines),
        orderProNum: lines.reduce((sum, { count }) => sum + count, 0),
        userBalance: toYuan(purseOf(call, member).balance),
        userIntegral: pointsLeft(member),
        ...activityIds(lines),
      },
      ...paySwitches(member),
      storeSelfMention: String(hasPickup(member) && lines.every(isSent)),
    })
  },

  'POST /api-shop/front/order/postOrderComputed': (call) => {
    const member = needMember(call)
    const preOrder = neededPreOrder(call, member)
    const price = priceOf(member, preOrder, call.data)
    // Remembered only while points are in use. Creating the order is refused if fewer can be used
    // by then.
    if (flag(call.data.useIntegral)) preOrder.points = price.points
    return ok(priceRecord(member, preOrder, price))
  },

  'GET /api-shop/front/order/getCouponsOrderPrice': (call) => {
    const member = needMember(call)
    return ok(usableCoupons(member, neededPreOrder(call, member)).map((coupon) => couponRecord(coupon, false)))
  },
}
