/*
 * Lists the courses among a member's shop orders, shows one of them, and cancels the order behind
 * it. Orders are turned into course orders, newest first, and each becomes a row whose status and
 * validity text are worked out anew at every request. Detail and cancelling look the wanted one up
 * in that same list, so an orderId that isn't among the member's own is answered with 404.
 */
import { courseRow } from '../../course/courses'
import { lastDay, VALID_DAYS } from '../../course/purchases'
import { same } from '../../fields'
import { toYuan } from '../../money'
import { GRANTED, type Order } from '../../shop/order-record'
import { ordersOf } from '../../shop/orders'
import { cancel, payTexts } from '../../shop/routes/my-orders'
import { ok, pageOf, Refusal, type Routes } from '../../topic'
import { needMember } from '../access'
import { agreementsOf, type Agreement } from '../agreements'
import { courseOrdersIn, type CourseOrder } from '../course-orders'
import type { Member } from '../members'

const UNPAID = 0
const PAID = 1
const CLOSED = 2

/** A page of the list has so many rows, whatever is asked for. */
const PAGE_SIZE = 5

/** Of the shop's orders, the newest first. Cancelled ones are still told of here. */
const courseOrders = (member: Member): CourseOrder[] =>
  [...ordersOf(member).values()]
    .filter(({ deleted }) => !deleted)
    .sort((a, b) => b.id - a.id)
    .flatMap(courseOrdersIn)

function statusOf({ cancelled, refund, paid }: Order): number {
  // Tested before paid, so that a paid order whose refund was granted reads CLOSED and not PAID.
  if (cancelled || refund.status === GRANTED) return CLOSED
  return paid ? PAID : UNPAID
}

const agreementOn = (member: Member, { orderId }: CourseOrder): Agreement | undefined => agreementsOf(member).find((own) => own.orderId === orderId)

/** How long the course can be studied, also anew. */
function validityOf(member: Member, bought: CourseOrder): string {
  const {
    order,
    course: { courseId },
  } = bought
  const status = statusOf(order)
  if (status === CLOSED) return ''
  if (status === UNPAID) return `付款后${VALID_DAYS}天内有效`
  // Paid, but held until its group is complete. The days count from then, so there is no end date
  // to name yet.
  if (order.isHeld) return `成团后${VALID_DAYS}天内有效`
  // The last renewal takes the place of the payment as the start of the count. Without an
  // agreement or a renewal, payTime is used.
  const renewedAt = agreementOn(member, bought)?.papers.renewals.at(-1)
  return `有效期至${lastDay([{ courseId, boughtAt: renewedAt ?? Date.parse(order.payTime) }])}`
}

function rowOf(member: Member, bought: CourseOrder) {
  const { orderId, order, course, price } = bought
  const { courseId, courseName, majorName, icon, primaryPrice } = courseRow(course)
  return {
    orderId,
    status: statusOf(order),
    courseId,
    courseName,
    majorName,
    icon,
    primaryPrice,
    salePrice: toYuan(price),
    validText: validityOf(member, bought),
  }
}

function needed(member: Member, orderId: unknown): CourseOrder {
  const bought = courseOrders(member).find((own) => same(own.orderId, orderId))
  if (!bought) throw new Refusal(404, '订单不存在')
  return bought
}

/** The courses among a member's orders, as the school tells them. */
export const routes: Routes = {
  'GET /api-pro/school/corder/list': (call) => {
    // Left out, it lets every row through; 0, 1 and 2 choose the unpaid, paid and closed ones.
    const { status } = call.data
    const member = needMember(call)
    const rows = courseOrders(member)
      .map((bought) => rowOf(member, bought))
      .filter((row) => status === undefined || same(row.status, status))
    // The caller's data is spread first and pageSize set after it, so a wish for 100 rows is
    // overruled. The total counts the rows of the chosen status before paging: 12 rows give a
    // total of 12 and pages of 5, 5 and 2.
    return ok({ data: pageOf({ ...call, data: { ...call.data, pageSize: PAGE_SIZE } }, rows), total: rows.length })
  },

  'GET /api-pro/school/corder/detail': (call) => {
    const member = needMember(call)
    const bought = needed(member, call.data.orderId)
    const { createTime, payTime, paid, payType } = bought.order
    // An unpaid order has no way of payment to tell, whatever its payType holds.
    return ok({ ...rowOf(member, bought), createTime, payTime, payTypeStr: paid ? payTexts[payType] : '' })
  },

  // Asked again, because its answer was lost, it has been done.
  'POST /consume2/order/escOrder': (call) => {
    const { order } = needed(needMember(call), call.data.orderId)
    // Cancelled orders stay in the list that needed searches, so a repeat still finds its order
    // and skips cancel instead of running it twice.
    if (!order.cancelled) cancel(call, order)
    return ok()
  },
}
