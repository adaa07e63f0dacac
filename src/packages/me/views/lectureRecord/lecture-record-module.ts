/*
 * Pages through the member's video log, narrowed by the chosen subject. The log starts afresh at
 * each show, and again when the last report of a lesson arrives while this page is in front.
 */
import { usePager } from '@/page/answers'
import { usePage } from '@/runtime'
import { LEARNING_REPORTED, type Reported } from '@/services/learning/learning-reports'
import { queryVideoLog } from '@/services/learning/my-courses'
import { useSubjectFilter } from '@/services/school/subject-filter'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

export const useLectureRecordModule = registerModuleCustom('lectureRecordModule', () => {
  const page = usePage()
  const session = useSession()
  const subject = useSubjectFilter()
  const records = usePager(queryVideoLog, () => ({ userId: session.uid, ...subject.params }), { covers: true })

  // A report can still be on its way when the page shows, so this refresh may miss it; the
  // listener below makes up for that.
  page.onShow(() => void records.refresh())
  // What has just been watched is told while the learner is on the way back.
  page.on<Reported>(LEARNING_REPORTED, ({ isLast }) => void (isLast && page.isFront() && records.refresh()))

  return { subject, records }
})
