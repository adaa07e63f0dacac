import { endpoint } from '@/calls/request'
import { config } from '@/config'
import type { MyCourse } from '@/services/learning/my-courses'
import type { Id } from '@/utils/ids'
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
  hours?: number
  teachers?: Pick<Teacher, 'teacherId' | 'teacherName' | 'teacherIcon'>[]
  /** 1 live now, 2 replay, 3 booked, 4 open for booking. */
  liveStatus?: number
  liveStartTime?: string
  /** The day of a live lesson, and its time in two forms, as texts to show. */
  liveDateDay?: string
  liveDateText?: string
  liveDateTimeText?: string
  classdateText?: string
  courseFacesale?: { classdateText?: string }
}

export const coverOf = ({ iconZfx, icon }: Pick<Course, 'iconZfx' | 'icon'>): string => iconZfx || icon || `${config.cdnUrl}/static/images/poster.png`

/** A price that the service doesn't tell is no price of 0. */
export const isFree = ({ isFreeGet, salePrice }: { isFreeGet?: number; salePrice?: number | string | null }): boolean =>
  Number(isFreeGet) === 1 || Number(salePrice ?? NaN) === 0

export const selectLatelyLivelist = endpoint<Course[]>('GET', '/api-pro/school/course/selectLatelyLiveList')
/** The member's own. */
export const getMyCourseList = endpoint<MyCourse[]>('GET', '/api-pro/school/member/getMyCourse')
