/*
 * Takes in reports of how far a member has watched a lesson, and tells from the kept logs where
 * they go on and how much of a course is done. A report is checked first, then limited to possible
 * values, merged with the lesson's earlier log and kept. Its seconds are also counted towards the
 * studied time of the course.
 */
import { needMember } from '../../account/access'
import { courseRow, findCourse } from '../../course/courses'
import { findLesson, refusalOf, withMembers } from '../../course/lessons'
import { lengthOf } from '../../data/films'
import { number, same, text } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { countStudied, keepLog, progressOf, recordOf, studiedCourses, timesOf, videoLogs, type VideoLog } from '../learning'

/** In seconds. */
const ONE_DAY = 86_400

/**
 * Whole numbers from 0 to the most: with 100 as the most, -5 gives 0, 12.9 gives 12 and 250 gives
 * 100.
 */
const between = (most: number, value: unknown): number => Math.min(Math.max(0, Math.floor(number(value))), most)

/**
 * The time of the report stays on the server: a field that is undefined is left out of JSON.
 */
const told = (log: VideoLog) => ({ ...log, watchedAt: undefined })

/** What members study, and where they go on. */
export const routes: Routes = {
  'GET /api-pro/school/member/videoLog/getLogByCourseId': (call) =>
    ok(
      videoLogs(needMember(call))
        .filter(({ courseId }) => same(courseId, call.data.courseId))
        .map(told),
    ),

  'POST /api-pro/school/member/videoLog/addVideoLog': (call) => {
    const member = needMember(call)
    const { moduleId, memberId, mealId, isAudition, playTime, countTimePlay } = call.data
    // Members can report for themselves only, whatever id the client sends.
    if (!same(memberId, member.userId)) throw new Refusal(403, '没有相关权限')
    const lesson = findLesson(number(moduleId))
    const refusal = lesson ? refusalOf(call, lesson) : '课程不存在或已下架'
    if (!lesson || refusal) throw new Refusal(500, refusal)

    // Logs go by lesson, so a repeated report builds on the earlier one.
    const known = videoLogs(member).find(({ id }) => id === lesson.chapterId)
    // The limit of a day holds for a single report; the sum in the log may grow beyond it.
    const seconds = between(ONE_DAY, countTimePlay)
    const record = {
      ...recordOf(lesson, { playTime: between(lengthOf(lesson.film), playTime), watchedAt: Date.now() }, known),
      mealId: text(mealId),
      isAudition: number(isAudition),
      countTimePlay: (known?.countTimePlay ?? 0) + seconds,
    }
    keepLog(member, record)
    // Only the new seconds, not the sum in the record, or earlier reports would be counted again.
    countStudied(member, lesson.course.courseId, seconds)
    return ok(told(record))
  },

  'GET /api-pro/school/member/getLastVideoLog': (call) => {
    const member = needMember(call)
    // Relies on the logs having the latest first.
    const [last] = videoLogs(member)
    if (!last) return ok(null)
    const course = findCourse(last.courseId)!
    const { courseId, courseName, goodsId, icon } = courseRow(course)
    const { mealId, isAudition, playTime } = last
    return ok({ courseId, courseName, goodsId, icon, mealId, isAudition, playTime, learnProcess: progressOf(member, course) })
  },

  // Of a package, each course that has been begun.
  'GET /api-pro/school/member/video/summary': (call) => {
    const member = needMember(call)
    const asked = findCourse(number(call.data.courseId))
    if (!asked) throw new Refusal(500, '课程不存在或已下架')
    const parts = withMembers(asked)
    // The order is that of the studied courses, not that of the package.
    const begun = studiedCourses(member).filter((course) => parts.includes(course))
    return ok(begun.map((course) => ({ courseId: course.courseId, learnProcess: progressOf(member, course), ...timesOf(member, course) })))
  },
}
