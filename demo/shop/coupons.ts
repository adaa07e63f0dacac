import { rememberOfMember } from '../account/members'
import { coupons, type Coupon } from '../data/coupons'
import { dayText, daysFromNow } from '../dates'
import { number } from '../fields'
import type { Product } from './products'

/** Ids of those that a member has received; an order takes one of them for good. */
export const received = rememberOfMember('coupons', ({ coupons = [] }) => coupons)

export const couponById = (id: number): Coupon | undefined => coupons.find((coupon) => coupon.id === id)

export const appliesTo = ({ applies }: Coupon, { id, kind }: Product): boolean => !applies || applies.includes(id) || applies.includes(kind)

/** Pages of a product name the first ones: those come first that take most off it. */
export const byWorth =
  ({ price }: Pick<Product, 'price'>) =>
  (one: Coupon, other: Coupon): number => {
    const off = ({ minPrice, money, gone }: Coupon): number => (gone || minPrice > number(price) ? 0 : money)
    return off(other) - off(one)
  }

const hasBegun = ({ from = 0 }: Coupon): boolean => from <= 0
const isOver = ({ until = 0 }: Coupon): boolean => until < 0

/** Takes something off an order today. */
export const isCurrent = (coupon: Coupon): boolean => hasBegun(coupon) && !isOver(coupon)

/** What has become of a received one. */
export const couponState = (coupon: Coupon, isTaken: boolean) => (isTaken ? 'unusable' : isOver(coupon) ? 'overdue' : hasBegun(coupon) ? 'usable' : 'notStart')

export const couponRecord = ({ id, name, money, minPrice, useType, day = 0, from = 0, until }: Coupon, isUse: boolean) => ({
  id,
  name,
  useType,
  day,
  isUse,
  money: money.toFixed(2),
  minPrice: minPrice.toFixed(2),
  ...(until && { useStartTimeStr: dayText(daysFromNow(from)), useEndTimeStr: dayText(daysFromNow(until)) }),
})
