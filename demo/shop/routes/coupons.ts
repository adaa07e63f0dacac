import { findMember, needMember } from '../../account/access'
import { coupons, type Coupon } from '../../data/coupons'
import { number, same, text } from '../../fields'
import { ok, page, pageOf, Refusal, type Routes } from '../../topic'
import { appliesTo, byWorth, couponById, couponRecord, couponState, isCurrent, received } from '../coupons'
import { isCouponTaken } from '../orders'
import { neededProduct } from '../products'

/** What the shop takes off an order. */
export const routes: Routes = {
  // For one product, or for all.
  'GET /api-shop/front/misc/getCoupons': (call) => {
    const { productId, type } = call.data
    const product = text(productId) && neededProduct(productId)
    const member = findMember(call)
    const own = member ? received(member) : []
    const isLeft = ({ id }: Coupon): boolean => !member || !isCouponTaken(member, id)
    const fitting = coupons.filter(
      (coupon) => !coupon.won && isCurrent(coupon) && (!product || appliesTo(coupon, product)) && isLeft(coupon) && (!text(type) || same(coupon.useType, type)),
    )
    if (product) fitting.sort(byWorth(product))
    return ok(pageOf(call, fitting).map((coupon) => couponRecord(coupon, own.includes(coupon.id))))
  },

  'GET /api-shop/front/misc/getUserCoupons': (call) => {
    const member = needMember(call)
    const rows = received(member).map((id) => {
      const coupon = couponById(id)!
      const validStr = couponState(coupon, isCouponTaken(member, id))
      return { ...couponRecord({ ...coupon, until: coupon.until ?? coupon.day }, true), validStr }
    })
    const isOpen = same(call.data.type, 'usable')
    return page(
      call,
      rows.filter(({ validStr }) => ['usable', 'notStart'].includes(validStr) === isOpen),
    )
  },

  'POST /api-shop/front/misc/setCouponReceive': (call) => {
    const own = received(needMember(call))
    const coupon = couponById(number(call.data.id))
    if (!coupon || coupon.won || !isCurrent(coupon)) throw new Refusal(500, '优惠券不存在')
    if (own.includes(coupon.id)) throw new Refusal(500, '您已领取过该优惠券')
    if (coupon.gone) throw new Refusal(500, '优惠券已领完')
    own.push(coupon.id)
    return ok()
  },
}
