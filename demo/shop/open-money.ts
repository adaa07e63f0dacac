/*
 * Looks through a member's withdrawals, orders and payments and answers with a message about the
 * first kind that is still unsettled.
 */
import type { Member } from '../account/members'
import type { Call } from '../topic'
import { ASKED } from './order-record'
import { ordersOf } from './orders'
import { unheard } from './payments'
import { recharges } from './recharges'
import { ASKED as TO_PAY, withdrawals } from './withdrawals'

/** Money of a member that is on its way: it would reach nobody. Undefined when there is none. */
export function openMoney(call: Call, member: Member): string | undefined {
  const orders = [...ordersOf(member).values()]
  // A payment carries no user, only an order number, so it is matched against the member's orders
  // and, failing that, against the recharges.
  const isOwn = ({ orderNo }: { orderNo: string }): boolean => ordersOf(member).has(orderNo) || recharges(call).get(orderNo)?.userId === member.userId
  const open: [boolean, string][] = [
    [withdrawals(member).some(({ status }) => status === TO_PAY), '您的佣金提现正在处理'],
    [orders.some(({ refund }) => refund.status === ASKED), '您的退款正在处理'],
    [unheard(call).some(isOwn), '您有一笔付款正在确认'],
    [orders.some(({ isHeld }) => isHeld), '您参加的拼团还没有结束'],
  ]
  // The list's order is its priority: a pending withdrawal hides a pending refund.
  return open.find(([isOpen]) => isOpen)?.[1]
}
