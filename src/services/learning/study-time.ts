import { watch } from 'vue'
import { schoolNow, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { addReport, type LearningReport } from './learning-reports'

/** What a report says of the lesson that is being studied. */
export type Studied = Omit<LearningReport, 'reportId' | 'studiedAt' | 'memberId' | 'countTimePlay'> & { playTime: number }

const REPORT_AFTER = 60

/**
 * Counts the seconds that a member studies a lesson, playing or paused, while its page is in front and the app in the
 * foreground, and reports them each minute and when the page is left. `studied`: undefined while there is no lesson.
 * Returns what to call before another lesson takes its place; nothing has to wait for it.
 */
export function useStudyTime(studied: () => Studied | undefined): () => void {
  const page = usePage()
  const session = useSession()
  let seconds = 0
  /** Where the film stood then; undefined until the lesson has been reported. */
  let reportedTime: number | undefined

  function report(isLeaving = false): void {
    const lesson = studied()
    // The length of a film that hasn't begun yet isn't known.
    if (!session.studentId || !seconds || !lesson?.totalTime) return
    const studiedAt = schoolNow()
    const reportId = `${studiedAt}-${Math.random().toString(36).slice(2)}`
    const { id, playTime, initialTime } = lesson
    const hasMoved = !id || playTime !== (reportedTime ?? initialTime)
    const place = { playTime: hasMoved ? playTime : undefined }
    addReport({ ...lesson, ...place, reportId, studiedAt, memberId: session.studentId, countTimePlay: seconds }, isLeaving)
    reportedTime = playTime
    seconds = 0
  }

  page.onHide(() => report(true))
  page.onUnload(() => report(true))
  page.every(1000, () => {
    if (page.isShown() && session.studentId && studied() && ++seconds >= REPORT_AFTER) report()
  })
  watch(() => session.studentId, () => (seconds = 0))

  return () => {
    report()
    seconds = 0
    reportedTime = undefined
  }
}
