import { rememberOfMember, type Member } from '../account/members'
import type { Person } from '../data/members'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents } from '../money'
import { formerOrders } from './former-orders'

/** A change of the balance: money that has come in, or gone out below 0. */
export interface Booking {
  title: string
  time: string
  /** In cents. */
  amount: number
}

export const RECHARGED = '余额充值'
export const BOUGHT = '购买商品'
export const REFUNDED = '商品退款'
export const TRANSFERRED = '佣金转入'

/** The newest first; it begins with a recharge that makes the balance what it is. */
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
  const first = toCents(person.balance) - bookings.reduce((sum, { amount }) => sum + amount, 0)
  if (first) bookings.push({ title: RECHARGED, time: dateTimeText(daysFromNow(-90, '12:00')), amount: first })
  return bookings.sort((a, b) => b.time.localeCompare(a.time))
}

/** What a member can pay with: the balance in cents, and points, each worth one. */
export const wallet = rememberOfMember('wallet', (person, userId) => ({
  balance: toCents(person.balance),
  points: person.points ?? 0,
  canRecharge: !person.withoutRecharge,
  bill: formerBill(person, userId),
}))

/** The balance changes in no other way. */
export function book(member: Member, title: string, amount: number): void {
  const own = wallet(member)
  own.balance += amount
  own.bill.unshift({ title, amount, time: dateTimeText(new Date()) })
}
