import { isRefusal } from '@/calls'
import type { Call } from '@/page'
import { offlinePage } from '@/services/downloads/offline-page'
import type { Id } from '@/utils/ids'
import { getCourseInfo, type CourseInfo } from './course-info'

/** Loads the course that a page is about, which closes where there is none, unless the learner has lessons of it on the phone. */
export const courseOrLeave: Call<CourseInfo> = (params, flags) =>
  getCourseInfo(params, flags).catch((reason: unknown) => {
    throw isRefusal(reason) && reason.kind === 'gone' && offlinePage(params.courseId as Id) ? { ...reason, kind: 'refused' } : reason
  })
