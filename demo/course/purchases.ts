import { addDays, dayText, endOfDay } from '../dates'

/** What members have bought or claimed, and for how long. */

export interface Purchase {
  courseId: number
  /** In ms. */
  boughtAt: number
}

interface Owner {
  courses: Purchase[]
}

export const VALID_DAYS = 365
/** Until then a course can be given back, and nobody may keep its lessons. */
const RETURN_DAYS = 7

export const validUntil = ({ boughtAt }: Purchase): Date => endOfDay(addDays(new Date(boughtAt), VALID_DAYS))

export const isValid = (purchase: Purchase): boolean => validUntil(purchase).getTime() > Date.now()

/** The last day of what several purchases give. */
export const lastDay = (purchases: Purchase[]): string => dayText(new Date(Math.max(...purchases.map((purchase) => validUntil(purchase).getTime()))))

export const isFinal = ({ boughtAt }: Purchase): boolean => addDays(new Date(boughtAt), RETURN_DAYS).getTime() <= Date.now()

/** Whether the member has this very course, and may still study it. */
export const hasCourse = ({ courses }: Owner, courseId: number): boolean => courses.some((own) => own.courseId === courseId && isValid(own))

/** It begins anew, whether it has expired or not. */
export function renewCourse(member: Owner, courseId: number): void {
  member.courses = [...member.courses.filter((own) => own.courseId !== courseId), { courseId, boughtAt: Date.now() }]
}

export function giveCourse(member: Owner, courseId: number): void {
  if (!hasCourse(member, courseId)) renewCourse(member, courseId)
}
