/*
 * Follows one lesson on a fake clock, from ten seconds before its beginning until after its page
 * has closed. The stubbed `loadChapters` replaces the lesson, which the countdown watches, so each
 * answer feeds back into what is counted next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import type { Chapter } from '@/store/records'
import { openPage } from '@/testing'
import { schoolTime } from '@/utils/dates'
import { useLiveCountdown } from './live-countdown'

const live = (liveStatus: number): Chapter =>
  ({ chapterId: 1, liveStatus, liveStartTime: '2027-03-01 19:30:00', liveEndTime: '2027-03-01 20:30:00' }) as Chapter

beforeEach(() => {
  vi.useFakeTimers({ now: schoolTime('2027-03-01 19:29:50') })
})

test('counts to the beginning, asks until the lesson is live, and then counts to its end', async () => {
  const lesson = shallowRef<Chapter | undefined>(live(2))
  // A new object with the same id and status: the watched key stays equal, so the growing pauses
  // aren't reset.
  const loadChapters = vi.fn(() => void (lesson.value = live(2)))
  const { page, result: countDown } = openPage(() => useLiveCountdown(() => lesson.value, loadChapters))
  expect(countDown.value).toEqual({ days: '00', hours: '00', minutes: '00', seconds: '10' })
  await vi.advanceTimersByTimeAsync(9_000)
  expect(loadChapters).not.toHaveBeenCalled()
  // The teacher is late. The questions come ever more rarely.
  await vi.advanceTimersByTimeAsync(61_000)
  // With pauses of 1, 2, 4, 8, 16 and then 30 seconds, questions fall about 10, 11, 13, 17, 25 and
  // 41 seconds after the start: six by now, the next at 71.
  const asked = loadChapters.mock.calls.length
  expect(asked).toBeGreaterThan(4)
  expect(asked).toBeLessThan(9)
  loadChapters.mockImplementation(() => void (lesson.value = live(1)))
  await vi.advanceTimersByTimeAsync(30_000)
  // At 19:31:30 there are 58 and a half minutes left until 20:30.
  expect(countDown.value).toMatchObject({ hours: '00', minutes: '58' })
  expect(loadChapters).toHaveBeenCalledTimes(asked + 1)
  page.close()
  // This hour runs past the lesson's end, when an open page would ask again.
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(loadChapters).toHaveBeenCalledTimes(asked + 1)
})
