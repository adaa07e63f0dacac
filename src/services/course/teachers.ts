import { endpoint } from '@/calls'
import { config } from '@/config'
import type { Id } from '@/utils/ids'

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

export const photoOf = ({ teacherIcon }: Pick<Teacher, 'teacherIcon'>): string => teacherIcon || `${config.cdnUrl}/static/images/me/icon_photo.png`

export const getTopTeacher = endpoint<Teacher[]>('GET', '/api-pro/school/teacher/top/list', { noCheckAuth: true, reads: { majorList: 'list' } })
