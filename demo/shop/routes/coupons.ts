/*
 * Offers coupons, lists those of a member and gives them out. The offer starts from the shop's
 * list, the member's own page from what was given to them, and both turn coupons into rows with
 * `couponRecord`, whose second argument tells whether the member has it.
 */
import { findMember, needMember } from '../../account/access'
import { coupons, type Coupon } from '../../data/coupons'
import { number, same, text } from '../../fields'
import { ok, page, pageOf, Refusal, type Routes } from '../../topic'
import { appliesTo, byWorth, couponById, couponRecord, couponsOf, couponState, giveCoupon, hasCoupon, isCurrent } from '../coupons'
import { isCouponTaken } from '../orders'
import { neededProduct } from '../products'

/** What the shop takes off an order. */
export const routes: Routes = {
  // For one product, or for all.
  'GET /api-shop/front/misc/getCoupons': (call) => {
    const { productId, type } = call.data
    const product = text(productId) && neededProduct(productId)
    const member = findMember(call)
    // A visitor has no orders, so for them no coupon counts as used.
    const isLeft = ({ id }: Coupon): boolean => !member || !isCouponTaken(member, id)
    const fitting = coupons.filter(
      (coupon) => !coupon.won && isCurrent(coupon) && (!product || appliesTo(coupon, product)) && isLeft(coupon) && (!text(type) || same(coupon.useType, type)),
    )
    // `filter` has made a new array, so sorting in place leaves the shop's own list in its order.
    if (product) fitting.sort(byWorth(product))
    return ok(pageOf(call, fitting).map((coupon) => couponRecord(coupon, Boolean(member && hasCoupon(member, coupon.id)))))
  },

  'GET /api-shop/front/misc/getUserCoupons': (call) => {
    const member = needMember(call)
    const rows = couponsOf(member).map((coupon) => ({
      ...couponRecord(coupon, true),
      validStr: couponState(coupon, isCouponTaken(member, coupon.id)),
    }))
    // Whatever isn't `usable` asks for the rest. A coupon that is yet to start is listed with the
    // usable ones.
    const isOpen = same(call.data.type, 'usable')
    return page(
      call,
      rows.filter(({ validStr }) => ['usable', 'notStart'].includes(validStr) === isOpen),
    )
  },

  'POST /api-shop/front/misc/setCouponReceive': (call) => {
    const member = needMember(call)
    const coupon = couponById(number(call.data.id))
    if (!coupon || coupon.won || !isCurrent(coupon)) throw new Refusal(500, '优惠券不存在')
    // Asked before `gone`, so that a member who has the coupon is told so even when none are left.
    if (hasCoupon(member, coupon.id)) throw new Refusal(500, '您已领取过该优惠券')
    if (coupon.gone) throw new Refusal(500, '优惠券已领完')
    giveCoupon(member, coupon.id)
    return ok()
  },
}
