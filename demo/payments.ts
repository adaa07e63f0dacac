import { randomBytes } from 'node:crypto'
import { findSchool } from './catalogue'
import { same } from './fields'
import type { Member } from './members'
import { toYuan } from './money'
import { checkUnpaid, orders, takeNotice, type Order } from './orders'
import { Refusal, remember, type Call } from './topic'

/** The companies behind the wallets. They know what a shop wants to be paid, and tell it when that has happened. */

type School = Pick<Call, 'memory'>

export type Provider = 'wxpay' | 'alipay'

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

const payments = remember('payments', () => [] as Payment[])

export const hasPayment = (call: School, { orderNo }: Order): boolean => payments(call).some((payment) => payment.orderNo === orderNo)

/** An order is paid once: also not again while the shop waits to hear of it. */
export function checkPayable(call: School, order: Order): void {
  checkUnpaid(call, order)
  if (payments(call).some(({ orderNo, state }) => orderNo === order.orderNo && state !== 'open')) {
    throw new Refusal(500, '该订单已付款，正在等待支付结果')
  }
}

export function openPayment(call: School, member: Member, { orderNo, price }: Order, provider: Provider): string {
  const sign = randomBytes(16).toString('hex')
  const token = provider === 'wxpay' ? `wx${sign}` : `out_trade_no=${orderNo}&total_amount=${toYuan(price.due)}&sign=${sign}`
  const school = findSchool(member.orgDeptId)!.fullName
  payments(call).push({ provider, token, orderNo, school, amount: price.due, state: 'open' })
  return token
}

export function neededPayment(call: School, provider: unknown, token: unknown): Payment {
  const payment = payments(call).find((payment) => payment.provider === provider && same(payment.token, token))
  if (!payment) throw new Refusal(404, '支付信息不存在', 404)
  return payment
}

export const dueOf = (call: School, { orderNo, school, amount }: Payment) => {
  checkPayable(call, orders(call).get(orderNo)!)
  return { school, orderNo, amount: toYuan(amount) }
}

export function pay(call: School, payment: Payment, notify: boolean): void {
  checkPayable(call, orders(call).get(payment.orderNo)!)
  payment.state = 'unheard'
  if (notify) tellShop(call, payment)
}

export const unheard = (call: School): Payment[] => payments(call).filter(({ state }) => state === 'unheard')

export function tellShop(call: School, payment: Payment): void {
  const { orderNo, amount, provider } = payment
  takeNotice(call, { orderNo, amount, payType: provider === 'wxpay' ? 'weixin' : 'alipay' })
  payment.state = 'heard'
}
