import { dateTimeText } from './dates'
import { members, type Member } from './members'
import { giveMembership } from './memberships'
import { neededSku, type Wanted } from './products'
import { giveCourse, hasCourse } from './purchases'
import { Refusal, remember, type Call } from './topic'
import { wallet } from './wallet'

/**
 * What members are about to buy and have ordered. Stock, coupons and points that orders take are reckoned from the orders
 * themselves: an order that is made or changed takes all of them in one step.
 */

export interface Line extends Wanted {
  count: number
}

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

/** In cents. */
export interface Price {
  goods: number
  coupon: number
  /** Paid with points, each worth one cent. */
  points: number
  postage: number
  due: number
}

export interface Order {
  orderNo: string
  userId: number
  lines: Line[]
  price: Price
  /** 0 without one. */
  couponId: number
  delivery: { shippingType: number; realName: string; userPhone: string; userAddress: string; storeId: number }
  mark: string
  payType: string
  createTime: string
  payTime: string
  paid: boolean
}

export const preOrders = remember('pre-orders', () => new Map<string, PreOrder>())
export const orders = remember('orders', () => new Map<string, Order>())

export const newNumber = (call: Call): string =>
  dateTimeText(new Date()).replace(/\D/g, '') + String(preOrders(call).size + orders(call).size + 1).padStart(6, '0')

export function neededPreOrder(call: Call, member: Member): PreOrder {
  const preOrder = preOrders(call).get(String(call.data.preOrderNo))
  if (preOrder?.userId !== member.userId) throw new Refusal(500, '预下单订单不存在')
  return preOrder
}

export function neededOrder(call: Call, member: Member, orderNo: unknown): Order {
  const order = orders(call).get(String(orderNo))
  if (order?.userId !== member.userId) throw new Refusal(500, '订单不存在')
  return order
}

/** A pre-order that is priced or ordered once more may count on what its own order has taken. */
const others = (call: Call, own?: string): Order[] => [...orders(call).values()].filter(({ orderNo }) => orderNo !== own)

const ordered = (call: Call, sku: number, own?: string): number =>
  others(call, own).flatMap(({ lines }) => lines).reduce((sum, { skuId, count }) => sum + (skuId === sku ? count : 0), 0)

export const stockLeft = (call: Call, { id, stock }: { id: number; stock: number }, own?: string): number =>
  stock - ordered(call, id, own)

export const pointsLeft = (call: Call, member: Member, own?: string): number =>
  others(call, own).reduce((sum, { userId, price }) => sum - (userId === member.userId ? price.points : 0), wallet(member).points)

export const isCouponTaken = (call: Call, member: Member, id: number, own?: string): boolean =>
  others(call, own).some(({ userId, couponId }) => userId === member.userId && couponId === id)

/** Refuses what can't be bought: a SKU of another product, more than there is, and a course that the member has. */
export function checkLine(call: Call, member: Member, line: Line, own?: string): void {
  const { count } = line
  const sku = neededSku(line)
  const { relevanceCourseId: courseId } = sku
  if (!Number.isInteger(count) || count < 1) throw new Refusal(500, '商品数量不正确')
  if (courseId && hasCourse(member, courseId)) throw new Refusal(500, '您已拥有该课程')
  if (courseId && count > 1) throw new Refusal(500, '每门课程限购一份')
  if (count > stockLeft(call, sku, own)) throw new Refusal(500, '商品库存不足')
}

export const coursesOf = ({ lines }: Pick<Order, 'lines'>): number[] => lines.flatMap((line) => neededSku(line).relevanceCourseId ?? [])

/** Whether another order has brought its member a course of this one meanwhile. */
export const isOwned = (call: Call, order: Order): boolean =>
  coursesOf(order).some((id) => hasCourse(members(call).get(order.userId)!, id))

function settle(call: Call, order: Order, payType: string): void {
  Object.assign(order, { payType, paid: true, payTime: dateTimeText(new Date()) })
  const member = members(call).get(order.userId)!
  for (const courseId of coursesOf(order)) giveCourse(member, courseId)
  for (const { skuId } of order.lines) giveMembership(member, skuId)
}

export function payFromBalance(call: Call, member: Member, order: Order): void {
  const own = wallet(member)
  if (own.balance < order.price.due) throw new Refusal(500, '余额不足')
  own.balance -= order.price.due
  settle(call, order, 'yue')
}

interface Notice {
  orderNo: string
  payType: string
  /** In cents. */
  amount: number
}

/** The payment provider says that an order was paid. It says so until it is heard, so only the first time counts. */
export function takeNotice(call: Call, { orderNo, payType, amount }: Notice): void {
  const order = orders(call).get(orderNo)
  if (order && !order.paid && order.price.due === amount) settle(call, order, payType)
}
