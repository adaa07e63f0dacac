import type { Call } from '@/page/answers'
import { leaveIfGone } from '@/page/leave-if-gone'
import { offlinePage } from '@/services/downloads/offline-page'
import type { Id } from '@/utils/ids'
import { loadData, type CourseInfo } from './course-info'

/** Loads the course that a page is about, which leaves where there is none, unless the learner has lessons of it on the phone. */
export const courseOrLeave = (): Call<CourseInfo | null> => leaveIfGone(loadData, ({ courseId }) => Boolean(offlinePage(courseId as Id)))
