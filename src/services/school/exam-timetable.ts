import { endpoint } from '@/calls/request'
import type { Id } from '@/utils/ids'

/** The exam timetable of a major. */
export interface TimeAxis {
  year: string | number
  majorName?: string
  /** The exam day. */
  overTime: string
  /** With the hour at which it begins. */
  startTime?: string
  signUpTime?: string
  /** When the admission ticket can be printed. */
  zkzTime?: string
  examTime?: string
  selectScoreTime?: string
  getCardTime?: string
  timeAxisItemList?: TimeAxisItem[] | null
}

/** What the school tells about the exam: a title, or one below another. */
export interface TimeAxisItem {
  itemId: Id
  /** 0 at the top. */
  parentId: Id
  name: string
  /** As HTML. */
  details?: string
}

export const getTimeAxis = endpoint<TimeAxis[]>('GET', '/api-pro/school/org/getTimeAxis', { noCheckAuth: true })
