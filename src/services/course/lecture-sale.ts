import { schoolTime } from '@/utils/dates'
import type { Id } from '@/utils/ids'
import type { Course } from './courses'

interface LectureHandout {
  materialId: Id
  materialName: string
  /** In KB. */
  liveFileSize?: number | string
  downnum?: number
  videoUrl?: string
}

/** What a lecture in a classroom has beside what every course has. */
export interface LectureSale {
  /** 0: open to the public. */
  type: number
  /** When it begins; empty as long as nobody knows. */
  classdate?: string
  /** In hours. */
  classhour: number
  classplace?: string
  /** As `type` of the sign-in that was last; 0 before. */
  signinType: number
  productList: LectureHandout[]
}

/** One without a date is still to come. */
export const startOf = (classdate?: string): number => (classdate ? schoolTime(classdate).getTime() : Infinity)

/** When it ends; nobody knows without its length. */
export const endOf = ({ classdate, classhour }: NonNullable<Course['courseFacesale']>): number => startOf(classdate) + Number(classhour) * 3_600_000

/** How a lecture stands, for a list: only one that is still to come can be booked. */
export function lectureMark({ courseFacesale, freeGetStatus }: Pick<Course, 'courseFacesale' | 'freeGetStatus'>, now: number): string {
  const sale = courseFacesale ?? {}
  if (now < startOf(sale.classdate)) return freeGetStatus === 1 ? '已预约' : '立即预约'
  return now < endOf(sale) ? '正在进行' : '已结束'
}
