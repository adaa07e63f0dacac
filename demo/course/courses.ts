import type { Member } from '../account/members'
import { courses, formerCourses, type Course } from '../data/courses'
import type { Major } from '../data/majors'
import { teachers, type Teacher } from '../data/teachers'
import { clockText, dateTimeText, daysFromNow, monthDayText, nextYearly } from '../dates'
import { categoryOf } from '../school/catalogue'
import { hasCourse } from './purchases'

/** Courses as the school's lists answer them. */

/** Live lessons and lectures come at a time of their own. */
export const TIMED = [2, 6]

const coursesById = new Map([...courses, ...formerCourses].map((course) => [course.courseId, course]))

export const findCourse = (id: number): Course | undefined => coursesById.get(id)

/** The classes that one product sells. */
const coursesByGoods = new Map<number, Course[]>()
for (const course of coursesById.values()) coursesByGoods.set(course.goodsId, [...(coursesByGoods.get(course.goodsId) ?? []), course])

export const classesOf = (goodsId: number): Course[] => coursesByGoods.get(goodsId) ?? []

export const coursesOf = (majors: Major[]): Course[] => courses.filter(({ major }) => majors.includes(major))

export const teachersOf = (major: Major): Teacher[] => teachers.filter(({ categories }) => categories.includes(categoryOf(major).value))

/** Two of them, by turns. */
export function lecturersOf({ courseId, courseType, major }: Course): Teacher[] {
  const all = teachersOf(major).filter(({ teacherDesc }) => teacherDesc || courseType !== 2)
  return [0, 1].map((next) => all[(courseId + next) % all.length]!)
}

/** Popular enough to look alive, and the same at every call. Most learners choose the main class of a subject. */
function enrolled({ courseId, salePrice, subject, className }: Course): number {
  const most = salePrice ? 997 : 2999
  const least = className === '精讲班' ? 4080 : subject ? 80 : 1080
  return least + ((courseId % most) ** 3 % most)
}

/** The lesson on the air changes every two hours, so that there is always one to watch. */
export function startOf({ day = 0, clock }: Course): Date {
  if (day) return daysFromNow(day, clock)
  const now = new Date()
  now.setHours(now.getHours() - (now.getHours() % 2), 0, 0, 0)
  return now
}

export const endOf = (course: Course): Date => new Date(startOf(course).getTime() + course.hours * 3600_000)

/** A lecture may have none yet. */
const hasDate = ({ day }: Course): boolean => day !== undefined

const isOver = (course: Course): boolean => hasDate(course) && endOf(course).getTime() <= Date.now()

/** From then on nobody can book a lecture. */
export const hasBegun = (course: Course): boolean => course.courseType === 6 && hasDate(course) && startOf(course).getTime() <= Date.now()

/** It hasn't taken place yet. */
export const isLectureAhead = (course: Course): boolean => course.courseType === 6 && !isOver(course)

/** What has no date comes after all that is to come. */
const timeOf = (course: Course): number => (hasDate(course) ? startOf(course).getTime() : Number.MAX_SAFE_INTEGER)

/** Lessons and lectures that run and are to come; then those that are over, the newest first. */
export function inTime(lives: Course[]): Course[] {
  const sorted = lives.toSorted((a, b) => timeOf(a) - timeOf(b))
  return [...sorted.filter((live) => !isOver(live)), ...sorted.filter(isOver).toReversed()]
}

function liveFields(course: Course, booked: boolean) {
  const start = startOf(course)
  const end = endOf(course)
  const time = `${clockText(start)}-${clockText(end)}`
  return {
    liveStatus: isOver(course) ? 2 : start.getTime() <= Date.now() ? 1 : booked ? 3 : 4,
    liveStartTime: dateTimeText(start),
    liveEndTime: dateTimeText(end),
    liveDateDay: monthDayText(start),
    liveDateText: isOver(course) ? '' : `${monthDayText(start)} ${clockText(start)}`,
    liveDateTimeText: `${monthDayText(start)} ${time}`,
  }
}

function lectureFields(course: Course, booked: boolean) {
  const start = startOf(course)
  const classdateText = hasDate(course) ? `${monthDayText(start)} ${clockText(start)}` : ''
  return {
    classdateText,
    useStatus: booked ? 2 : 0,
    courseFacesale: {
      type: course.salePrice ? 1 : 0,
      classdate: hasDate(course) ? dateTimeText(start) : '',
      classdateText,
      classhour: course.hours,
      classplace: course.place,
    },
  }
}

const coverOf = ({ courseId }: Course): string => `/static/covers/${courseId}.svg`

export const yearOf = ({ major, newest }: Course): number => nextYearly(major.examDay).getFullYear() - (newest ? 1 : 0)

const yearBefore = new Map(formerCourses.map((former) => [former.newest, former]))

/** The same course in all its years, the newest first. */
export function yearsOf(course: Course): Course[] {
  const newest = course.newest ?? course
  const former = yearBefore.get(newest)
  return former ? [newest, former] : [newest]
}

/** What a row tells about the learner who asks. */
export type Learner = Pick<Member, 'courses' | 'bookings'>

export function courseRow(course: Course, learner?: Learner) {
  const { courseId, goodsId, courseType, className, major, hours, salePrice, primaryPrice } = course
  const claimed = learner ? hasCourse(learner, courseId) : false
  // Whoever has claimed or bought a live lesson or a lecture has booked it.
  const booked = learner?.bookings.includes(courseId) || (TIMED.includes(courseType) && claimed)
  return {
    courseId,
    goodsId,
    courseType,
    className,
    hours,
    salePrice,
    primaryPrice,
    courseName: course.courseName.replace('{year}', String(yearOf(course))),
    majorId: major.majorId,
    majorName: major.majorName,
    icon: coverOf(course),
    iconZfx: coverOf(course),
    isFreeGet: salePrice ? 0 : 1,
    freeGetStatus: claimed || booked ? 1 : 0,
    useNum: enrolled(course) + (booked ? 1 : 0),
    teachers: lecturersOf(course).map(({ teacherId, teacherName, teacherIcon }) => ({ teacherId, teacherName, teacherIcon })),
    ...(courseType === 2 && liveFields(course, booked)),
    ...(courseType === 6 && lectureFields(course, booked)),
  }
}
