import { needMember } from '../access'
import { courseRow, findCourse } from '../courses'
import { flag, number, same, text } from '../fields'
import { findLesson, membersOf, refusalOf } from '../lessons'
import { rememberOfMember } from '../members'
import { ok, Refusal, type Routes } from '../topic'
import { FILM_LENGTH } from '../data/lessons'

/** How far a member has come in one lesson. */
interface VideoLog {
  /** The lesson's own id: each has one record. */
  id: number
  moduleId: number
  courseId: number
  mealId: string
  isAudition: number
  /** Where they are, and the length of it all, in seconds. */
  playTime: number
  totalTime: number
  /** When they were there, in ms. */
  studiedAt: number
  /** Percentages: where they are, and the furthest place. */
  playProcess: number
  maxPlayProcess: number
  /** 1 once they have watched it to its end. */
  playEnd: number
  /** The seconds that they have studied it in all. */
  countTimePlay: number
}

/** What a report says of where its member is. */
type Place = Pick<VideoLog, 'playTime' | 'studiedAt'> & { onlyForward?: boolean }

const processOf = (playTime: number): number => Math.floor((playTime / FILM_LENGTH) * 100)

/** The newest place holds, whatever arrives last. */
function recordOf(lesson: Pick<VideoLog, 'moduleId' | 'courseId'>, { onlyForward, ...place }: Place, known?: VideoLog): VideoLog {
  const reached = processOf(place.playTime)
  const isNewest = !known || (place.studiedAt >= known.studiedAt && !(onlyForward && place.playTime <= known.playTime))
  const { playTime, studiedAt } = isNewest ? place : known
  return {
    mealId: '',
    isAudition: 0,
    countTimePlay: 0,
    ...known,
    ...lesson,
    id: lesson.moduleId,
    playTime,
    studiedAt,
    totalTime: FILM_LENGTH,
    playProcess: processOf(playTime),
    maxPlayProcess: Math.max(reached, known?.maxPlayProcess ?? 0),
    playEnd: reached === 100 ? 1 : (known?.playEnd ?? 0),
  }
}

/** The last watched first. Who has begun a course has begun its first lesson. */
const videoLogs = rememberOfMember('video logs', ({ courses = [] }) => {
  const begun = courses.filter(({ learnProcess }) => learnProcess).map(({ courseId, learnProcess }): VideoLog => {
    const course = findCourse(courseId)!
    const first = membersOf(course).courses[0] ?? course
    const playTime = Math.floor((FILM_LENGTH * learnProcess) / 100)
    const lesson = { moduleId: first.courseId * 100 + 1, courseId: first.courseId }
    return { ...recordOf(lesson, { playTime, studiedAt: 0 }), countTimePlay: playTime }
  })
  return begun.filter(({ id }, index) => begun.findIndex((log) => log.id === id) === index)
})

/** By its id, when each was made. */
const countedReports = rememberOfMember('counted reports', () => new Map<string, number>())

/** At most the time that has passed since the report before it, and no more than a lesson lasts. */
function secondsOf(claimed: number, madeAt: number, reports: Map<string, number>): number {
  const before = Math.max(...Array.from(reports.values()).filter((time) => time <= madeAt))
  return Math.min(Math.max(0, Math.floor(claimed)), FILM_LENGTH, Math.ceil((madeAt - before) / 1000))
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

    const logs = videoLogs(member)
    const reports = countedReports(member)
    const known = logs.find(({ id }) => id === lesson.chapterId)
    // Its answer may have got lost, so that it comes again.
    if (known && reports.has(text(reportId))) return ok(known)
    const now = Date.now()
    const madeAt = number(studiedAt) || now
    const seconds = secondsOf(number(countTimePlay), madeAt, reports)
    reports.set(text(reportId) || String(madeAt), madeAt)
    const place = {
      playTime: Math.min(Math.max(0, Math.floor(number(playTime))), FILM_LENGTH),
      // A fast clock must not hold the place for long. Nor does a lesson that has just begun in place of an unknown one.
      studiedAt: flag(onlyForward) && !known ? 0 : Math.min(madeAt, now),
      onlyForward: flag(onlyForward),
    }
    const record = {
      ...recordOf({ moduleId: lesson.chapterId, courseId: lesson.course.courseId }, place, known),
      mealId: text(mealId),
      isAudition: number(isAudition),
      countTimePlay: (known?.countTimePlay ?? 0) + seconds,
    }
    const others = logs.filter((log) => log !== known)
    logs.splice(0, logs.length, ...[record, ...others].sort((one, other) => other.studiedAt - one.studiedAt))
    return ok(record)
  },

  'GET /api-pro/school/member/getLastVideoLog': (call) => {
    const [last] = videoLogs(needMember(call))
    if (!last) return ok(null)
    const { courseId, courseName, goodsId, icon } = courseRow(findCourse(last.courseId)!)
    const { mealId, isAudition, playTime, playProcess } = last
    return ok({ courseId, courseName, goodsId, icon, mealId, isAudition, playTime, learnProcess: playProcess })
  },
}
