/*
 * Lists the coupons that fit a product and lets a member take one. Both routes share the ids kept
 * in `received`: taking a coupon adds its id, and the list marks those ids as `isUse`. A guest may
 * read the list, with nothing marked, but taking needs a member.
 */
import { findMember, needMember } from '../access'
import { dayText, daysFromNow } from '../dates'
import { same, text } from '../fields'
import { rememberOfMember } from '../members'
import { neededProduct, type Product } from '../products'
import { ok, pageOf, Refusal, type Routes } from '../topic'
import { coupons, type Coupon } from '../data/coupons'

/** Ids of those that a member has. */
const received = rememberOfMember('coupons', (): number[] => [])

/**
 * A coupon without `applies` fits every product; otherwise one matching entry is enough, be it a
 * product id or a kind.
 */
const appliesTo = ({ applies }: Coupon, { id, kind }: Product): boolean => !applies || applies.includes(id) || applies.includes(kind)

/**
 * A coupon without `until` gets neither date field; with 7 it runs from today to seven days on.
 */
const couponRecord = ({ id, name, money, minPrice, useType, day = 0, until }: Coupon, own: number[]) => ({
  id, name, useType, day,
  money: money.toFixed(2),
  minPrice: minPrice.toFixed(2),
  ...(until && { useStartTimeStr: dayText(daysFromNow(0)), useEndTimeStr: dayText(daysFromNow(until)) }),
  isUse: own.includes(id),
})

/** What the shop takes off an order. */
export const routes: Routes = {
  'GET /api-shop/front/misc/getCoupons': (call) => {
    const { productId, type } = call.data
    const product = neededProduct(productId)
    const member = findMember(call)
    const fitting = coupons.filter((coupon) => appliesTo(coupon, product) && (!text(type) || same(coupon.useType, type)))
    return ok(pageOf(call, fitting).map((coupon) => couponRecord(coupon, member ? received(member) : [])))
  },

  'POST /api-shop/front/misc/setCouponReceive': (call) => {
    const own = received(needMember(call))
    const coupon = coupons.find(({ id }) => same(id, call.data.id))
    if (!coupon) throw new Refusal(500, '优惠券不存在')
    // Comes before the `gone` test, so an owner hears that they have it even when none are left.
    if (own.includes(coupon.id)) throw new Refusal(500, '您已领取过该优惠券')
    if (coupon.gone) throw new Refusal(500, '优惠券已领完')
    own.push(coupon.id)
    return ok()
  },
}
