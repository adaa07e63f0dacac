import { watch } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'

export const ONE_MINUTE = 60

/**
 * Counts the seconds that somebody studies a lesson, playing or paused, while its page is in front and the app in the
 * foreground, and has them kept each minute and when the page is left. What `keep` returns false for counts on. Returns what to
 * call before another lesson takes its place; one that `isOver` is kept also when all its seconds have been counted before.
 */
export function useStudyTime(keep: (seconds: number) => boolean): (isOver?: boolean) => void {
  const page = usePage()
  const session = useSession()
  let seconds = 0

  function hand(isOver = false): void {
    if ((seconds || isOver) && keep(seconds)) seconds = 0
  }

  page.onHide(() => hand())
  page.onUnload(() => hand())
  page.every(1000, () => {
    if (page.isShown() && ++seconds >= ONE_MINUTE) hand()
  })
  watch(
    () => session.studentId,
    () => (seconds = 0),
  )

  return (isOver) => {
    hand(isOver)
    seconds = 0
  }
}
