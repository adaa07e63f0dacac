import type { Member } from '../account/members'
import type { Coupon } from '../data/coupons'
import { postage } from '../data/postage'
import { flag, number } from '../fields'
import { toCents, toYuan } from '../money'
import { Refusal, type Fields } from '../topic'
import { findAddress } from './addresses'
import { appliesTo, couponsOf, couponState } from './coupons'
import { priced, type Line } from './lines'
import type { Price } from './order-record'
import { isCouponTaken, pointsLeft, type PreOrder } from './orders'
import { isDigital, neededProduct } from './products'

/** What an order costs. Calls name things and quantities only; every amount comes from the shop's own records. */

export const PICKUP = 2

export const isSent = ({ productId }: Line): boolean => !isDigital(neededProduct(productId))

function postageTo(cityId: number): number {
  const places = Object.keys(postage).filter((place) => String(cityId).startsWith(place))
  return toCents(postage[places.sort((a, b) => b.length - a.length)[0]!])
}

/** What a coupon takes off: nothing unless the products that it applies to are dear enough. */
function couponValue(member: Member, lines: Line[], coupon: Coupon): number {
  const fitting = lines.map((line) => priced(member, line)).filter(({ product }) => appliesTo(coupon, product))
  const sum = fitting.reduce((sum, line) => sum + line.sum, 0)
  return fitting.length && sum >= toCents(coupon.minPrice) ? Math.min(sum, toCents(coupon.money)) : 0
}

/** An activity has its own price, from which nothing more is taken off. */
const isReducible = (lines: Line[]): boolean => !lines.some(({ activity }) => activity)

/** The member's coupons that a pre-order can take. */
export const usableCoupons = (member: Member, { lines, orderNo }: PreOrder): Coupon[] =>
  (isReducible(lines) ? couponsOf(member) : []).filter(
    (coupon) => couponState(coupon, isCouponTaken(member, coupon.id, orderNo)) === 'usable' && couponValue(member, lines, coupon),
  )

/** The dearer the courses, the more points can take off them; in yuan. */
const courseDeductions = [
  [2400, 50],
  [1200, 30],
  [600, 15],
  [300, 10],
] as const

function mostPoints(member: Member, lines: Line[], goods: number): number {
  const courses = lines.map((line) => priced(member, line)).filter(({ product }) => product.kind === 'course')
  const sum = courses.reduce((sum, line) => sum + line.sum, 0)
  const [, deduction = 0] = courseDeductions.find(([from]) => sum >= toCents(from)) ?? []
  return goods - sum + toCents(deduction)
}

/** With the choices of the checkout: coupon, points, and where it goes. Without an address it tells the usual postage. */
export function priceOf(member: Member, preOrder: PreOrder, { couponId, useIntegral, shippingType, addressId }: Fields): Price {
  const { lines, orderNo } = preOrder
  const goods = lines.reduce((sum, line) => sum + priced(member, line).sum, 0)
  const chosen = number(couponId) && isReducible(lines) ? usableCoupons(member, preOrder).find(({ id }) => id === number(couponId)) : null
  if (chosen === undefined) throw new Refusal(500, '优惠券不可用')
  const coupon = chosen ? couponValue(member, lines, chosen) : 0
  const points =
    flag(useIntegral) && isReducible(lines) ? Math.min(Math.max(0, pointsLeft(member, orderNo)), goods - coupon, mostPoints(member, lines, goods)) : 0
  const isFree = number(shippingType) === PICKUP || !lines.some(isSent)
  const freight = isFree ? 0 : postageTo(findAddress(member, addressId)?.cityId ?? 0)
  return { goods, coupon, points, postage: freight, due: goods - coupon - points + freight }
}

export const priceRecord = (member: Member, { orderNo }: PreOrder, { goods, coupon, points, postage, due }: Price) => ({
  proTotalFee: toYuan(goods),
  couponFee: toYuan(coupon),
  deductionPrice: toYuan(points),
  freightFee: toYuan(postage),
  payFee: toYuan(due),
  useIntegral: points > 0,
  usedIntegral: points,
  surplusIntegral: pointsLeft(member, orderNo) - points,
})
