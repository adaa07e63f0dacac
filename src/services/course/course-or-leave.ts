import { GONE, type Call } from '@/page'
import { offlinePage } from '@/services/downloads/offline-page'
import type { Id } from '@/utils/ids'
import { getCourseInfo, type CourseInfo } from './course-info'

/** Loads the course that a page is about, which closes where there is none, unless the learner has lessons of it on the phone. */
export const courseOrLeave: Call<CourseInfo | null> = async (params, flags) => {
  const reply = await getCourseInfo(params, flags)
  return reply.code === GONE && offlinePage(params.courseId as Id) ? { ...reply, code: 500 } : reply
}
