import { rememberOfMember, type Member } from '../account/members'
import { coupons, type Coupon } from '../data/coupons'
import { dayText, daysFromNow } from '../dates'
import { number } from '../fields'
import type { Product } from './products'

export const couponById = (id: number): Coupon | undefined => coupons.find((coupon) => coupon.id === id)

/** One that a member has received, with the first and the last day on which it holds. */
interface Received {
  id: number
  start: string
  end: string
}

function receivedToday(id: number): Received {
  const { from = 0, day, until = day } = couponById(id)!
  return { id, start: dayText(daysFromNow(from)), end: dayText(daysFromNow(until!)) }
}

const received = rememberOfMember('coupons', ({ coupons = [] }) => coupons.map(receivedToday))

/** An order takes one of them for good. */
export const couponsOf = (member: Member): (Coupon & Received)[] => received(member).map((own) => ({ ...couponById(own.id)!, ...own }))

export const hasCoupon = (member: Member, couponId: number): boolean => received(member).some(({ id }) => id === couponId)

export const giveCoupon = (member: Member, id: number): unknown => received(member).push(receivedToday(id))

export const appliesTo = ({ applies }: Coupon, { id, kind }: Product): boolean => !applies || applies.includes(id) || applies.includes(kind)

/** Pages of a product name the first ones: those come first that take most off it. */
export const byWorth =
  ({ price }: Pick<Product, 'price'>) =>
  (one: Coupon, other: Coupon): number => {
    const off = ({ minPrice, money, gone }: Coupon): number => (gone || minPrice > number(price) ? 0 : money)
    return off(other) - off(one)
  }

/** Can be received today. */
export const isCurrent = ({ from = 0, until = 0 }: Coupon): boolean => from <= 0 && until >= 0

/** What has become of a received one. */
export function couponState({ start, end }: Received, isTaken: boolean) {
  const today = dayText(new Date())
  return isTaken ? 'unusable' : end < today ? 'overdue' : start <= today ? 'usable' : 'notStart'
}

export function couponRecord(coupon: Coupon & Partial<Received>, isUse: boolean) {
  const { id, name, money, minPrice, useType, day = 0, from = 0, until } = coupon
  const { start = dayText(daysFromNow(from)), end = until && dayText(daysFromNow(until)) } = coupon
  return {
    id,
    name,
    useType,
    day,
    isUse,
    money: money.toFixed(2),
    minPrice: minPrice.toFixed(2),
    ...(end && { useStartTimeStr: start, useEndTimeStr: end }),
  }
}
