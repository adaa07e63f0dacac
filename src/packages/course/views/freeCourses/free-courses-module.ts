/*
 * Lists the basic courses that can be had for free, asks for them each time the page shows, and
 * marks those already claimed. A claim counts at once through a local set, without waiting for the
 * list to be loaded again.
 */
import { reactive, watch } from 'vue'
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { catalogueQuery, getCatalogue } from '@/services/course/catalogue'
import { COURSE_TYPE, type Course } from '@/services/course/courses'
import { useFreeClaim } from '@/services/course/free-claim'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

export const useFreeCoursesModule = registerModuleCustom('freeCoursesModule', () => {
  const page = usePage()
  const session = useSession()
  const freeCourses = useRows(getCatalogue, () => catalogueQuery({ courseType: COURSE_TYPE.basic, pageSize: 100, isFreeGet: 1 }), { covers: true })

  /** Claimed on this page: a list that was asked for before doesn't know it. */
  const claimed = reactive(new Set<string>())
  // Claims belong to one account, so another user starts with none.
  watch(() => session.uid, () => claimed.clear())
  // Ids are kept as strings, so 5 and '5' count as the same course.
  const isClaimed = ({ courseId, freeGetStatus }: Course): boolean => freeGetStatus === 1 || claimed.has(String(courseId))

  const free = useFreeClaim((courseId) => claimed.add(String(courseId)))

  page.onShow(() => void freeCourses.load())
  return { freeCourses, isClaimed, free }
})
