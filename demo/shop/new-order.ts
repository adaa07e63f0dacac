/*
 * Builds the record of an order that isn't paid yet. A new one takes its id from the number of
 * orders the member has: user 12 with four gets 12005. If no line passes `isSent`, the order is
 * `fictitious` from the start.
 */
import type { Member } from '../account/members'
import { dateTimeText } from '../dates'
import { lineRecords } from './lines'
import { WAITING, type Order } from './order-record'
import { ordersOf } from './orders'
import { isSent } from './pricing'

/**
 * What the caller decides; the rest is derived or starts empty.
 */
type Given = Pick<Order, 'orderNo' | 'lines' | 'price' | 'couponId' | 'delivery' | 'mark' | 'payType'>

/** An order as it begins, whatever is bought; one that is made again keeps its place among the others. */
export const freshOrder = (member: Member, given: Given, former?: Order): Order => ({
  ...given,
  id: former?.id ?? member.userId * 1000 + ordersOf(member).size + 1,
  userId: member.userId,
  items: lineRecords(member, given.lines),
  reviewed: given.lines.map(() => false),
  deliveryType: given.lines.some(isSent) ? '' : 'fictitious',
  deliveryName: '',
  deliveryId: '',
  sentTime: '',
  arrivedTime: '',
  createTime: dateTimeText(new Date()),
  payTime: '',
  paid: false,
  status: WAITING,
  refund: { status: 0, reason: '', explanation: '', pictures: [], refusal: '', refusedAt: null },
  cancelled: false,
  deleted: false,
})
