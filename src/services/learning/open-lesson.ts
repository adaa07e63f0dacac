import { toast, type Page } from '@/runtime'
import type { Id } from '@/utils/ids'
import type { LectureRecord } from './my-courses'

/** Without `playTime` and `playEnd` the learner hasn't begun it. */
type Lesson = Pick<LectureRecord, 'courseId' | 'moduleId' | 'mealId'> & Partial<Pick<LectureRecord, 'playTime' | 'playEnd'>>

/** Opens a course at one of its lessons. A course that the learner doesn't own plays its trials where it is sold. */
export const openLesson = (page: Page, { courseId, moduleId, mealId, playTime, playEnd }: Lesson, isOwner: boolean): Promise<boolean> =>
  page.open(isOwner ? '/packages/course/views/coursePlay/coursePlay' : '/packages/course/views/courseInfo/courseInfo', {
    id: courseId,
    moduleId,
    playTime,
    replay: playEnd,
    mealId: mealId ?? '',
    isFromLectureRecord: 1,
  })

/** Plays a course from the second that a note or a question is about, whoever owns it. */
export const openMoment = (page: Page, { courseId, moduleId }: { courseId?: Id; moduleId: Id }, second: number): Promise<boolean> | void =>
  courseId ? page.open('/packages/course/views/coursePlay/coursePlay', { canplay: 1, id: courseId, skipTime: second, moduleId }) : void toast('没找到该课程')
