import { findCourse } from '../course/courses'
import type { Purchase } from '../course/purchases'
import type { Course } from '../data/courses'
import { dayText } from '../dates'
import { partOf } from '../shop/order-parts'
import type { Order } from '../shop/order-record'
import { boughtOrders, coursesOf } from '../shop/orders'
import type { Member } from './members'

/** A course of a shop's order, as the school knows it: with a number and a price of its own. */
export interface CourseOrder {
  orderId: string
  order: Order
  course: Course
  /** Paid or to be paid, in cents. */
  price: number
}

/** The first has the order's own number; the shop knows them all by it. */
export const courseOrdersIn = (order: Order): CourseOrder[] =>
  coursesOf(order).map((courseId, place) => ({
    order,
    orderId: order.orderNo + (place ? `-${place + 1}` : ''),
    course: findCourse(courseId)!,
    price: partOf(order, (line) => coursesOf({ lines: [line] }).includes(courseId)).price.due,
  }))

/** What a member has paid for a course, in cents. Undefined when it has come to them without an order. */
export const paidFor = (member: Member, { courseId, boughtAt }: Purchase): number | undefined =>
  boughtOrders(member)
    .filter(({ payTime }) => payTime.slice(0, 10) <= dayText(new Date(boughtAt)))
    .flatMap(courseOrdersIn)
    .findLast(({ course }) => course.courseId === courseId)?.price
