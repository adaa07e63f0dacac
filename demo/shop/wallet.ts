import { rememberOfMember, type Member } from '../account/members'
import type { Person } from '../data/members'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents } from '../money'
import { formerOrders } from './former-orders'

/** A change of the balance, or of points or experience: what has come in, or gone out below 0. */
export interface Booking {
  title: string
  time: string
  /** Of money: in cents. */
  amount: number
}

export const RECHARGED = '余额充值'
export const BOUGHT = '购买商品'
export const REFUNDED = '商品退款'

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
    ...paid.filter(({ refund }) => refund.status === 2).map(({ payTime, price }): Booking => ({ title: REFUNDED, time: payTime, amount: price.due })),
    ...paid.map(({ payTime, price }): Booking => ({ title: BOUGHT, time: payTime, amount: -price.due })),
  ]
  return withFirst(toCents(person.balance), bookings, RECHARGED)
}

/** What a member can pay with, in cents. */
export const wallet = rememberOfMember('wallet', (person, userId) => ({
  balance: toCents(person.balance),
  commission: toCents(person.commission),
  canRecharge: !person.withoutRecharge,
  bill: formerBill(person, userId),
}))

/** The balance changes in no other way. */
export function book(member: Member, title: string, amount: number): void {
  const own = wallet(member)
  own.balance += amount
  own.bill.unshift(bookingOf(title, amount))
}
