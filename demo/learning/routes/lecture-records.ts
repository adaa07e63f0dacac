/*
 * Answers what a member has studied: lesson records page by page, totals, the seconds of a week
 * and the days of a month. A route finds its member with needMember(), checks what was asked and
 * reads the figures from the learning functions, without changing a record. The package routes
 * share the same helpers and pass a `meal`, which narrows the sums to its courses.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { courseRow, findCourse } from '../../course/courses'
import { findLesson, hasExpired, nameOf, owns } from '../../course/lessons'
import type { Course } from '../../data/courses'
import { addDays, dateTimeText } from '../../dates'
import { number, same, text } from '../../fields'
import { ok, pageOf, Refusal, type Call, type Routes } from '../../topic'
import { daysStudied, secondsInAll, secondsOn, videoLogs, type VideoLog } from '../learning'

const OWNED = 2

/** A day such as "20240508" or a month such as "202405", as `dayText()` writes them. */
function dateAsked({ data }: Call, digits: number): string {
  const date = text(data.date)
  // Puts a hyphen after the fourth and the sixth character when more follows: '20240508' becomes
  // '2024-05-08', '202405' becomes '2024-05'. The length is checked on the text as sent, and
  // '20241399' fails as a date.
  const written = date.replace(/(?<=^....|^......)(?=.)/g, '-')
  if (date.length !== digits || Number.isNaN(Date.parse(written))) throw new Refusal(400, '参数校验失败')
  return written
}

function lectureRecord(member: Member, { moduleId, mealId, playTime, playEnd, playProcess, watchedAt }: VideoLog) {
  const lesson = findLesson(moduleId)!
  const { courseId, courseName, icon, iconZfx } = courseRow(lesson.course)
  return {
    courseId,
    courseName,
    icon,
    iconZfx,
    moduleId,
    mealId,
    playTime,
    playEnd,
    playProcess,
    moduleName: nameOf(lesson),
    isValid: hasExpired(member, lesson.course) ? 0 : 1,
    useStatus: owns(member, lesson.course) ? OWNED : 0,
    createTime: dateTimeText(new Date(watchedAt)),
  }
}

/** On each of the seven days that end on the one asked for. */
function weekOf(call: Call, meal?: Course) {
  const member = needMember(call)
  // Without a zone, the time means local midnight; a bare date would be read as UTC and could land
  // on the day before.
  const last = new Date(`${dateAsked(call, 8)}T00:00`)
  return ok([-6, -5, -4, -3, -2, -1, 0].map((days) => ({ time: secondsOn(member, addDays(last, days), meal) })))
}

/**
 * Refuses an unknown id, because an undefined `meal` further on means all courses.
 */
function mealAsked({ data }: Call): Course {
  const meal = findCourse(number(data.mealId))
  if (!meal) throw new Refusal(500, '课程不存在或已下架')
  return meal
}

/** How much, when and what a member has studied. */
export const routes: Routes = {
  'GET /api-pro/school/member/videoLog/queryVideoLog': (call) => {
    const member = needMember(call)
    const { subjectId } = call.data
    // Filtered before paging, so `total` counts the subject's records and not just those of the
    // page.
    const logs = videoLogs(member).filter(({ courseId }) => !text(subjectId) || same(findCourse(courseId)!.subject?.subjectId, subjectId))
    return { ...ok(), total: logs.length, rows: pageOf(call, logs).map((log) => lectureRecord(member, log)) }
  },

  'GET /api-pro/school/member/videoLog/statistics': (call) => {
    const member = needMember(call)
    // `endCourse` counts lessons watched to their end; `consecutiveDay` counts the days with study
    // on them, in a row or not.
    return ok({
      todayTime: secondsOn(member, new Date()),
      totalTime: secondsInAll(member),
      endCourse: videoLogs(member).filter(({ playEnd }) => playEnd).length,
      consecutiveDay: daysStudied(member).length,
    })
  },

  'POST /api-pro/school/member/learn/record': (call) => weekOf(call),
  'POST /api-pro/school/member/learn/days': (call) => ok(daysStudied(needMember(call), dateAsked(call, 6))),

  // The same of a package, however its courses were opened.
  'POST /api-pro/school/member/meal/learn/record': (call) => weekOf(call, mealAsked(call)),
  'POST /api-pro/school/member/meal/learn/days': (call) => ok(daysStudied(needMember(call), dateAsked(call, 6), mealAsked(call))),
}
