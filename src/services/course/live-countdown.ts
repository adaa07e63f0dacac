import { shallowRef, watch, type ShallowRef } from 'vue'
import { schoolNow, usePage } from '@/runtime'
import type { Chapter } from '@/store/records'
import { schoolTime } from '@/utils/dates'
import { timeLeft, type TimeLeft } from '@/utils/duration'
import { LIVE_NOW } from './chapters'

/** Seconds between two questions whether the lesson has begun: at first, and at most. */
const SOON = 1
const LATEST = 30

/**
 * The time until a live lesson begins, or ends once it is on the air. Phones' clocks differ, and so do teachers: when the
 * time is over, `loadChapters` runs again and again until the service says that it is so.
 */
export function useLiveCountdown(live: () => Chapter | undefined, loadChapters: () => unknown): ShallowRef<TimeLeft> {
  const page = usePage()
  const countDown = shallowRef(timeLeft(0))
  let pause = SOON
  let next = 0

  function step(): void {
    const lesson = live()
    if (!lesson) return
    const left = schoolTime(lesson.liveStatus === LIVE_NOW ? lesson.liveEndTime : lesson.liveStartTime).getTime() - schoolNow()
    countDown.value = timeLeft(left)
    if (!(left <= 0) || Date.now() < next || !page.isShown()) return
    next = Date.now() + pause * 1000
    pause = Math.min(pause * 2, LATEST)
    void loadChapters()
  }

  watch(
    () => live() && `${live()!.chapterId} ${live()!.liveStatus}`,
    () => {
      pause = SOON
      next = 0
      step()
    },
    { immediate: true },
  )
  page.every(1000, step)
  return countDown
}
