/*
 * Checks which stopping places stay on the phone: one per member and course, the newest first,
 * with a limit that all members share. Storage is emptied before each test, so the counts start
 * from nothing.
 */
import { beforeEach, expect, test } from 'vitest'
import { keepLastPlace, lastPlaces } from './last-places'

const keep = (courseId: number, moduleId: number, playTime: number, own: { memberId?: number; onlyForward?: boolean } = {}): void =>
  keepLastPlace({ memberId: 7, courseId, moduleId, playTime, totalTime: 600, ...own })

const placesOf = (memberId: number) => lastPlaces(memberId).map(({ moduleId, playTime }) => [moduleId, playTime])

beforeEach(() => localStorage.clear())

test('the phone knows where each member stopped last in a course, in the courses watched last', () => {
  keep(1, 11, 50, { memberId: 8 })
  for (let course = 1; course <= 19; course++) keep(course, course * 10 + 1, 50)
  keep(1, 12, 30)
  expect(placesOf(7).slice(0, 2)).toEqual([[12, 30], [191, 50]])
  expect(placesOf(8)).toEqual([[11, 50]])
  // Twenty places are stored by now, as course 1 was replaced and not added. This one drops the
  // oldest, which is member 8's.
  keep(20, 201, 5)
  expect([placesOf(7).length, placesOf(8)]).toEqual([20, []])
})

test.each([
  ['another lesson', 12, 30, [11, 50]],
  ['an earlier second', 11, 30, [11, 50]],
  ['a later second', 11, 70, [11, 70]],
])('a lesson begun without knowing the place: %s', (_, moduleId, playTime, kept) => {
  keep(1, 11, 50)
  keep(1, moduleId, playTime, { onlyForward: true })
  expect(placesOf(7)).toEqual([kept])
})
