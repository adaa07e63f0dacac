import { courseRow, findCourse } from '../../course/courses'
import { lastDay, VALID_DAYS } from '../../course/purchases'
import { same } from '../../fields'
import { toYuan } from '../../money'
import { coursesOf, GRANTED, ordersOf, type Order } from '../../shop/orders'
import { cancel, payTexts } from '../../shop/routes/my-orders'
import { ok, pageOf, Refusal, type Routes } from '../../topic'
import { needMember } from '../access'
import { agreementsOf, isOver, type Agreement } from '../agreements'
import type { Member } from '../members'

const UNPAID = 0
const PAID = 1
const CLOSED = 2

/** A page of the list has so many rows, whatever is asked for. */
const PAGE_SIZE = 5

/** The shop's orders that hold a course, the newest first. Cancelled ones are still told of here. */
const courseOrders = (member: Member): Order[] =>
  [...ordersOf(member).values()].filter((order) => !order.deleted && coursesOf(order).length).sort((a, b) => b.id - a.id)

function statusOf({ cancelled, refund, paid }: Order): number {
  if (cancelled || refund.status === GRANTED) return CLOSED
  return paid ? PAID : UNPAID
}

const ofOrder = (member: Member, { orderNo }: Order): Agreement | undefined => agreementsOf(member).find(({ order }) => order.orderNo === orderNo)

/** How long the course can be studied, also anew. */
function validityOf(member: Member, order: Order): string {
  const status = statusOf(order)
  if (status === CLOSED) return ''
  if (status === UNPAID) return `付款后${VALID_DAYS}天内有效`
  const courseId = coursesOf(order)[0]!
  const agreement = ofOrder(member, order)
  const renewedAt = agreement?.course.courseId === courseId ? agreement.papers.renewals.at(-1) : undefined
  return `有效期至${lastDay([{ courseId, boughtAt: renewedAt ?? Date.parse(order.payTime) }])}`
}

function rowOf(member: Member, order: Order) {
  const [courseId] = coursesOf(order)
  const { courseName, majorName, icon, primaryPrice } = courseRow(findCourse(courseId!)!)
  return {
    orderId: order.orderNo, status: statusOf(order), courseId, courseName, majorName, icon, primaryPrice, salePrice: toYuan(order.price.due),
    validText: validityOf(member, order),
  }
}

function agreementOf(member: Member, order: Order) {
  const agreement = ofOrder(member, order)
  if (!agreement) return { agreementStatus: 0 }
  if (agreement.papers.signature) return { agreementStatus: 2, treatyId: agreement.treatyId }
  return { agreementStatus: isOver(agreement) ? 3 : 1 }
}

function needed(member: Member, orderId: unknown): Order {
  const order = courseOrders(member).find(({ orderNo }) => same(orderNo, orderId))
  if (!order) throw new Refusal(500, '订单不存在')
  return order
}

/** The courses among a member's orders, as the school tells them. */
export const routes: Routes = {
  'GET /api-pro/school/corder/list': (call) => {
    const { status } = call.data
    const member = needMember(call)
    const rows = courseOrders(member).map((order) => rowOf(member, order)).filter((row) => status === undefined || same(row.status, status))
    return ok({ data: pageOf({ ...call, data: { ...call.data, pageSize: PAGE_SIZE } }, rows), total: rows.length })
  },

  'GET /api-pro/school/corder/detail': (call) => {
    const member = needMember(call)
    const order = needed(member, call.data.orderId)
    const { createTime, payTime, paid, payType } = order
    return ok({ ...rowOf(member, order), ...agreementOf(member, order), createTime, payTime, payTypeStr: paid ? payTexts[payType] : '' })
  },

  // Asked again, because its answer was lost, it has been done.
  'POST /consume2/order/escOrder': (call) => {
    const order = needed(needMember(call), call.data.orderId)
    if (!order.cancelled) cancel(call, order)
    return ok()
  },
}
