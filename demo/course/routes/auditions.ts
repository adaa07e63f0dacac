/*
 * Keeps count of who tries a school's courses, and decides which courses can be tried. Listing and
 * adding go through the same filter, so a try is recorded only for a course that the list could
 * show. New tries go into a map by school id, and both the total and the numbers in the list read
 * them from there.
 */
import { needMember } from '../../account/access'
import type { Course } from '../../data/courses'
import { endedTrials } from '../../data/lessons'
import { number, same, text } from '../../fields'
import { findMajor, schoolOf, taughtAt } from '../../school/catalogue'
import { ok, page, Refusal, remember, type Call, type Routes } from '../../topic'
import { courseRow, coursesOf, findCourse } from '../courses'
import { lessonsOf } from '../lessons'

interface Audition {
  userId: number
  courseId: number
}

/** Since the school was started, by school. */
const auditions = remember('auditions', () => new Map<number, Audition[]>())

const auditionsAt = (call: Call): Audition[] => auditions(call).get(schoolOf(call).id) ?? []

/** Who had tried a course before. */
const EARLIER_LEARNERS = 3268

/** A school that has no trials has no auditions. */
const NO_TRIALS = 2

/** Recorded courses that are sold, with lessons to try. */
function triedAt(call: Call): Course[] {
  const school = schoolOf(call)
  if (school.auditionType === NO_TRIALS) return []
  return coursesOf(taughtAt(school)).filter(
    (course) => course.courseType === 1 && course.salePrice && lessonsOf(course).some(({ trial, film }) => trial && film),
  )
}

/**
 * Repeated tries by one person all raise useNum, while the count route puts the user ids into a
 * set and so counts that person once.
 */
function auditionRow(call: Call, course: Course) {
  const { courseId, courseName, icon, iconZfx, useNum } = courseRow(course)
  return {
    courseId,
    courseName,
    icon,
    iconZfx,
    useNum: useNum + auditionsAt(call).filter((audition) => audition.courseId === courseId).length,
    totalNum: lessonsOf(course).length,
    isValid: endedTrials.includes(courseId) ? 0 : 1,
  }
}

/** Courses that can be tried before they are bought. */
export const routes: Routes = {
  'GET /api-pro/school/course/audition/count': (call) => ok(EARLIER_LEARNERS + new Set(auditionsAt(call).map(({ userId }) => userId)).size),

  'GET /api-pro/school/course/audition/list': (call) => {
    const { majorId, subjectId } = call.data
    const courses = triedAt(call)
      .filter(({ major }) => !text(majorId) || major === findMajor(majorId))
      .filter(({ subject }) => !text(subjectId) || same(subject?.subjectId, subjectId))
    return page(
      call,
      courses.map((course) => auditionRow(call, course)),
    )
  },

  'POST /api-pro/school/course/audition/add': (call) => {
    const { userId } = needMember(call)
    const courseId = number(call.data.courseId)
    // An unknown id gives no course, which isn't in the list either, so it ends in the same
    // refusal as a course without trials.
    if (!triedAt(call).includes(findCourse(courseId)!)) throw new Refusal(500, '课程不存在或已下架')
    // The list has to be set anew: before a school's first try, auditionsAt returns an array that
    // isn't in the map, and a push to it would be lost.
    auditions(call).set(schoolOf(call).id, [...auditionsAt(call), { userId, courseId }])
    return ok()
  },
}
