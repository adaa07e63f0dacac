import { toast, type Page } from '@/runtime'
import type { Id } from '@/utils/ids'

interface Lesson {
  courseId: Id
  /** The lesson's `chapterId`. */
  moduleId: Id
  /** The package that the course was studied in. */
  mealId?: Id
  /** Where the learner has stopped, and whether they have seen its end; not for a lesson that they haven't begun. */
  playTime?: number
  playEnd?: number
}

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
