import { isOnIphone } from '../account/access'
import { rememberOfMember, type Member } from '../account/members'
import type { Person } from '../data/members'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents, toYuan } from '../money'
import type { Call } from '../topic'
import { formerOrders } from './former-orders'
import { GRANTED, type PurseName } from './order-record'

/** A change of the balance, or of points or experience: what has come in, or gone out below 0. */
export interface Booking {
  title: string
  time: string
  /** Of money: in cents. */
  amount: number
}

export const RECHARGED = '余额充值'
export const COINS_BOUGHT = '充值学币'
export const BOUGHT = '购买商品'
export const REFUNDED = '商品退款'
export const TRANSFERRED = '佣金转入'

export const bookingRecord = ({ title, time, amount }: Booking) => ({ title, add_time: time, pm: amount > 0, number: toYuan(Math.abs(amount)) })

export const bookingOf = (title: string, amount: number): Booking => ({ title, amount, time: dateTimeText(new Date()) })

export const sumOf = (bookings: Booking[]): number => bookings.reduce((sum, { amount }) => sum + amount, 0)

/** The newest first; they begin with one that brings them to that sum. */
export function withFirst(sum: number, bookings: Booking[], title: string): Booking[] {
  const amount = sum - sumOf(bookings)
  const first = amount ? [{ title, time: dateTimeText(daysFromNow(-90, '12:00')), amount }] : []
  return [...bookings, ...first].sort((a, b) => b.time.localeCompare(a.time))
}

function formerBill(person: Partial<Person>, userId: number): Booking[] {
  const paid = [...formerOrders(person, userId).values()].filter(({ payType }) => payType === 'yue')
  const bookings = [
    ...(person.bill ?? []).map(({ ago, title, amount }, index): Booking => {
      const clock = `${18 - (index % 6)}:30`
      return { title, amount: toCents(amount), time: dateTimeText(daysFromNow(-ago, clock)) }
    }),
    ...paid.filter(({ refund }) => refund.status === GRANTED).map(({ payTime, price }): Booking => ({ title: REFUNDED, time: payTime, amount: price.due })),
    ...paid.map(({ payTime, price }): Booking => ({ title: BOUGHT, time: payTime, amount: -price.due })),
  ]
  return withFirst(toCents(person.balance), bookings, RECHARGED)
}

interface Purse {
  /** In cents. */
  balance: number
  bill: Booking[]
}

/** What a member can pay with: two purses. */
export const wallet = rememberOfMember('wallet', (person, userId) => ({
  money: { balance: toCents(person.balance), bill: formerBill(person, userId) } as Purse,
  coins: { balance: 0, bill: [] } as Purse,
  canRecharge: !person.withoutRecharge,
}))

/** The one that the caller's phone sees and spends. */
export const purseOn = (call: Call): PurseName => (isOnIphone(call) ? 'coins' : 'money')

export const purseOf = (call: Call, member: Member): Purse => wallet(member)[purseOn(call)]

/** A balance changes in no other way. */
export function book(member: Member, purse: PurseName, title: string, amount: number): void {
  const own = wallet(member)[purse]
  own.balance += amount
  own.bill.unshift(bookingOf(title, amount))
}
