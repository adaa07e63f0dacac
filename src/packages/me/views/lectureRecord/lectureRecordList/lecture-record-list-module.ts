/*
 * Shows the member's learning records of one course, from two answers that load side by side: the
 * course itself and the records. Who is looking, and with what rights, is put together from the
 * session, the school and the course.
 */
import { computed, ref } from 'vue'
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import type { Viewer } from '@/services/course/chapters'
import { isOwned, loadData } from '@/services/course/course-info'
import { useLearningRecords } from '@/services/learning/learning-records'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

export const useLectureRecordListModule = registerModuleCustom('lectureRecordListModule', () => {
  const page = usePage<{ courseId: Id; mealId: Id }>()
  const { courseId = '', mealId } = page.query
  const session = useSession()
  const school = useSchool()

  // An empty meal id is turned into undefined, so a course opened outside a package is asked for
  // without one.
  const course = useAnswer(loadData, () => ({ courseId, mealId: mealId || undefined, userId: session.uid }), { covers: true })
  const records = useLearningRecords(() => courseId)
  // Until the course has loaded, the viewer doesn't count as its owner.
  const viewer = computed<Viewer>(() => ({
    isLogin: session.isLogin,
    isOwner: course.data !== undefined && isOwned(course.data),
    auditionType: school.orgInfo.auditionType,
  }))

  /** Ids of the sections that the learner has folded, until they come back from somewhere else. */
  const folded = ref(new Set<Id>())
  // Also runs at the first show, and is the only place here that loads the course and the records.
  page.onShow(() => {
    folded.value = new Set()
    void course.load()
    void records.load()
  })

  return { courseId, mealId, course, records, viewer, folded }
})
