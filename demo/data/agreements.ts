import type { FormerOrder } from './orders'

/** What has become of somebody's wish to study a course anew. */
export type Review = 'asked' | 'refused' | 'granted'

interface FormerCourse {
  courseId: number
  /** How many days ago it was ordered. */
  ago: number
  /** Missing: paid. */
  state?: 'unpaid' | 'refunded'
  /** Its agreement was, at once; perhaps they have asked to study the course anew. */
  signed?: true | Review
  /** What has become of its invoice, as the service tells it: 1 asked for, 2 issued, 3 mailed, 4 cancelled. */
  invoice?: number
}

/** Since when a course is studied anew, in days. */
export const GRANTED_AGO = 20

const orderOf = ({ courseId, ago, state }: FormerCourse): FormerOrder => {
  const productId = 7_000_000_000 + courseId
  return { ago, state: state ?? 'done', lines: [[productId, productId * 100 + 1]], deliveryType: 'fictitious' }
}

/** Orders of courses, the newest first, with what they have brought. */
export const ordered = (courses: FormerCourse[]) => ({
  orders: courses.map(orderOf),
  courses: courses.filter(({ state }) => !state).map(({ courseId, ago, signed }) => ({ courseId, age: signed === 'granted' ? GRANTED_AGO : ago })),
  invoices: courses.flatMap(({ courseId, invoice }) => (invoice ? [{ courseId, applyStatus: invoice }] : [])),
  signedAgreements: courses.flatMap(({ courseId, signed }) => (signed ? [{ courseId, review: signed === true ? undefined : signed }] : [])),
})

/** An agreement in every state, contracts to sign and orders that are still to be paid. */
export const everyAgreement = ordered([
  { courseId: 110503, ago: 1, state: 'unpaid' },
  { courseId: 110504, ago: 1, state: 'unpaid' },
  { courseId: 110428, ago: 2 },
  { courseId: 110419, ago: 3 },
  { courseId: 110402, ago: 5 },
  { courseId: 110115, ago: 6 },
  { courseId: 110406, ago: 9, state: 'refunded' },
  { courseId: 110424, ago: 40, signed: true },
  { courseId: 110427, ago: 200, signed: true },
  { courseId: 110429, ago: 371, signed: 'refused' },
  { courseId: 110128, ago: 380, signed: 'asked' },
  { courseId: 110130, ago: 388, signed: true },
  { courseId: 110430, ago: 396, signed: true },
  { courseId: 110127, ago: 405 },
  { courseId: 110129, ago: 430, signed: 'granted' },
  { courseId: 110120, ago: 500, signed: 'granted' },
])
