import { dateTimeText } from './dates'
import { rememberOfMember, type Member } from './members'
import { toCents } from './money'

/** A change of the balance: money that has come in, or gone out below 0. */
export interface Booking {
  title: string
  time: string
  /** In cents. */
  amount: number
}

/** What a member can pay with: the balance in cents, and points, each worth one. The newest booking comes first. */
export const wallet = rememberOfMember('wallet', ({ balance = 0, points = 0 }) => ({
  balance: toCents(balance), points, bill: [] as Booking[],
}))

/** The balance changes in no other way. */
export function book(member: Member, title: string, amount: number): void {
  const own = wallet(member)
  own.balance += amount
  own.bill.unshift({ title, amount, time: dateTimeText(new Date()) })
}
