import { endpoint, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'

/** The exam at the end of a course of the yearly training. */
export interface TrainingExam {
  courseId: Id
  courseName: string
  year: number | string
  classHours: number
  /** One of `EXAM`. */
  status: number
  paperId: Id
  /** Of the attempt that counts. */
  answerId?: Id
  /** Of the certificate. */
  proveId?: Id
}

export const EXAM = { due: 1, passed: 2, failed: 3 } as const

/** What proves the hours of a year and a kind of courses. */
export interface YearlyCertificate {
  year: number | string
  /** As `kindOf()` reads it. */
  courseType: number
  classHours?: number
}

/** A course of such a year. */
export interface TrainedCourse {
  year: number | string
  /** As `kindOf()` reads it. */
  zjType: number
  classHours?: number
  courseName?: string
  majorName?: string
}

const PROFESSIONAL = 1

export const kindOf = (courseType: number): string => (courseType === PROFESSIONAL ? '专业课' : '公需课')

const exam: Reads<TrainingExam> = { status: 'number' }

export const getMyExamList = endpoint<TrainingExam[]>('GET', '/api-pro/school/technical/getMyTechnicalExam', { reads: exam })
/** The address of its picture. */
export const getCertification = endpoint<string>('GET', '/api-pro/school/technical/getCertification/:proveId', { needed: true })
export const selectYearCertificationList = endpoint<YearlyCertificate[]>('GET', '/api-pro/school/technical/selectYearCertificationList', {
  reads: { courseType: 'number' },
})
/** The address of the certificate's picture. */
export const generateYearCertification = endpoint<string>('GET', '/api-pro/school/technical/generateYearCertification', { needed: true })
export const selectYearCertificationDetails = endpoint<TrainedCourse[]>('GET', '/api-pro/school/technical/selectYearCertificationDetails', {
  reads: { zjType: 'number' },
})
