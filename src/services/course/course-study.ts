import { change, endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

/** A question of learners about a lesson, which everybody who studies the course can read. */
export interface CourseQuestion {
  id: Id
  memberId: Id
  name?: string
  avatar?: string
  createTime: string
  content: string
  /** The addresses of its pictures, joined with commas. */
  img?: string
  /** The teacher's answer, as HTML. */
  replyContent?: string
  /** The second of the lesson that it is about. */
  questionTime: number
  /** The lesson. */
  moduleId: Id
}

/** What the member has written down for themself. */
export interface CourseNote {
  id: Id
  name?: string
  avatar?: string
  createTime: string
  content: string
  /** 1: a difficult point. */
  isHard: number
  /** The second of the lesson that it is about. */
  notesTime: number
  /** The lesson. */
  moduleId: Id
}

export interface CoursePaper {
  paperId: Id
  paperName: string
  courseId: Id
}

/** What the school wants to know of a learner before they study. Without `fId` it is nothing, or has been handed in. */
export interface CourseForm {
  fId?: Id
  /** The form as JSON. */
  content?: string
}

export const courseForm = endpoint<CourseForm | null>('GET', '/api-pro/school/member/courseForm/query')

/** How the lists of all that a member has written tell whose it is and where: what was written at a lecture has no course. */
interface Listed {
  userName?: string
  courseId?: Id
}

export const getMyNotes = endpoint<(CourseNote & Listed)[]>('GET', '/api-pro/school/course/video/notes', { reads: { isHard: 'number' } })

/** Whoever has seen them has read their answers. */
export const getMyQuestions = endpoint<(CourseQuestion & Listed)[]>('GET', '/api-pro/school/member/courseQuestion/myList')

/** An event: the service has heard of what was written without a network. */
export const WRITINGS_SENT = 'writingsSent'

export const writeNotes = change('PUT', '/api-pro/school/member/courseNotes/add')

export const sendQuestion = change('PUT', '/api-pro/school/member/courseQuestion/add')

/** How far the learner has come in one course of a package, the last studied first. */
export interface CourseSummary {
  courseId: Id
  /** A percentage. */
  learnProcess: number
  /** In seconds. */
  learnTimes: number
  totalTimes: number
}

export const getCourseLog = endpoint<CourseSummary[]>('GET', '/api-pro/school/member/video/summary', {
  noLoading: true,
  reads: { learnProcess: 'number', learnTimes: 'number', totalTimes: 'number' },
})
