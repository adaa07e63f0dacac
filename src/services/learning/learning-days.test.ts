/*
 * Checks which seven days show, and for which dates the services are asked, as the learner moves
 * between weeks and months. The clock is faked at the evening of 8 May 2024, from which the
 * expected ranges follow. `open` hands out the page, the days and a list of the dates asked for.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Params } from '@/calls'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { formatPhoneDate } from '@/utils/format-date'
import { useLearningDays, type LearningDays } from './learning-days'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 8, 22, 30) }))
afterEach(() => void vi.useRealTimers())

function open() {
  const asked: unknown[] = []
  const call = (params: Params) => {
    asked.push(params.date)
    return Promise.resolve([])
  }
  const { page, result } = openPage(() => {
    useSession().setUserInfo({ userId: 7 })
    return useLearningDays(call, call, () => ({}))
  })
  void result.answer.load()
  return { page, learning: result, asked }
}

const shown = ({ days }: LearningDays): string => [days[0]!, days[6]!].map((day) => formatPhoneDate(day, 'MM.DD')).join('-')

test('a week back, then a month, a day of another one, and the weeks before that', async () => {
  const { learning, asked } = open()
  expect(shown(learning)).toBe('05.02-05.08')
  learning.weeksBack++
  expect(shown(learning)).toBe('04.25-05.01')
  // No time passes between the step back and this, so the week ending on 1 May is never asked for.
  learning.showMonth(new Date(2024, 2, 1))
  await vi.advanceTimersByTimeAsync(0)
  learning.showWeek()
  expect(shown(learning)).toBe('02.24-03.01')
  learning.showWeek(new Date(2024, 2, 15))
  learning.weeksBack++
  await vi.advanceTimersByTimeAsync(0)
  expect(shown(learning)).toBe('03.02-03.08')
  expect(asked).toEqual(['20240508', '202403', '20240308'])
})

test('from a day of another month forward to today, and from there back by whole weeks', () => {
  const { learning } = open()
  learning.showWeek(new Date(2024, 3, 28))
  const seen = [shown(learning)]
  // From 28 April one step of seven days reaches 5 May. The next would reach 12 May, past today,
  // so it lands on 8 May and the choice is dropped; the step back then counts from today.
  while (!learning.isLatest) {
    learning.forward()
    seen.push(shown(learning))
  }
  learning.weeksBack++
  expect([...seen, shown(learning)]).toEqual(['04.22-04.28', '04.29-05.05', '05.02-05.08', '04.25-05.01'])
})

test.each<[string, Date | undefined, string]>([
  ['the days end on the new one', undefined, '05.03-05.09'],
  ['also when the learner had chosen the day that it was', new Date(2024, 4, 8), '05.03-05.09'],
  ['but not when they had chosen another one', new Date(2024, 4, 7), '05.01-05.07'],
])('the next morning %s', (_, chosen, expected) => {
  const { page, learning } = open()
  learning.showWeek(chosen)
  vi.setSystemTime(new Date(2024, 4, 9, 7))
  // Coming back to the page renews today. A chosen 8 May was stored as no choice and moves along,
  // while 7 May stays.
  page.hide()
  page.show()
  expect(shown(learning)).toBe(expected)
})
