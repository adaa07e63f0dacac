import { localTime } from '@/utils/dates'
import type { Course } from './courses'

/** One without a date is still to come. */
export const startOf = (classdate?: string): number => (classdate ? localTime(classdate).getTime() : Infinity)

/** Only then it can be booked. */
export const isToCome = ({ courseFacesale }: Pick<Course, 'courseFacesale'>, now: number): boolean => now < startOf(courseFacesale?.classdate)
