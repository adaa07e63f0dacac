import { members, rememberOfMember, type Member } from '../account/members'
import { giveCourse } from '../course/purchases'
import { dateTimeText } from '../dates'
import { giveMembership } from '../question/memberships'
import { Refusal, remember, type Call } from '../topic'
import { formerOrders } from './former-orders'
import type { Line } from './lines'
import { ARRIVED, DONE, GRANTED, WAITING, type Order } from './order-record'
import { neededProduct, neededSku } from './products'
import { points, rewardOrder } from './rewards'
import { book, REFUNDED, sumOf } from './wallet'

/**
 * What members are about to buy and have ordered. Stock and coupons that orders take, and points until they are paid, are
 * reckoned from the orders themselves: an order that is made, changed or given back takes or returns all of them in one step.
 */

export interface PreOrder {
  preOrderNo: string
  userId: number
  lines: Line[]
  /** Lines of the cart that it comes from. */
  cartIds: number[]
  /** That the member was last told to be taking off the price. */
  points?: number
  /** Set once it has become an order. */
  orderNo?: string
}

export const preOrders = remember('pre-orders', () => new Map<string, PreOrder>())

/** By their numbers. */
export const ordersOf = rememberOfMember('orders', (person, userId) => formerOrders(person, userId))

export const allOrders = (call: Pick<Call, 'memory'>): Order[] => [...members(call).values()].flatMap((member) => [...ordersOf(member).values()])

export const findOrder = (call: Pick<Call, 'memory'>, orderNo: string): Order | undefined => allOrders(call).find((order) => order.orderNo === orderNo)

export function neededPreOrder(call: Call, member: Member): PreOrder {
  const preOrder = preOrders(call).get(String(call.data.preOrderNo))
  if (preOrder?.userId !== member.userId) throw new Refusal(500, '预下单订单不存在')
  return preOrder
}

/** The member's own, the newest first, without those that they have cancelled or deleted. */
export const shownOrders = (member: Member): Order[] =>
  [...ordersOf(member).values()].filter(({ cancelled, deleted }) => !cancelled && !deleted).sort((a, b) => b.id - a.id)

/** Also by the number of one of its courses, which begins with its own. */
export function neededOrder(member: Member, orderNo: unknown): Order {
  const order = shownOrders(member).find((order) => order.orderNo === String(orderNo).split('-')[0])
  if (!order) throw new Refusal(500, '订单不存在')
  return order
}

/** Those that a member has paid for good, also such as they don't want to see any more. Who waits for their group may still leave it. */
export const boughtOrders = (member: Member): Order[] =>
  [...ordersOf(member).values()].filter(({ paid, refund, isHeld }) => paid && !isHeld && refund.status !== GRANTED)

/** In cents. */
export const spentBy = (member: Member): number => boughtOrders(member).reduce((sum, { price }) => sum + price.due, 0)

/** Those that hold what they have taken. A pre-order that is priced or ordered once more may count on what its own order has. */
const others = (orders: Iterable<Order>, own?: string): Order[] =>
  [...orders].filter(({ orderNo, cancelled, refund }) => orderNo !== own && !cancelled && refund.status !== GRANTED)

export const ordered = (call: Pick<Call, 'memory'>, fits: (line: Line) => boolean, own?: string): number =>
  others(allOrders(call), own)
    .filter(({ former }) => !former)
    .flatMap(({ lines }) => lines)
    .reduce((sum, line) => sum + (fits(line) ? line.count : 0), 0)

export const stockLeft = (call: Pick<Call, 'memory'>, { id, stock }: { id: number; stock: number }, own?: string): number =>
  stock - ordered(call, ({ skuId }) => skuId === id, own)

/** Those in orders that wait to be paid. */
export const frozenPoints = (member: Member, own?: string): number =>
  others(ordersOf(member).values(), own).reduce((sum, { paid, price }) => sum + (paid ? 0 : price.points), 0)

export const pointsLeft = (member: Member, own?: string): number => sumOf(points(member)) - frozenPoints(member, own)

export const isCouponTaken = (member: Member, id: number, own?: string): boolean =>
  others(ordersOf(member).values(), own).some(({ couponId }) => couponId === id)

export const coursesOf = ({ lines }: Pick<Order, 'lines'>): number[] => lines.flatMap((line) => neededSku(line).relevanceCourseId ?? [])

export const buyerOf = (call: Pick<Call, 'memory'>, { userId }: Pick<Order, 'userId'>): Member => members(call).get(userId)!

/** Nobody reviews a membership. */
export function statusOnceDelivered({ deliveryType, lines }: Order): Order['status'] {
  if (deliveryType !== 'fictitious') return WAITING
  return lines.every(({ productId }) => neededProduct(productId).kind === 'membership') ? DONE : ARRIVED
}

/** Its buyer gets what needs no parcel; the rest can be sent. */
export function deliver(call: Call, order: Order): void {
  Object.assign(order, { status: statusOnceDelivered(order), isHeld: false })
  const member = buyerOf(call, order)
  for (const courseId of coursesOf(order)) giveCourse(member, courseId)
  // Several pieces of a membership follow one another.
  for (const { skuId, count } of order.lines) for (let piece = 0; piece < count; piece++) giveMembership(member, skuId)
}

/** The wallets' providers return what they have taken; only the balance is ours. Without a `reason` it is the buyer's own. */
export function giveBack(call: Call, order: Order, reason = order.refund.reason): void {
  const { refund, payType, purse = 'money', price } = order
  if (refund.status === GRANTED) return
  Object.assign(refund, { status: GRANTED, reason, grantedAt: dateTimeText(new Date()) })
  order.isHeld = false
  const buyer = buyerOf(call, order)
  if (payType === 'yue' && price.due) book(buyer, purse, REFUNDED, price.due)
  rewardOrder(buyer, order, -1)
}
