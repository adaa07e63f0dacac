import { watch } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'

export const ONE_MINUTE = 60

/**
 * Counts the seconds that somebody studies a lesson, playing or paused, while its page is in front and the app in the
 * foreground, and has them kept each minute and when the page is left. What `keep` returns false for counts on. `hand()` has
 * them kept at once; with `always` also when all have been counted before. `begin()` goes before another lesson.
 */
export function useStudyTime(keep: (seconds: number, isLeaving: boolean) => boolean) {
  const page = usePage()
  const session = useSession()
  let seconds = 0

  function hand(always = false, isLeaving = false): void {
    if ((seconds || always) && keep(seconds, isLeaving)) seconds = 0
  }

  function begin(): void {
    hand()
    seconds = 0
  }

  page.onHide(() => hand(false, true))
  page.onUnload(() => hand(false, true))
  page.every(1000, () => {
    if (page.isShown() && ++seconds >= ONE_MINUTE) hand()
  })
  watch(
    () => session.studentId,
    () => (seconds = 0),
  )

  return { hand, begin }
}
