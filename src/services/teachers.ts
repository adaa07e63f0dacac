import type { Id } from '@/utils/ids'
import { endpoint } from './request'

/** A teacher of the school. */
export interface Teacher {
  teacherId: Id
  teacherName: string
  teacherIcon?: string
  teacherDesc?: string
  /** Only in the list of top teachers. */
  tag?: string
  majorList?: { majorName: string }[]
}

export const getTopTeacher = endpoint<Teacher[]>('GET', '/api-pro/school/teacher/top/list', { noCheckAuth: true })
