import { change, endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

/** A course of which the school lets everybody try some lessons. */
export interface AuditionCourse {
  courseId: Id
  courseName: string
  icon?: string
  iconZfx?: string
  /** How often it has been tried. */
  useNum?: number
  /** How many lessons it has. */
  totalNum?: number
  /** 0: no longer taught. */
  isValid?: number
}

/** How many people try the school's courses. */
export const auditionSumCount = endpoint<number>('GET', '/api-pro/school/course/audition/count', { noCheckAuth: true })

export const getAuditions = endpoint<AuditionCourse[]>('GET', '/api-pro/school/course/audition/list', { noCheckAuth: true, reads: { isValid: 'number' } })

/** Counts that somebody tries it. */
export const addAudition = change('POST', '/api-pro/school/course/audition/add')
