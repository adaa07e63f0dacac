import type { Member } from '../account/members'
import { dateTimeText } from '../dates'
import { toYuan } from '../money'
import { Refusal, type Call } from '../topic'
import { endAfter, findGroup, groupIdOf, groupObstacle } from './groups'
import { obstacle } from './obstacles'
import type { Order } from './order-record'
import { buyerOf, deliver, findOrder, giveBack } from './orders'
import type { Payment } from './payments'
import { finishSeenTasks } from './points-tasks'
import { credit, recharges } from './recharges'
import { rewardOrder } from './rewards'
import { book, BOUGHT, purseOf, purseOn } from './wallet'

/** How orders and recharges are paid, and what that brings about. */

function settle(call: Call, order: Order, payType: string): void {
  const late = groupObstacle(call, buyerOf(call, order), order)
  const group = groupIdOf(order)
  Object.assign(order, { payType, paid: true, payTime: dateTimeText(new Date()), isHeld: Boolean(group) })
  rewardOrder(buyerOf(call, order), order, 1)
  if (late) giveBack(call, order, late)
  // It may be full now. Once its time is over the money goes back, whether anybody looks at it or not.
  else if (group) {
    findGroup(call, group)
    if (group === order.id) setTimeout(() => findGroup(call, group), endAfter(order.payTime) - Date.now()).unref()
  } else deliver(call, order)
  finishSeenTasks(buyerOf(call, order))
}

export function payFromBalance(call: Call, member: Member, order: Order): void {
  const { due } = order.price
  if (purseOf(call, member).balance < due) throw new Refusal(500, '余额不足')
  order.purse = purseOn(call)
  if (due) book(member, order.purse, BOUGHT, -due)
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
  const order = findOrder(call, orderNo)
  if (order && !order.paid && order.price.due === amount) settle(call, order, payType)
}

function checkOpen(call: Call, payment: Payment): void {
  const reason = obstacle(call, payment)
  if (reason) throw new Refusal(409, reason, 409)
}

export function dueOf(call: Call, payment: Payment) {
  checkOpen(call, payment)
  const { school, orderNo, amount } = payment
  return { school, orderNo, amount: toYuan(amount) }
}

/** By a wallet. Without `notify` the shop isn't told yet. */
export function pay(call: Call, payment: Payment, notify: boolean): void {
  checkOpen(call, payment)
  payment.state = 'unheard'
  if (notify) tellShop(call, payment)
}

export function tellShop(call: Call, payment: Payment): void {
  const { orderNo, amount, provider } = payment
  const recharge = recharges(call).get(orderNo)
  if (recharge) credit(call, recharge)
  else takeNotice(call, { orderNo, amount, payType: provider === 'wxpay' ? 'weixin' : 'alipay' })
  payment.state = 'heard'
}
