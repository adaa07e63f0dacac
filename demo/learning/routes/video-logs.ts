import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { courseRow, findCourse } from '../../course/courses'
import { findLesson, refusalOf, withMembers } from '../../course/lessons'
import { lengthOf } from '../../data/films'
import { flag, number, same, text } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { countStudied, keepLog, lastWatched, progressOf, recordOf, studiedCourses, timesOf, videoLogs } from '../learning'

/** By its id, when each was made. */
const countedReports = rememberOfMember('counted reports', () => new Map<string, number>())

/** At most the time that has passed since the report before it, and no more than the lesson lasts. */
function secondsOf(claimed: number, longest: number, madeAt: number, reports: Map<string, number>): number {
  const before = Math.max(...Array.from(reports.values()).filter((time) => time <= madeAt))
  return Math.min(Math.max(0, Math.floor(claimed)), longest, Math.ceil((madeAt - before) / 1000))
}

/** What members study, and where they go on. */
export const routes: Routes = {
  'GET /api-pro/school/member/videoLog/getLogByCourseId': (call) =>
    ok(videoLogs(needMember(call)).filter(({ courseId }) => same(courseId, call.data.courseId))),

  'POST /api-pro/school/member/videoLog/addVideoLog': (call) => {
    const member = needMember(call)
    const { moduleId, memberId, mealId, isAudition, playTime, countTimePlay, reportId, studiedAt, onlyForward } = call.data
    if (!same(memberId, member.userId)) throw new Refusal(403, '没有相关权限')
    const lesson = findLesson(number(moduleId))
    const refusal = lesson ? refusalOf(call, lesson) : '课程不存在或已下架'
    if (!lesson || refusal) throw new Refusal(500, refusal)

    const reports = countedReports(member)
    const known = videoLogs(member).find(({ id }) => id === lesson.chapterId)
    // Its answer may have got lost, so that it comes again.
    if (known && reports.has(text(reportId))) return ok(known)
    const now = Date.now()
    const madeAt = number(studiedAt) || now
    const length = lengthOf(lesson.film)
    const seconds = secondsOf(number(countTimePlay), length, madeAt, reports)
    reports.set(text(reportId) || String(madeAt), madeAt)
    // A fast clock must not hold the place for long.
    const watchedAt = Math.min(madeAt, now)
    const isStill = known && !text(playTime)
    const place = {
      playTime: Math.min(Math.max(0, Math.floor(number(playTime))), length),
      // Nor does a lesson that has just begun in place of an unknown one.
      studiedAt: flag(onlyForward) && !known ? 0 : watchedAt,
      onlyForward: flag(onlyForward),
    }
    const record = {
      // Who hasn't moved tells no place.
      ...recordOf(lesson, isStill ? known : place, known),
      mealId: text(mealId),
      isAudition: number(isAudition),
      countTimePlay: (known?.countTimePlay ?? 0) + seconds,
      watchedAt: Math.max(watchedAt, known?.watchedAt ?? 0),
    }
    keepLog(member, record)
    countStudied(member, lesson.course.courseId, watchedAt, seconds)
    return ok(record)
  },

  'GET /api-pro/school/member/getLastVideoLog': (call) => {
    const member = needMember(call)
    const [last] = lastWatched(member)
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
    const begun = studiedCourses(member).filter((course) => parts.includes(course))
    return ok(begun.map((course) => ({ courseId: course.courseId, learnProcess: progressOf(member, course), ...timesOf(member, course) })))
  },
}
