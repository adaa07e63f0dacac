import { thisYear } from '../dates'
import type { Major } from './majors'

/** The public course that professionals of every trade owe each year, the newest first. Each year has courses as a major has them. */
export const publicYears: Major[] = [0, 1, 2].map((ago) => ({
  majorId: thisYear - ago,
  majorName: `${thisYear - ago}年公需课`,
  kind: 'public',
  cover: 'lecture',
  examDay: '12-31',
  price: 200,
  subjects: [],
}))
