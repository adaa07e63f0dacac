import { findMember, viewerOf } from '../account/access'
import { mustSign } from '../account/due-signatures'
import type { Member } from '../account/members'
import type { Course } from '../data/courses'
import { filmUrls, lengthOf } from '../data/films'
import { afterExam, extras, filmTitles, inCloud, sections, type Film, type LessonPlan, type LivePlan, type SectionPlan } from '../data/lessons'
import type { School } from '../data/schools'
import { gifts } from '../data/study'
import { clockText, dateTimeText, daysFromNow, monthDayText } from '../dates'
import { number, text } from '../fields'
import { findSchool, schoolOf, taughtAt } from '../school/catalogue'
import type { Call } from '../topic'
import { coursesOf, endOf, findCourse, startOf, yearsOf, type Learner } from './courses'
import { isValid, type Purchase } from './purchases'

/** What a course consists of, and whose it is. */

const LIVE_CLASS = 2
const PACKAGE = 5
const LECTURE = 6
const MINUTE = 60_000

// How a school lets others than the buyers watch its trial lessons.
const MEMBERS_ONLY = 1
const NO_TRIALS = 2

const films = Object.keys(filmTitles) as Film[]

/** Neighbours differ, so that a wrong lesson is seen at once. */
const filmAt = (place: number): Film => films[place % films.length]!

/** The one lesson of a live class, which can be watched again later; a free one is open to all. */
const ownLive = ({ courseId, courseName, salePrice }: Course): LessonPlan => ({
  name: courseName,
  trial: salePrice ? undefined : true,
  live: { when: 'course', provider: [3, 6, 1][courseId % 3]!, replay: true },
})

function plansOf(course: Course): SectionPlan[] {
  const { courseId, courseType, className, renewed, newest, task } = course
  if (renewed) return []
  // A task begins with the film that asks questions.
  const first = task ? films.indexOf('listen') : courseId
  const trials = [filmAt(first), filmAt(first + 1)].map((film): LessonPlan => ({ name: filmTitles[film]!, film, trial: true }))
  const guide = { name: '学前指导', lessons: trials }
  // Who opens a live class has come for its lesson.
  if (courseType === LIVE_CLASS) return [{ name: '直播课', lessons: [ownLive(course)] }, guide]
  return [guide, ...(courseType === LECTURE ? sections.slice(0, 1) : sections), ...(extras[className] ?? []), ...(newest ? [afterExam] : [])]
}

export interface Lesson extends LessonPlan {
  chapterId: number
  course: Course
  film: Film
}

interface Section {
  chapterId: number
  name: string
  lessons: Lesson[]
}

/** That of the course and two more digits, or five from the hundredth lesson on. */
const idOf = ({ courseId }: Course, place: number): number => (place < 100 ? courseId * 100 + place : courseId * 100_000 + place)

/** Behind the ids of all lessons. */
const SECTIONS = 90_000

function sectionsOf(course: Course): Section[] {
  let count = 0
  return plansOf(course).map(({ name, lessons }, index) => ({
    name,
    chapterId: idOf(course, SECTIONS + index),
    lessons: lessons.map((plan) => {
      const place = ++count
      const cloud = inCloud[course.className] === 'all' || (inCloud[course.className] === 'half' && place % 2 === 0) || undefined
      return { film: filmAt(course.courseId + place), cloud, ...plan, chapterId: idOf(course, place), course }
    }),
  }))
}

export const lessonsOf = (course: Course): Lesson[] => sectionsOf(course).flatMap(({ lessons }) => lessons)

export function findLesson(chapterId: number): Lesson | undefined {
  const course = findCourse(Math.floor(chapterId / 100)) ?? findCourse(Math.floor(chapterId / 100_000))
  return course && lessonsOf(course).find((lesson) => lesson.chapterId === chapterId)
}

/** Of the ids in the video cloud, which are texts. */
const CLOUD = 'cloud-'

export const findVideo = (videoId: unknown): Lesson | undefined => findLesson(number(text(videoId).replace(CLOUD, '')) / 10)

export const urlsOf = ({ film, definitions }: Lesson) => filmUrls[film].filter(({ definition }) => !definitions || definitions.includes(definition))

/** Neither live nor an article, and its video is there. */
export const isFilm = (lesson: Lesson): boolean => !lesson.live && lesson.article === undefined && urlsOf(lesson).length > 0

function timesOf({ when }: LivePlan, course: Course): [Date, Date] {
  if (when === 'course') return [startOf(course), endOf(course)]
  // The one that runs, else the next.
  const start = when === 'minute' ? new Date(Math.floor((Date.now() + MINUTE / 2) / MINUTE) * MINUTE) : daysFromNow(when[0], when[1])
  return [start, new Date(start.getTime() + (when === 'minute' ? MINUTE / 2 : when[2] * 60 * MINUTE))]
}

export const ON_AIR = 1
export const TO_COME = 2
const OVER = 3

export function liveStatusOf(live: LivePlan, course: Course): typeof ON_AIR | typeof TO_COME | typeof OVER {
  const [start, end] = timesOf(live, course)
  return Date.now() < start.getTime() ? TO_COME : Date.now() < end.getTime() ? ON_AIR : OVER
}

/** It is over, and can be watched again. */
export const hasReplay = ({ live, course }: Lesson): boolean => Boolean(live?.replay) && liveStatusOf(live!, course) === OVER

function liveFields(live: LivePlan, lesson: Lesson) {
  const { chapterId, course } = lesson
  const [start, end] = timesOf(live, course)
  return {
    type: 3,
    liveStatus: liveStatusOf(live, course),
    serviceProvider: live.provider,
    liveNo: String(chapterId),
    broId: `b${chapterId}`,
    liveStartTime: dateTimeText(start),
    liveEndTime: dateTimeText(end),
    liveTimeText: `${monthDayText(start)} ${clockText(start)}`,
    records: hasReplay(lesson) ? [{ id: chapterId, recordStatus: 1, replayUrl: `/demo/replay?roomid=${chapterId}` }] : [],
  }
}

