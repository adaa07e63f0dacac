/*
 * Gives one member two coupons, then moves the system time ahead and reads how their states change
 * from usable to overdue.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { addMember } from '../account/members'
import { daysFromNow } from '../dates'
import { couponsOf, couponState, giveCoupon } from './coupons'

afterEach(() => void vi.useRealTimers())

it('a received coupon ends on the day that it named', () => {
  const member = addMember(new Map(), { orgDeptId: 1184 })
  // For some days from its receipt, and up to a day.
  for (const id of [64, 65]) giveCoupon(member, id)
  // All five times are computed before the second map moves the clock; otherwise each would count
  // from an already moved today.
  const states = [0, 15, 16, 20, 21]
    .map((day) => daysFromNow(day, '23:50'))
    .map((time) => {
      vi.setSystemTime(time)
      return couponsOf(member).map((coupon) => couponState(coupon, false))
    })
  const [usable, overdue] = ['usable', 'overdue']
  expect(states).toEqual([[usable, usable], [usable, usable], [overdue, usable], [overdue, usable], [overdue, overdue]])
})
