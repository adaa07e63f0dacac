/*
 * Lists the member's courses or lives, narrowed by a chosen major or subject. The tab and the
 * filter are kept choices, and both go into the pager's parameters. The list is renewed when
 * something has been learned or an agreement changes.
 */
import { watch } from 'vue'
import type { Params } from '@/calls'
import { keptChoice, usePager } from '@/page'
import { registerModuleCustom, usePage } from '@/runtime'
import { AGREEMENTS_CHANGED } from '@/services/account/agreements'
import { COURSE_TYPE } from '@/services/course/courses'
import { useLearningInfo } from '@/services/learning/learning-info'
import { LEARNED } from '@/services/learning/learning-records'
import { getMyCourseList } from '@/services/learning/my-courses'
import { useSession } from '@/store/session'

export const COURSES = -1
export const LIVES = 0

/** What the list is narrowed to; all that the member has while it names nothing but its label. */
export interface MajorChoice {
  label: string
  majorId?: Params['majorId']
  subjectId?: Params['subjectId']
}

/**
 * Watchers and the first visit both fall back to this one object; with no ids in it, nothing is
 * narrowed.
 */
export const ALL: MajorChoice = { label: '全部' }

export const useMyCoursePageModule = registerModuleCustom(() => {
  const page = usePage<{ active: string }>()
  const session = useSession()
  const active = keptChoice('active', page.query.active === String(LIVES) ? LIVES : COURSES)
  const filter = keptChoice('filter', ALL)
  // The label is only for display. Setting it to undefined after the spread keeps its text out of
  // the request.
  const narrowed = (): Params => ({ ...filter.value, label: undefined })

  // Only the lives tab names a course type; for the courses tab it stays undefined.
  const courses = usePager(getMyCourseList, () => ({ userId: session.uid, ...narrowed(), courseType: active.value === LIVES ? COURSE_TYPE.live : undefined }), {
    covers: true,
    renewedBy: [LEARNED, AGREEMENTS_CHANGED],
  })
  const info = useLearningInfo(() => courses)
  // A major chosen by one member may mean nothing to the next, so a change of account clears the
  // filter.
  watch(
    () => session.uid,
    () => (filter.value = ALL),
  )

  return { active, filter, courses, info }
})