export const nameOf = ({ name, course }: Lesson): string => name.replace('{subject}', course.subject?.subjectName ?? course.major.majorName)

function lessonRecord(lesson: Lesson) {
  const { chapterId, trial, article, live, cloud, course } = lesson
  const common = {
    chapterId,
    courseId: course.courseId,
    chapterName: nameOf(lesson),
    childrens: [],
    isLeader: '0',
    isAudition: trial ? 1 : 0,
  }
  if (article !== undefined) return { ...common, type: 4 }
  if (live) return { ...common, ...liveFields(live, lesson) }
  const videoId = chapterId * 10
  const place = cloud ? { ccVideoId: CLOUD + videoId, serviceProvider: 3 } : { videoId, serviceProvider: 1 }
  return { ...common, type: 1, ...place, dateLength: urlsOf(lesson).length ? lengthOf(lesson.film) : 0 }
}

/** The chapters as the service answers them. */
export const chaptersOf = (course: Course) =>
  sectionsOf(course).map(({ chapterId, name, lessons }) => ({
    chapterId,
    chapterName: name,
    courseId: course.courseId,
    type: 1,
    isAudition: 0,
    childrens: lessons.map(lessonRecord),
  }))

/** What a package is made of; one about a subject has only that subject's. */
export function membersOf({ courseId, courseType, major, subject, picture }: Course): Record<'courses' | 'lives' | 'gifts', Course[]> {
  const given = (gifts[courseId] ?? []).map((id) => findCourse(id)!)
  const sold = courseType === PACKAGE ? coursesOf([major]).filter((course) => course.salePrice && (!subject || course.subject === subject)) : []
  return {
    // One that is still to be recorded leads to the year before by itself.
    courses:
      picture === 'live'
        ? []
        : sold
            .filter(({ courseType }) => courseType === 1)
            .flatMap((sold) => (sold.renewed ? [sold] : yearsOf(sold)))
            .filter((course) => !given.includes(course)),
    lives: sold.filter((course) => course.courseType === LIVE_CLASS),
    gifts: given,
  }
}

/** The course itself, and all that comes with it. */
export const withMembers = (course: Course): Course[] => [course, ...Object.values(membersOf(course)).flat()]

// Whether all of its lessons are there.
const GOES_ON = 0
const COMPLETE = 1
const IN_RECORDING = 2

/** How far a course has been recorded. A live lesson goes on until it is over. */
export function recordingOf(course: Course) {
  const isAhead = course.courseType === LIVE_CLASS && endOf(course).getTime() > Date.now()
  const goesOn = course.task || isAhead || membersOf(course).courses.some(({ renewed }) => renewed)
  return { isNew: course.renewed ? 1 : 0, completeStatus: course.renewed ? IN_RECORDING : goesOn ? GOES_ON : COMPLETE }
}

/** As whom the lists of courses see who asks. A live lesson that has come with a package needs no booking. */
export function learnerOf(call: Call): Learner | undefined {
  const member = findMember(call)
  if (!member) return undefined
  const packed = member.courses.filter(isValid).flatMap(({ courseId }) => membersOf(findCourse(courseId)!).lives)
  return { courses: member.courses, bookings: [...member.bookings, ...packed.map(({ courseId }) => courseId)] }
}

/** Whether who buys one course may study the other: it is the same, comes with it, or is another year of either. */
export const opens = (bought: Course, course: Course): boolean => withMembers(bought).some((included) => yearsOf(included).includes(course))

/** What a member has bought a course with, also if it has expired. */
export const purchasesOf = (member: Member, course: Course): Purchase[] => member.courses.filter(({ courseId }) => opens(findCourse(courseId)!, course))

/** Those with which they may study it. */
export const rightsTo = (member: Member | undefined, course: Course): Purchase[] => (member ? purchasesOf(member, course).filter(isValid) : [])

export const owns = (member: Member | undefined, course: Course): boolean =>
  rightsTo(member, course).length > 0 || Boolean(member?.bookings.includes(course.courseId))

/** Nothing but time keeps the member from studying it. */
export const hasExpired = (member: Member, course: Course): boolean => !owns(member, course) && purchasesOf(member, course).length > 0

/** What comes with a course: a lesson with its live room, questions and comments, or a file. Only lessons can be tried. */
type Part = Pick<Lesson, 'course'> & Partial<Pick<Lesson, 'trial'>>

/** Why the caller may not have it; empty when they may. */
export const refusalOf = (call: Call, part: Part): string => refusalFor(schoolOf(call), findMember(call), part)

/** The same for what is opened by its address alone, which doesn't tell at what school a guest is. */
export function viewerRefusal(call: Call, part: Part): string {
  const viewer = viewerOf(call)
  if (viewer) return refusalFor(findSchool(viewer.orgDeptId)!, viewer, part)
  return part.trial ? '' : '登录后才能观看哦'
}

export function refusalFor(school: School, member: Member | undefined, { course, trial }: Part): string {
  if (!taughtAt(school).includes(course.major)) return '课程不存在或已下架'
  const mayTry = trial && school.auditionType !== NO_TRIALS
  if (owns(member, course)) return member && !mayTry && mustSign(member, rightsTo(member, course)) ? '签署协议后，才能学习哦' : ''
  if (school.auditionType === MEMBERS_ONLY && !member) return '登录后才能试听哦'
  if (mayTry) return ''
  return member && hasExpired(member, course) ? '该课程已过期' : '购买课程后，才能学习哦'
}
