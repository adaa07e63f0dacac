/*
 * Finds coupons, tells which products they suit and shapes them for answers, while received keeps
 * each member's ids.
 */
import { dayText, daysFromNow } from './dates'
import { rememberOfMember } from './members'
import type { Product } from './products'
import { coupons, type Coupon } from './data/coupons'

/** Ids of those that a member has received; an order takes one of them for good. */
export const received = rememberOfMember('coupons', ({ coupons = [] }) => coupons)

export const couponById = (id: number): Coupon | undefined => coupons.find((coupon) => coupon.id === id)

/**
 * Without a list it suits every product; a list may mix product ids and kinds.
 */
export const appliesTo = ({ applies }: Coupon, { id, kind }: Product): boolean => !applies || applies.includes(id) || applies.includes(kind)

/**
 * Amounts become text, 5 giving "5.00"; the dates are left out unless until is set and not 0.
 */
export const couponRecord = ({ id, name, money, minPrice, useType, day = 0, until }: Coupon, isUse: boolean) => ({
  id, name, useType, day, isUse,
  money: money.toFixed(2),
  minPrice: minPrice.toFixed(2),
  ...(until && { useStartTimeStr: dayText(daysFromNow(0)), useEndTimeStr: dayText(daysFromNow(until)) }),
})
