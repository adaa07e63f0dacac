import { randomBytes } from 'node:crypto'
import { identityOf, realNameOf } from '../account/identity'
import { members, rememberOfMember, type Member } from '../account/members'
import { courseRow, findCourse, yearOf } from '../course/courses'
import { isFilm, lessonsOf } from '../course/lessons'
import type { Course } from '../data/courses'
import { publicYears } from '../data/public-courses'
import { escapeHtml, same, text } from '../fields'
import { practiceOf } from '../question/own-practice'
import { decisiveExam, hasPassed } from '../question/reports'
import type { Call, Fields } from '../topic'
import { studiedCourses, videoLogs, watchedOf } from './learning'

/** The training that professionals owe each year: its courses, the exams at their end, and the certificates. */

const PROFESSIONAL = 1
const PUBLIC = 2

const secret = (): string => randomBytes(16).toString('hex')

/** Whose link it is in may read the member's name and ID number, so nobody can guess it. */
export const certificateKey = rememberOfMember('certificate key', secret)

/** The address of a picture is shown to more people: it opens nothing but the picture. */
export const pictureKey = rememberOfMember('picture key', secret)

export const memberByKey = (call: Pick<Call, 'memory'>, keyOf: (member: Member) => string, key: unknown): Member | undefined =>
  [...members(call).values()].find((member) => same(keyOf(member), key))

/** Whose certificates they are, whatever has been written into forms. */
export const holderOf = (member: Member) => ({ ...identityOf(member), name: realNameOf(member) || member.nickname })

function isFinished(member: Member, course: Course): boolean {
  const watched = new Set(
    videoLogs(member)
      .filter((log) => watchedOf(member, log) >= log.totalTime)
      .map(({ id }) => id),
  )
  return lessonsOf(course)
    .filter(isFilm)
    .every(({ chapterId }) => watched.has(chapterId))
}

export interface Trained {
  year: number
  zjType: number
  courseName: string
  classHours: number
  majorName: string
}

function trainedIn(course: Course): Trained {
  const { courseName, majorName, hours } = courseRow(course)
  const isPublic = publicYears.includes(course.major)
  return { courseName, majorName, classHours: hours, year: isPublic ? course.major.majorId : yearOf(course), zjType: isPublic ? PUBLIC : PROFESSIONAL }
}

const [DUE, PASSED, FAILED] = [1, 2, 3]

/** The exams at the end of a member's courses, and what has become of them. */
export function trainingExams(member: Member) {
  const practice = practiceOf(member)
  return practice.papers.flatMap(({ id, courseId }) => {
    if (!courseId) return []
    const { zjType: _, majorName: __, ...course } = trainedIn(findCourse(courseId)!)
    const exam = decisiveExam(practice, ({ paperId }) => paperId === id)
    const status = !exam ? DUE : hasPassed(practice, exam) ? PASSED : FAILED
    return [{ ...course, courseId, paperId: id, status, answerId: exam?.answerId, proveId: status === PASSED ? id : undefined }]
  })
}

/** The courses whose hours count, of a year and a kind if these are named: watched to their end, and passed where that is an exam. */
export function trained(member: Member, { year, courseType }: Fields = {}): Trained[] {
  const toPass = trainingExams(member)
    .filter(({ status }) => status !== PASSED)
    .map(({ courseId }) => courseId)
  return studiedCourses(member)
    .filter((course) => isFinished(member, course) && !toPass.includes(course.courseId))
    .map(trainedIn)
    .filter((row) => !text(year) || same(row.year, year))
    .filter((row) => !text(courseType) || same(row.zjType, courseType))
}

export const sumOfHours = (rows: Trained[]): number => rows.reduce((sum, { classHours }) => sum + classHours, 0)

/** One for each year and kind of courses, the newest first. */
export function certificatesOf(member: Member) {
  const all = trained(member)
  const kinds = new Set(all.map(({ year, zjType }) => `${year} ${zjType}`))
  return [...kinds]
    .sort()
    .toReversed()
    .map((kind) => {
      const [year, courseType] = kind.split(' ').map(Number)
      return { year, courseType, classHours: sumOfHours(all.filter((row) => row.year === year && row.zjType === courseType)) }
    })
}

/** What the school sends to those who have certificates: it opens without a login. */
export const proofLinks = (call: Call): string[] =>
  [...members(call).values()].flatMap((member) =>
    certificatesOf(member).map(({ year, courseType }) => {
      const query = `year=${year}&courseType=${courseType}&memberId=${certificateKey(member)}`
      return `<li><a href="/mobile/hybrid/html/prove.html?${escapeHtml(query)}">${escapeHtml(member.account)}的${year}年学习证明</a></li>`
    }),
  )
