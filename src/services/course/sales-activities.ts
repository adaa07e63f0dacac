import { endpoint } from '@/calls'
import type { Id } from '@/utils/ids'
import type { Amount } from '@/utils/money'

/** A course in a sales activity. */
export interface ActivityProduct {
  courseId: Id
  courseName: string
  icon?: string
  className?: string
  /** Of all lessons, in seconds. */
  totalTimes?: number
  teachers: { teacherName: string }[]
  /** What it costs in the activity, in the service’s own spelling. */
  discounTsalePrice: Amount
  /** Of the regular price, in tenths: 8.5 is 85 %. */
  discount: number
  /** The regular price. */
  salePrice: Amount
  /** How many have bought it. */
  useNum?: number
}

/** Some courses that the school sells for less, for a while. */
export interface ActivityTopic {
  activityId: Id
  wapIcon?: string
  /** When it ends. */
  downTime?: string
  productList: ActivityProduct[]
}

export const getActivityTopic = endpoint<ActivityTopic | null>('GET', '/api2/activitytopics/info', {
  reads: { productList: [{ teachers: 'list', discount: 'number' }] },
})
