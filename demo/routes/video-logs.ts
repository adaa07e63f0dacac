import { needMember } from '../access'
import { courseRow, findCourse } from '../courses'
import { number, same, text } from '../fields'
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
  /** Percentages: where they are, and the furthest place. */
  playProcess: number
  maxPlayProcess: number
  /** 1 once they have watched it to its end. */
  playEnd: number
  /** The seconds that they have studied it in all. */
  countTimePlay: number
}

type Place = Pick<VideoLog, 'moduleId' | 'courseId' | 'playTime' | 'totalTime'> & Partial<VideoLog>

function recordOf(place: Place, known?: VideoLog): VideoLog {
  const { moduleId, playTime, totalTime } = place
  const playProcess = totalTime ? Math.min(100, Math.floor((playTime / totalTime) * 100)) : 0
  return {
    id: moduleId,
    mealId: '',
    isAudition: 0,
    countTimePlay: 0,
    ...known,
    ...place,
    playProcess,
    maxPlayProcess: Math.max(playProcess, known?.maxPlayProcess ?? 0),
    playEnd: playProcess === 100 ? 1 : (known?.playEnd ?? 0),
  }
}

/** The last watched first. Who has begun a course has begun its first lesson. */
const videoLogs = rememberOfMember('video logs', ({ courses = [] }) => {
  const begun = courses.filter(({ learnProcess }) => learnProcess).map(({ courseId, learnProcess }): VideoLog => {
    const course = findCourse(courseId)!
    const first = membersOf(course).courses[0] ?? course
    const playTime = Math.floor((FILM_LENGTH * learnProcess) / 100)
    return recordOf({ moduleId: first.courseId * 100 + 1, courseId: first.courseId, playTime, totalTime: FILM_LENGTH, countTimePlay: playTime })
  })
  return begun.filter(({ id }, index) => begun.findIndex((log) => log.id === id) === index)
})

const countedReports = rememberOfMember('counted reports', () => new Set<string>())

/** What members study, and where they go on. */
export const routes: Routes = {
  'GET /api-pro/school/member/videoLog/getLogByCourseId': (call) =>
    ok(videoLogs(needMember(call)).filter(({ courseId }) => same(courseId, call.data.courseId))),

  'POST /api-pro/school/member/videoLog/addVideoLog': (call) => {
    const member = needMember(call)
    const { moduleId, memberId, mealId, isAudition, playTime, totalTime, countTimePlay, reportId } = call.data
    if (!same(memberId, member.userId)) throw new Refusal(403, '没有相关权限')
    const lesson = findLesson(number(moduleId))
    const refusal = lesson ? refusalOf(call, lesson) : '课程不存在或已下架'
    if (!lesson || refusal) throw new Refusal(500, refusal)

    const logs = videoLogs(member)
    const known = logs.find(({ id }) => id === lesson.chapterId)
    // Its answer may have got lost, so that it comes again.
    const seconds = countedReports(member).has(text(reportId)) ? 0 : Math.max(0, number(countTimePlay))
    if (text(reportId)) countedReports(member).add(text(reportId))
    const record = recordOf(
      {
        moduleId: lesson.chapterId,
        courseId: lesson.course.courseId,
        mealId: text(mealId),
        isAudition: number(isAudition),
        playTime: number(playTime),
        totalTime: number(totalTime),
        countTimePlay: (known?.countTimePlay ?? 0) + seconds,
      },
      known,
    )
    logs.splice(0, logs.length, record, ...logs.filter((log) => log !== known))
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
