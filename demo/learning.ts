import { findCourse } from './courses'
import { findLesson, isFilm, lessonsOf, membersOf, type Lesson } from './lessons'
import { rememberOfMember, type Member } from './members'
import type { Course } from './data/courses'
import { lengthOf } from './data/films'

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
export type Place = Pick<VideoLog, 'playTime' | 'studiedAt'> & { onlyForward?: boolean }

/** The newest place holds, whatever arrives last. */
export function recordOf(lesson: Lesson, { onlyForward, ...place }: Place, known?: VideoLog): VideoLog {
  const totalTime = lengthOf(lesson.film)
  const processOf = (playTime: number): number => Math.floor((playTime / totalTime) * 100)
  const reached = processOf(place.playTime)
  const isNewest = !known || (place.studiedAt >= known.studiedAt && !(onlyForward && place.playTime <= known.playTime))
  const { playTime, studiedAt } = isNewest ? place : known
  return {
    mealId: '',
    isAudition: 0,
    countTimePlay: 0,
    ...known,
    id: lesson.chapterId,
    moduleId: lesson.chapterId,
    courseId: lesson.course.courseId,
    playTime,
    studiedAt,
    totalTime,
    playProcess: processOf(playTime),
    maxPlayProcess: Math.max(reached, known?.maxPlayProcess ?? 0),
    playEnd: reached === 100 ? 1 : (known?.playEnd ?? 0),
  }
}

/** The last watched first. */
export const videoLogs = rememberOfMember('video logs', ({ watched = [] }) =>
  watched.map(({ courseId, lesson, playTime }): VideoLog => {
    const place = recordOf(findLesson(courseId * 100 + lesson)!, { playTime, studiedAt: 0 })
    return { ...place, countTimePlay: playTime }
  }),
)

const watchedShare = (logs: VideoLog[], course: Course): number => {
  const films = lessonsOf(course).filter(isFilm)
  const whole = films.reduce((sum, { film }) => sum + lengthOf(film), 0)
  const seen = logs.reduce((sum, { courseId, maxPlayProcess, totalTime }) => sum + (courseId === course.courseId ? (maxPlayProcess / 100) * totalTime : 0), 0)
  return whole && seen / whole
}

/** How much of a course a member has watched, as a percentage; of a package, how much of all its courses. */
export function progressOf(member: Member, course: Course): number {
  const { courses } = membersOf(course)
  const parts = courses.length ? courses : [course]
  const logs = videoLogs(member)
  const share = parts.reduce((sum, part) => sum + watchedShare(logs, part), 0) / parts.length
  // Who has begun sees it.
  return Math.min(Math.ceil(share * 100), 100)
}

/** Courses that a member has studied, the last one first. */
export const studiedCourses = (member: Member): Course[] => [...new Set(videoLogs(member).map(({ courseId }) => courseId))].map((id) => findCourse(id)!)
