import type { Member } from '../account/members'
import { findCourse, hasBegun } from '../course/courses'
import { opens, owns } from '../course/lessons'
import { findTierItem } from '../question/membership-tiers'
import { isCovered } from '../question/memberships'
import { Refusal, type Call } from '../topic'
import { groupObstacle } from './groups'
import type { Line } from './lines'
import type { Order } from './order-record'
import { buyerOf, coursesOf, findOrder, ordersOf, stockLeft } from './orders'
import { isAwaited } from './payments'
import { neededSku } from './products'
import { recharges } from './recharges'

/** Why somebody can't buy something, or not once more. Whatever sells, gives away or lays aside asks here. */

/** Of a member's other orders those that are paid for, while the shop still waits to hear of it. `own`: the number of the one that asks. */
const awaited = (call: Call, member: Member, own?: string): Order[] =>
  [...ordersOf(member).values()].filter((order) => order.orderNo !== own && isAwaited(call, order))

/** They have the course already, also with a package, or soon will; or it is too late for it. */
export function courseObstacle(call: Call, member: Member, courseId: number, own?: string): string | undefined {
  const course = findCourse(courseId)!
  if (owns(member, course)) return '您已拥有该课程'
  if (hasBegun(course)) return '讲座已经开始，不能再预约'
  const brings = (order: Order): boolean => coursesOf(order).some((id) => opens(findCourse(id)!, course))
  if (awaited(call, member, own).some(brings)) return '该课程已付款，正在等待支付结果'
  return [...ordersOf(member).values()].some((order) => order.isHeld && brings(order)) ? '该课程正在拼团，成团后即可学习' : undefined
}

/** A membership that opens more for the same subjects makes it useless. The same one is renewed, but not while the first payment is awaited. */
function membershipObstacle(call: Call, member: Member, { skuId }: Line, own?: string): string | undefined {
  const item = findTierItem(skuId)
  if (!item) return undefined
  if (isCovered(member, item)) return '您的会员已包含所选科目，无需重复购买'
  const others = awaited(call, member, own).flatMap(({ lines }) => lines.flatMap((line) => findTierItem(line.skuId) ?? []))
  const isSame = others.some(({ tier, subjects }) => tier.id === item.tier.id && subjects.some((id) => item.subjects.includes(id)))
  return isSame ? '该会员已付款，正在等待支付结果，请勿重复购买' : undefined
}

/** Whatever it costs, and however many there are. */
export function lineObstacle(call: Call, member: Member, line: Line, own?: string): string | undefined {
  const [courseId] = coursesOf({ lines: [line] })
  const reason = courseId ? courseObstacle(call, member, courseId, own) : membershipObstacle(call, member, line, own)
  const groupId = line.activity?.groupId
  const isJoining = groupId && awaited(call, member, own).some(({ lines }) => lines.some(({ activity }) => activity?.groupId === groupId))
  return reason ?? (isJoining ? '该拼团已付款，正在等待支付结果' : undefined)
}

/** Refuses what can't be bought: a SKU of another product, more than there is, and what the member has. */
export function checkLine(call: Call, member: Member, line: Line, own?: string): void {
  const { count } = line
  const sku = neededSku(line)
  if (!Number.isInteger(count) || count < 1) throw new Refusal(500, '商品数量不正确')
  const reason = lineObstacle(call, member, line, own)
  if (reason) throw new Refusal(500, reason)
  if (sku.relevanceCourseId && count > 1) throw new Refusal(500, '每门课程限购一份')
  if (count > stockLeft(call, sku, own)) throw new Refusal(500, '商品库存不足')
}

/** Why nobody can pay for an order or a recharge, or not again: also not while the shop still waits to hear of the payment. */
export function obstacle(call: Call, { orderNo }: Pick<Order, 'orderNo'>): string | undefined {
  const recharge = recharges(call).get(orderNo)
  if (recharge && buyerOf(call, recharge).isGone) return '该账号已注销'
  if (recharge) return recharge.isPaid || isAwaited(call, { orderNo }) ? '该充值已支付' : undefined
  const order = findOrder(call, orderNo)!
  if (order.cancelled) return '该订单已取消'
  if (order.paid) return '该订单已支付'
  if (isAwaited(call, order)) return '该订单已付款，正在等待支付结果'
  const member = buyerOf(call, order)
  const reasons = order.lines.map((line) => lineObstacle(call, member, line, orderNo))
  return reasons.find(Boolean) ?? groupObstacle(call, member, order)
}
