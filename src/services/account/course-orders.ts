import { change, endpoint, innerRows, type Params } from '@/calls'
import { changing } from '@/services/shop/changes'
import type { Id } from '@/utils/ids'

/** A course order was cancelled. */
export const COURSE_ORDERS_CHANGED = 'updateOrderData'

export const ORDER_STATUS = { unpaid: 0, paid: 1, closed: 2 } as const

export const statusTexts: Record<number, string> = { 0: '待付款', 1: '已付款', 2: '已关闭' }

/** The shop's order for a course, as the school tells it. */
export interface CourseOrder {
  orderId: Id
  /** One of `ORDER_STATUS`. */
  status: number
  courseId: Id
  courseName: string
  majorName?: string
  icon?: string
  primaryPrice?: number | string
  salePrice: number | string
  validText?: string
}

export interface CourseOrderInfo extends CourseOrder {
  createTime: string
  payTime?: string
  payTypeStr?: string
}

export const getCourseOrders = innerRows<CourseOrder>('/api-pro/school/corder/list', { status: 'number' })

export const getCourseOrder = endpoint<CourseOrderInfo>('GET', '/api-pro/school/corder/detail', { reads: { status: 'number' }, needed: true })
const escOrder = change('POST', '/consume2/order/escOrder', { repeats: true })

/** It may have been paid meanwhile on another phone: then that is refused, and the page in front shows it as it is. */
export const cancelCourseOrder = (order: Params): Promise<unknown> => changing(escOrder(order))
