/*
 * Checks what members gain by signing in and by tasks, and how far points lower a price. Members
 * are made straight in a fresh memory, without any call, and the clock is moved to reach later
 * days.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { addMember } from '../account/members'
import { daysFromNow } from '../dates'
import { toYuan } from '../money'
import { pointsLeft } from './orders'
import { finishTask } from './points-tasks'
import { priceOf } from './pricing'
import { experience, hasSigned, reward, signPlace, signsOf, signToday } from './rewards'
import { sumOf } from './wallet'

afterEach(() => void vi.useRealTimers())

const newMember = () => addMember(new Map(), { orgDeptId: 1184 })

it('signs in once a day, seven days in a row, and anew after a missed one', () => {
  const member = newMember()
  // Worked out before the clock is moved, as the offsets count from now and would otherwise add
  // up. Day 8 is missing, which breaks the run.
  const days = [0, 1, 2, 3, 4, 5, 6, 7, 9].map((day) => daysFromNow(day, '23:50'))
  const seen = days.map((day) => {
    vi.setSystemTime(day)
    expect(hasSigned(member)).toBe(false)
    const before = signPlace(member)
    const gained = signToday(member)
    expect(signToday(member)).toBe(gained)
    return [before, signPlace(member), gained]
  })
  // Place before, place after, points gained. The eighth day in a row goes from 7 back to 1.
  expect(seen).toEqual([[0, 1, 5], [1, 2, 5], [2, 3, 10], [3, 4, 10], [4, 5, 15], [5, 6, 15], [6, 7, 50], [7, 1, 5], [0, 1, 5]])
  expect([signsOf(member).length, pointsLeft(member), sumOf(experience(member))]).toEqual([9, 120, 45])
})

it('counts a task once, a daily one once a day, and nothing that isn’t one', () => {
  const member = newMember()
  const after = (...ids: unknown[]): number[] => ids.map((id) => (finishTask(member, id), pointsLeft(member)))
  // A number and its text are the same task, so '4' adds nothing to the 15. 'constructor' is a
  // name that plain objects inherit.
  expect(after(4, '4', 14, '14', 99, null, 'constructor')).toEqual([15, 15, 25, 25, 25, 25, 25])
  vi.setSystemTime(daysFromNow(1, '08:00'))
  expect(after(4, 14)).toEqual([25, 35])
})

it.each([
  [7_000_110_331, '299.00', '0.00'],
  [7_000_150_102, '309.00', '10.00'],
  [7_000_110_323, '599.00', '10.00'],
  [7_000_000_214, '609.00', '15.00'],
  [7_000_120_101, '1279.00', '30.00'],
  [7_000_110_102, '5519.00', '50.00'],
  [2002, '26.80', '26.80'],
])('takes off product %i, which costs %s, no more than %s by points', (productId, goods, most) => {
  const member = newMember()
  // Worth 100 yuan, more than any limit above, so the balance is never what holds the deduction
  // down.
  reward(member, '', { points: 10_000 })
  const lines = [{ productId, skuId: productId > 10_000 ? productId * 100 + 1 : productId, count: 1 }]
  const price = priceOf(member, { preOrderNo: '', userId: member.userId, lines, cartIds: [] }, { useIntegral: true })
  expect([price.goods, price.points].map(toYuan)).toEqual([goods, most])
})
