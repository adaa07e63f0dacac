/*
 * Runs `useStudyTime()` on a fake clock and checks which portions of seconds reach `keep`, and
 * which are dropped or carried on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { useStudyTime } from './study-time'

beforeEach(() => void vi.useFakeTimers())

test('each second counts once: each minute and on leaving, only while the page is seen, and for who studies then', async () => {
  const kept: number[] = []
  let isPlaying = true
  const { page, result: studyTime } = openPage(() => useStudyTime((seconds) => isPlaying && kept.push(seconds) > 0))
  await vi.advanceTimersByTimeAsync(65_000)
  page.hide()
  await vi.advanceTimersByTimeAsync(600_000)
  page.show()
  await vi.advanceTimersByTimeAsync(10_000)
  studyTime.begin()
  // 65 seconds give a full minute and 5 on hiding; the 600 hidden ones add nothing, and `begin()`
  // hands over the last 10.
  expect(kept.splice(0)).toEqual([60, 5, 10])
  // What belongs to no lesson yet belongs to the one that is on its way.
  isPlaying = false
  await vi.advanceTimersByTimeAsync(70_000)
  isPlaying = true
  await vi.advanceTimersByTimeAsync(1000)
  // `keep` refused from second 60 on, so the count ran on to 71.
  expect(kept.splice(0)).toEqual([71])
  await vi.advanceTimersByTimeAsync(20_000)
  useSession().setUserInfo({ userId: 8 })
  await vi.advanceTimersByTimeAsync(3000)
  page.close()
  // The 20 seconds of the former learner are dropped when the user changes.
  expect(kept).toEqual([3])
})
