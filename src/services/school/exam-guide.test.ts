/*
 * Checks the countdown, the three day boxes and the two-level guide against a clock held at 08:00
 * on 1 January 2027. The hour matters: 09:00 the next day counts as 2 days, 07:59 as 1.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { schoolTime } from '@/utils/dates'
import { dayDigits, daysUntil, guideItems } from './exam-guide'

beforeEach(() => void vi.useFakeTimers({ now: schoolTime('2027-01-01 08:00') }))
afterEach(() => void vi.useRealTimers())

it.each([
  ['2027-01-11 20:00:00', 11],
  ['2027-01-02 09:00:00', 2],
  ['2027-01-02 07:59:00', 1],
  ['2027-01-01 23:00:00', 0],
  ['2026-12-30 09:00:00', 0],
  ['待定', 0],
  [undefined, 0],
])('the countdown page shows until %s %i', (time, days) => expect(daysUntil(time)).toBe(days))

// 26 September 2029 is 999 days away and still fits three boxes; a day later makes 1000, which
// falls back to 000, as a past day does.
it.each([
  ['2027-01-08', '007'],
  ['2027-05-17', '136'],
  ['2029-09-26', '999'],
  ['2029-09-27', '000'],
  ['2026-12-01', '000'],
])('the boxes of the guide show until %s %s', (day, digits) => expect(dayDigits(day).join('')).toBe(digits))

describe('the guide', () => {
  const item = (itemId: number | string, parentId: number | string) => ({ itemId, parentId, name: `${itemId}` })

  it('has two levels, whatever kind of ids it comes with, and drops what belongs to nothing', () => {
    // Item 91 names a parent 9 that isn't in the list, so it appears on neither level.
    const items = guideItems([item(11, 1), item('1', '0'), item(2, 0), item('12', '1'), item(91, 9)])
    expect(items.map(({ name, children }) => [name, children.map((child) => child.name)])).toEqual([['1', ['11', '12']], ['2', []]])
  })

  it('may be missing, or some of it', () => {
    expect(guideItems(null)).toEqual([])
    expect(guideItems([null as never, item(1, 0)])).toHaveLength(1)
  })
})
