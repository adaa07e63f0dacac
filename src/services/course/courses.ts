import { endpoint, type Reads } from '@/calls'
import { config } from '@/config'
import type { Id } from '@/utils/ids'
import { isZero, type Amount } from '@/utils/money'
import type { Teacher } from './teachers'

export const COURSE_TYPE = { basic: 1, live: 2, book: 4, package: 5, lecture: 6 } as const

/** One course or package as the catalogue lists it. */
export interface Course {
  courseId: Id
  /** The shop product through which it is bought. */
  goodsId?: Id
  courseName: string
  /** One of `COURSE_TYPE`: a package holds several classes. */
  courseType: number
  className?: string
  majorName?: string
  icon?: string
  iconZfx?: string
  salePrice: number
  primaryPrice?: number
  /** 1: free to claim. */
  isFreeGet?: number
  /** 1: this learner has claimed it. */
  freeGetStatus?: number
  useNum?: number
  /** false: nobody knows, and nothing is said of it. */
  hours?: number | string | false
  teachers?: Pick<Teacher, 'teacherId' | 'teacherName' | 'teacherIcon'>[]
  /** 1 live now, 2 replay, 3 booked, 4 open for booking. */
  liveStatus?: number
  liveStartTime?: string
  /** The day of a live lesson, and its time in two forms, as texts to show. */
  liveDateDay?: string
  liveDateText?: string
  liveDateTimeText?: string
  classdateText?: string
  /** `classhour`: in hours. */
  courseFacesale?: { classdate?: string; classdateText?: string; classhour?: number | string }
}

export const courseReads: Reads<Course> = {
  courseType: 'number',
  isFreeGet: 'number',
  freeGetStatus: 'number',
  liveStatus: 'number',
  hours: 'number',
  teachers: 'list',
}

export const coverOf = ({ iconZfx, icon }: Pick<Course, 'iconZfx' | 'icon'>): string => iconZfx || icon || `${config.cdnUrl}/static/images/poster.png`

export const isFree = ({ isFreeGet, salePrice }: { isFreeGet?: number; salePrice?: Amount }): boolean => isFreeGet === 1 || isZero(salePrice)

/** The school waits for the member's signature before they study it. */
export const isToSign = ({ agreementStatus }: { agreementStatus?: number }): boolean => agreementStatus === 1

export const selectLatelyLivelist = endpoint<Course[]>('GET', '/api-pro/school/course/selectLatelyLiveList', { reads: courseReads })
