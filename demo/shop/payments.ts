import { randomBytes } from 'node:crypto'
import type { Member } from '../account/members'
import { same } from '../fields'
import { toYuan } from '../money'
import { findTierItem } from '../question/membership-tiers'
import { findSchool } from '../school/catalogue'
import { Refusal, remember, type Call } from '../topic'
import { groupObstacle } from './groups'
import type { Line } from './lines'
import { buyerOf, coursesOf, findOrder, isOwned, ordersOf, type Order } from './orders'
import { credit, recharges } from './recharges'
import { takeNotice } from './settling'

/** The companies behind the wallets. They know what a shop wants to be paid, and tell it when that has happened. */

type Provider = 'wxpay' | 'alipay'

interface Payment {
  provider: Provider
  /** What the wallet is called with. */
  token: string
  orderNo: string
  /** In cents. */
  amount: number
  school: string
  /** Paid, and whether the shop has heard of it. */
  state: 'open' | 'unheard' | 'heard'
}

/** The ways to pay that a member's school takes. */
export const paySwitches = ({ orgDeptId }: Member) => ({
  payWeixinOpen: findSchool(orgDeptId)?.withoutWechatPay ? '0' : '1',
  yuePayStatus: '1',
  aliPayStatus: '1',
})

const payments = remember('payments', () => [] as Payment[])

export const unheard = (call: Call): Payment[] => payments(call).filter(({ state }) => state === 'unheard')

export const hasPayment = (call: Call, { orderNo }: Order): boolean => payments(call).some((payment) => payment.orderNo === orderNo)

/** Paid, but the shop hasn't heard of it. */
export const isAwaited = (call: Call, { orderNo }: Pick<Order, 'orderNo'>): boolean => unheard(call).some((payment) => payment.orderNo === orderNo)

/** What the shop still waits to hear that this member has paid. */
const awaitedLines = (call: Call, userId: number): Line[] =>
  unheard(call).flatMap(({ orderNo }) => findOrder(call, orderNo) ?? []).filter((order) => order.userId === userId).flatMap(({ lines }) => lines)

/**
 * Why a member can't buy a course, or a place in a group, once more: the shop still waits to hear that it was paid, or the course
 * waits for its group to be full.
 */
export function repeatObstacle(call: Call, { userId, lines }: Pick<Order, 'userId' | 'lines'>): string | undefined {
  const isIn = (others: Line[]): boolean => coursesOf({ lines }).some((id) => coursesOf({ lines: others }).includes(id))
  const awaited = awaitedLines(call, userId)
  if (isIn(awaited)) return '该课程已付款，正在等待支付结果'
  const groupId = lines[0]?.activity?.groupId
  if (groupId && awaited.some(({ activity }) => activity?.groupId === groupId)) return '该拼团已付款，正在等待支付结果'
  const held = [...ordersOf(buyerOf(call, { userId })).values()].filter(({ isHeld }) => isHeld)
  return isIn(held.flatMap((order) => order.lines)) ? '该课程正在拼团，成团后即可学习' : undefined
}

/** The same of a membership, also for another period. */
export function membershipObstacle(call: Call, { userId, lines }: Pick<Order, 'userId' | 'lines'>): string | undefined {
  const coverOf = ({ productId, skuId }: Line): string[] => findTierItem(skuId)?.subjects.map((subjectId) => `${productId}-${subjectId}`) ?? []
  const awaited = awaitedLines(call, userId).flatMap(coverOf)
  return lines.flatMap(coverOf).some((cover) => awaited.includes(cover)) ? '该会员已付款，正在等待支付结果，请勿重复购买' : undefined
}

/** Why nobody can pay for an order or a recharge, or not again: also not while the shop still waits to hear of the payment. */
export function obstacle(call: Call, { orderNo }: Pick<Order, 'orderNo'>): string | undefined {
  const recharge = recharges(call).get(orderNo)
  if (recharge) return recharge.isPaid || isAwaited(call, { orderNo }) ? '该充值已支付' : undefined
  const order = findOrder(call, orderNo)!
  if (order.cancelled) return '该订单已取消'
  if (order.paid) return '该订单已支付'
  if (isAwaited(call, order)) return '该订单已付款，正在等待支付结果'
  if (isOwned(call, order)) return '您已拥有该课程'
  return repeatObstacle(call, order) ?? membershipObstacle(call, order) ?? groupObstacle(call, buyerOf(call, order), order)
}

export function openPayment(call: Call, member: Member, { orderNo, amount }: Pick<Payment, 'orderNo' | 'amount'>, provider: Provider): string {
  const sign = randomBytes(16).toString('hex')
  const token = provider === 'wxpay' ? `wx${sign}` : `out_trade_no=${orderNo}&total_amount=${toYuan(amount)}&sign=${sign}`
  const school = findSchool(member.orgDeptId)!.fullName
  payments(call).push({ provider, token, orderNo, school, amount, state: 'open' })
  return token
}

/** What a WeChat wallet is called with. */
export const wechatConfig = (token: string) => ({
  appId: 'wx-demo', nonceStr: token.slice(-8), partnerid: 'demo', packages: token, paySign: token.slice(2),
  timeStamp: String(Math.floor(Date.now() / 1000)),
})

export function neededPayment(call: Call, provider: unknown, token: unknown): Payment {
  const payment = payments(call).find((payment) => payment.provider === provider && same(payment.token, token))
  if (!payment) throw new Refusal(404, '支付信息不存在', 404)
  return payment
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
