import { usePage } from '@/runtime'
import { usePager } from '@/services/answers'
import { LEARNING_REPORTED, type Reported } from '@/services/learning-reports'
import { queryVideoLog } from '@/services/my-courses'
import { useSubjectFilter } from '@/services/subject-filter'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

export const useLectureRecordModule = registerModuleCustom('lectureRecordModule', () => {
  const page = usePage()
  const session = useSession()
  const subject = useSubjectFilter()
  const records = usePager(queryVideoLog, () => ({ userId: session.uid, ...subject.params }), { covers: true })

  page.onShow(() => void records.refresh())
  // What has just been watched is told while the learner is on the way back.
  page.on<Reported>(LEARNING_REPORTED, ({ isLast }) => void (isLast && page.isFront() && records.refresh()))

  return { subject, records }
})
