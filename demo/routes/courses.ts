/*
 * Builds the course lists, both what the school offers and what a member owns. Rows are made by
 * `courseRow`, which is given the learner, so handlers settle who is asking before they map. The
 * offered lists start from `findCourses` for the caller's school, the owned ones from the member's
 * own `courses`, and sorting comes before cutting.
 */
import { findMember, needMember } from '../access'
import { findMajor, schoolOf } from '../catalogue'
import { courseRow, findCourse, findCourses, type Learner } from '../courses'
import { list, number, same, text } from '../fields'
import { members, type Member } from '../members'
import { ok, page, type Call, type Routes } from '../topic'
import type { CourseType } from '../data/courses'
import type { Major } from '../data/majors'

/** How many rows a top list has: fewer on the home page. */
const TOP = { home: 6, elsewhere: 8 }

/** The courses most in demand, of one major or of the whole school; packages come before single classes. */
function topCourses(call: Call, major: Major | undefined) {
  const type = number(call.data.courseType)
  const types: CourseType[] = type ? [type as CourseType] : [5, 1]
  const learner = learnerOf(call)
  const rows = findCourses(schoolOf(call), major, types).map((course) => courseRow(course, learner))
  // The place in `types` decides first and `useNum` only within a type: a package (5) used 10
  // times still precedes a single class (1) used 900 times.
  rows.sort((a, b) => types.indexOf(a.courseType) - types.indexOf(b.courseType) || b.useNum - a.useNum)
  return ok(rows.slice(0, same(call.data.homePage, 1) ? TOP.home : TOP.elsewhere))
}

/** Without a token `userId` tells nothing but which lessons to mark as booked. */
function learnerOf(call: Call): Learner | undefined {
  const named = members(call).get(number(call.data.userId))
  // A logged-in member wins over `userId`. Someone merely named lends their bookings, while the
  // empty `courses` keeps their purchases out of the rows.
  return findMember(call) ?? (named && { bookings: named.bookings, courses: [] })
}

function ownCourses(member: Member, { data }: Call) {
  const { majorId, courseType, courseIds } = data
  // `learnProcess` is set after the spread, so the member's own progress replaces one from the
  // row. Blank filters let each row through, but a `majorId` that finds no major leaves no rows
  // instead of lifting the filter.
  return member.courses
    .map(({ courseId, learnProcess }) => ({ ...courseRow(findCourse(courseId)!, member), learnProcess }))
    .filter((row) => !text(majorId) || findMajor(majorId)?.majorId === row.majorId)
    .filter((row) => !text(courseType) || same(row.courseType, courseType))
    .filter((row) => !text(courseIds) || list(courseIds).includes(String(row.courseId)))
}

/** Courses that the school offers, and those that a member has. */
export const routes: Routes = {
  'GET /api-pro/school/course/tops': (call) => topCourses(call, findMajor(call.data.majorId)),

  'GET /api-pro/school/course/zk/tops': (call) => {
    const specialty = findMajor(call.data.regionCategoryId)
    // An unknown specialty gives an empty list; passing undefined on would list the whole school's
    // courses.
    return specialty ? topCourses(call, specialty) : ok([])
  },

  'GET /api-pro/school/course/selectLatelyLiveList': (call) => {
    const learner = learnerOf(call)
    const rows = findCourses(schoolOf(call), findMajor(call.data.majorId), [2])
      .map((course) => courseRow(course, learner))
      .sort((a, b) => a.liveStartTime!.localeCompare(b.liveStartTime!))
    // `total` counts the rows before the cut, so it can exceed the number sent. A missing or zero
    // `topSize` means 20.
    return { ...ok(), total: rows.length, rows: rows.slice(0, number(call.data.topSize) || 20) }
  },

  'GET /api-pro/school/member/getMyCourse': (call) => page(call, ownCourses(needMember(call), call)),

  'GET /api-pro/school/member/getLastVideoLog': (call) => {
    const member = needMember(call)
    // Takes the first begun course in the order of the member's list, and answers null when none
    // has progress above zero.
    const begun = member.courses.find(({ learnProcess }) => learnProcess > 0)
    if (!begun) return ok(null)
    const { courseId, courseName, goodsId, icon } = courseRow(findCourse(begun.courseId)!, member)
    return ok({ courseId, courseName, goodsId, icon, mealId: '', isAudition: 0, playTime: 754, learnProcess: begun.learnProcess })
  },
}
