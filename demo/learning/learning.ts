import { rememberOfMember, type Member } from '../account/members'
import { findCourse } from '../course/courses'
import { findLesson, isFilm, lessonsOf, membersOf, withMembers, type Lesson } from '../course/lessons'
import type { Course } from '../data/courses'
import { lengthOf } from '../data/films'
import type { Person } from '../data/members'
import { dayText, daysFromNow } from '../dates'

/** What members have studied. */

/** How far a member has come in one lesson. */
export interface VideoLog {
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
  watchedAt: number
  /** A percentage: how much of it they have studied, as lists show it, and the furthest place that the player lets them skip to. */
  playProcess: number
  maxPlayProcess: number
  /** 1 once they have watched it to its end. */
  playEnd: number
  /** The seconds that they have studied it in all. */
  countTimePlay: number
}

export function recordOf(lesson: Lesson, place: Pick<VideoLog, 'playTime' | 'watchedAt'>, known?: VideoLog): VideoLog {
  const totalTime = lengthOf(lesson.film)
  const reached = Math.floor((place.playTime / totalTime) * 100)
  // Who goes back to watch it again has still learnt what they had.
  const furthest = Math.max(reached, known?.maxPlayProcess ?? 0)
  return {
    mealId: '',
    isAudition: 0,
    countTimePlay: 0,
    ...known,
    ...place,
    id: lesson.chapterId,
    moduleId: lesson.chapterId,
    courseId: lesson.course.courseId,
    totalTime,
    playProcess: furthest,
    maxPlayProcess: furthest,
    playEnd: reached === 100 ? 1 : (known?.playEnd ?? 0),
  }
}

/** In ms, between two lessons of an evening. */
const ONE_LESSON = 4 * 60_000

const wholeCourse = ({ courseId, ago }: { courseId: number; ago: number }): NonNullable<Person['watched']> =>
  lessonsOf(findCourse(courseId)!).flatMap((lesson, place) => (isFilm(lesson) ? { courseId, lesson: place + 1, playTime: lengthOf(lesson.film), ago } : []))

/** Each evening's lessons end one after another, the last of them at half past nine. That one comes first. */
function earlierLogs({ watched = [], finished = [] }: Partial<Person>): VideoLog[] {
  const seen = new Map<number, number>()
  const logs = [...watched, ...finished.flatMap(wholeCourse)].map(({ courseId, lesson, playTime, ago = 1 }) => {
    const later = seen.get(ago) ?? 0
    seen.set(ago, later + 1)
    const watchedAt = daysFromNow(-ago, '21:30').getTime() - later * ONE_LESSON
    return { ...recordOf(findLesson(courseId * 100 + lesson)!, { playTime, watchedAt }), countTimePlay: playTime }
  })
  return logs.sort((one, other) => other.watchedAt - one.watchedAt)
}

/** The last watched first. */
export const videoLogs = rememberOfMember('video logs', earlierLogs)

/** When a member was first given each lesson's film, in ms. */
const filmsGiven = rememberOfMember(
  'films given',
  (person) => new Map(earlierLogs(person).map(({ id, watchedAt, countTimePlay }) => [id, watchedAt - countTimePlay * 1000])),
)

export function noteFilm(member: Member | undefined, { chapterId }: Lesson): void {
  if (member && !filmsGiven(member).has(chapterId)) filmsGiven(member).set(chapterId, Date.now())
}

/** The player's highest speed is 2, and some seconds of each lesson go uncounted. */
const FASTEST = 2.5

/** How much of a lesson a member can have watched, in seconds. Who skips to its end, or only reports it, earns no hours by that. */
export function watchedOf(member: Member, { id, maxPlayProcess, totalTime, countTimePlay, watchedAt }: VideoLog): number {
  const since = (watchedAt - (filmsGiven(member).get(id) ?? watchedAt)) / 1000
  return Math.min((maxPlayProcess / 100) * totalTime, Math.min(countTimePlay, since) * FASTEST)
}

interface Studied {
  /** Its text. */
  day: string
  courseId: number
  seconds: number
}

const studiedIn = (courseId: number, at: number, seconds: number): Studied => ({ day: dayText(new Date(at)), courseId, seconds })

const studied = rememberOfMember('study days', (person) =>
  earlierLogs(person).map(({ courseId, watchedAt, countTimePlay }) => studiedIn(courseId, watchedAt, countTimePlay)),
)

/** In all courses, or in those of a package alone. */
const studiedOf = (member: Member, meal?: Course): Studied[] => {
  const parts = meal && new Set(withMembers(meal).map(({ courseId }) => courseId))
  return studied(member).filter(({ courseId }) => !parts || parts.has(courseId))
}

const sumOf = (all: Studied[]): number => all.reduce((sum, { seconds }) => sum + seconds, 0)

/** In place of what was known of the lesson. */
export function keepLog(member: Member, log: VideoLog): void {
  const logs = videoLogs(member)
  logs.splice(0, logs.length, log, ...logs.filter(({ id }) => id !== log.id))
}

export const countStudied = (member: Member, courseId: number, seconds: number): void => void studied(member).push(studiedIn(courseId, Date.now(), seconds))

export const secondsOn = (member: Member, date: Date, meal?: Course): number => sumOf(studiedOf(member, meal).filter(({ day }) => day === dayText(date)))

/** Days on which the member has studied; those of one month when its text is given. */
export const daysStudied = (member: Member, month = '', meal?: Course): string[] =>
  [
    ...new Set(
      studiedOf(member, meal)
        .filter(({ day, seconds }) => seconds > 0 && day.startsWith(month))
        .map(({ day }) => day),
    ),
  ].sort()

export const secondsInAll = (member: Member): number => sumOf(studied(member))

/** How long the films of a course are, and how much of that a member has watched, in seconds. */
export function timesOf(member: Member | undefined, course: Course): { learnTimes: number; totalTimes: number } {
  const logs = member ? videoLogs(member).filter(({ courseId }) => courseId === course.courseId) : []
  return {
    learnTimes: Math.round(logs.reduce((sum, { maxPlayProcess, totalTime }) => sum + (maxPlayProcess / 100) * totalTime, 0)),
    totalTimes: lessonsOf(course)
      .filter(isFilm)
      .reduce((sum, { film }) => sum + lengthOf(film), 0),
  }
}

/** How much of a course a member has watched, as a percentage of its time; of a package, how much of all its courses. */
export function progressOf(member: Member, course: Course): number {
  const { courses, gifts } = membersOf(course)
  const times = (courses.length ? [...courses, ...gifts] : [course]).map((part) => timesOf(member, part))
  const learnt = times.reduce((sum, { learnTimes }) => sum + learnTimes, 0)
  const whole = times.reduce((sum, { totalTimes }) => sum + totalTimes, 0)
  // Who has begun sees it.
  return learnt && Math.min(Math.max(Math.round((learnt / whole) * 100), 1), 100)
}

/** Courses that a member has studied, the last one first. */
export const studiedCourses = (member: Member): Course[] => [...new Set(videoLogs(member).map(({ courseId }) => courseId))].map((id) => findCourse(id)!)
