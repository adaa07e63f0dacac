import { endpoint, type Reads } from '@/calls'
import type { Course } from '@/services/course/courses'
import type { Id } from '@/utils/ids'

/** A course, a package or a live lesson that the member has, as lists show it. */
export interface MyCourse extends Pick<Course, 'courseId' | 'goodsId' | 'courseName' | 'courseType' | 'majorName' | 'className' | 'icon' | 'iconZfx'> {
  hours?: number
  /** 1: new. */
  isNew?: number
  /** 0: expired. */
  isValid: number
  validEndTime?: string
  /** A place in `recordingTexts`. */
  completeStatus: number
  /** An agreement has to be signed first: ask `isToSign()`. */
  agreementStatus?: number
  /** A percentage. */
  learnProcess?: number
  /** Of a live lesson: its day, such as "5月3日". */
  liveDateDay?: string
  /** Of a live lesson: 1 on the air, 2 a replay, 3 booked. */
  liveStatus?: number
}

/** Its owner can no longer study it. */
export const isExpired = ({ isValid }: Pick<MyCourse, 'isValid'>): boolean => isValid === 0

export const recordingTexts = ['未完结', '已完结', '录制中']
export const BEING_RECORDED = 2

/** How much of a course its owner has learnt. */
export const learntText = (percentage?: number): string => (percentage ? `已学${percentage}%` : '未学习')

/** What the lists of the member's courses can be filtered by. */
export interface MyMajors {
  majors: { specialtyId: Id; majorName: string }[]
  year: string[]
}

/** Seconds, but for the course count and the days. */
export interface LearningInfo {
  todayTime: number
  totalTime: number
  endCourse: number
  consecutiveDay: number
}

/** One lesson that the member has watched. */
export interface LectureRecord extends Pick<MyCourse, 'courseId' | 'courseName' | 'icon' | 'iconZfx' | 'isValid'> {
  /** As that of a `CourseInfo`. */
  useStatus: number
  /** The lesson's `chapterId`. */
  moduleId: Id
  moduleName: string
  playTime: number
  playEnd: number
  /** A percentage. */
  playProcess: number
  /** The package that the course was studied in. */
  mealId?: Id
  createTime?: string
}

export const myCourseReads: Reads<MyCourse> = {
  courseType: 'number',
  isNew: 'number',
  isValid: 'number',
  completeStatus: 'number',
  agreementStatus: 'number',
  learnProcess: 'number',
  hours: 'number',
  liveStatus: 'number',
}
const myMajors: Reads<MyMajors> = { majors: 'list', year: 'list' }
const learningInfo: Reads<LearningInfo> = { todayTime: 'number', totalTime: 'number', endCourse: 'number', consecutiveDay: 'number' }
const lectureRecord: Reads<LectureRecord> = { isValid: 'number', useStatus: 'number', playTime: 'number', playEnd: 'number', playProcess: 'number' }

export const getMyCourseList = endpoint<MyCourse[]>('GET', '/api-pro/school/member/getMyCourse', { reads: myCourseReads })
export const getMyLiveList = endpoint<MyCourse[]>('GET', '/api-pro/school/member/getMyLiveCourse', { reads: myCourseReads })
/** Of the courses. */
export const getMyCourseMajor = endpoint<MyMajors>('GET', '/api-pro/school/member/course/major/course', { reads: myMajors })
/** Of the live lessons. */
export const getMyLiveMajor = endpoint<MyMajors>('GET', '/api-pro/school/member/course/major/live', { reads: myMajors })
/** The seconds studied on each of the seven days that end on `date`, written YYYYMMDD. */
export const getStudyRecord = endpoint<{ time: number }[]>('POST', '/api-pro/school/member/learn/record', { reads: { time: 'number' } })
/** The days of the month `date`, written YYYYMM, on which the member has studied. */
export const getStudyDays = endpoint<string[]>('POST', '/api-pro/school/member/learn/days')
/** The same of the package `mealId`. */
export const getMealStudyRecord = endpoint<{ time: number }[]>('POST', '/api-pro/school/member/meal/learn/record', { reads: { time: 'number' } })
export const getMealStudyDays = endpoint<string[]>('POST', '/api-pro/school/member/meal/learn/days')
export const getStatistics = endpoint<LearningInfo>('GET', '/api-pro/school/member/videoLog/statistics', { reads: learningInfo })
/** Answers of teachers that the member hasn't read. */
export const myUnreadCount = endpoint<number>('GET', '/api-pro/school/member/courseQuestion/myUnreadCount')
export const queryVideoLog = endpoint<LectureRecord[]>('GET', '/api-pro/school/member/videoLog/queryVideoLog', { reads: lectureRecord })
