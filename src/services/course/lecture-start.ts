import { schoolTime } from '@/utils/dates'
import type { Course } from './courses'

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
