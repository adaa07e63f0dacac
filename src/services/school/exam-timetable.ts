import { endpoint } from '@/calls'
import { schoolNow } from '@/runtime'
import { dayNumber, schoolTime } from '@/utils/dates'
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

/** Days from today to the day of a date text, as a calendar counts them. */
const daysTo = (text: string | null | undefined): number => dayNumber(schoolTime(text)) - dayNumber(schoolNow())

/** The same; 0 once it is over. */
export const dayCount = (text: string | null | undefined): number => Math.max(daysTo(text) || 0, 0)

/** That day has passed. */
export const isPast = (text: string | null | undefined): boolean => daysTo(text) < 0
