/*
 * Holds the clock at 22:30, where hours and calendar days disagree: 00:10 is only 100 minutes
 * away, yet counts as 1 day, while 23:00 counts as 0.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { schoolTime } from '@/utils/dates'
import { dayCount } from './exam-timetable'

beforeEach(() => void vi.useFakeTimers({ now: schoolTime('2027-01-05 22:30') }))
afterEach(() => void vi.useRealTimers())

test.each([
  ['2027-01-05 23:00:00', 0],
  ['2027-01-06 00:10:00', 1],
  ['2027-01-06 23:50:00', 1],
  ['2028-01-05', 365],
  ['2027-01-04 23:50:00', 0],
  ['待定', 0],
  [undefined, 0],
])('late in the evening of 5 January 2027 it is to %s %i days', (text, days) => {
  expect(dayCount(text)).toBe(days)
})
