import { randomBytes } from 'node:crypto'
import type { Member } from '../account/members'
import { same } from '../fields'
import { toYuan } from '../money'
import { findSchool } from '../school/catalogue'
import { Refusal, remember, type Call } from '../topic'
import type { Order } from './order-record'

/** The companies behind the wallets. They know what a shop wants to be paid, and whether that has happened. */

type Provider = 'wxpay' | 'alipay'

export interface Payment {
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

export function openPayment(call: Call, member: Member, { orderNo, amount }: Pick<Payment, 'orderNo' | 'amount'>, provider: Provider): string {
  const sign = randomBytes(16).toString('hex')
  const token = provider === 'wxpay' ? `wx${sign}` : `out_trade_no=${orderNo}&total_amount=${toYuan(amount)}&sign=${sign}`
  const school = findSchool(member.orgDeptId)!.fullName
  payments(call).push({ provider, token, orderNo, school, amount, state: 'open' })
  return token
}

/** What a WeChat wallet is called with. */
export const wechatConfig = (token: string) => ({
  appId: 'wx-demo',
  nonceStr: token.slice(-8),
  partnerid: 'demo',
  packages: token,
  paySign: token.slice(2),
  timeStamp: String(Math.floor(Date.now() / 1000)),
})

export function neededPayment(call: Call, provider: unknown, token: unknown): Payment {
  const payment = payments(call).find((payment) => payment.provider === provider && same(payment.token, token))
  if (!payment) throw new Refusal(404, '支付信息不存在', 404)
  return payment
}
