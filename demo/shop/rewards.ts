import { rememberOfMember, type Member } from '../account/members'
import type { Person } from '../data/members'
import { levels, SIGN_EXPERIENCE, signDays } from '../data/rewards'
import { dateTimeText, dayText, daysFromNow } from '../dates'
import { formerOrders } from './former-orders'
import { GRANTED, type Order } from './order-record'
import { bookingOf, BOUGHT, REFUNDED, sumOf, withFirst, type Booking } from './wallet'

/** What members have for studying and buying: points, each worth one cent, and the experience that their level follows from. */

const SIGNED = '每日签到'

const placeIn = (run: number): number => run && ((run - 1) % signDays.length) + 1

/** A whole point of experience for each yuan. */
const experienceFor = ({ price }: Order): number => Math.floor(price.due / 100)

const formerSigns = ({ signIns = 0 }: Partial<Person>): Booking[] =>
  Array.from({ length: signIns }, (_, index) => ({
    title: SIGNED,
    time: dateTimeText(daysFromNow(-1 - index, '07:40')),
    amount: signDays[placeIn(signIns - index) - 1]!,
  }))

/** What earlier orders have changed. */
const formerBuys = (person: Partial<Person>, userId: number, amountOf: (order: Order) => number): Booking[] =>
  [...formerOrders(person, userId).values()]
    .filter((order) => order.paid && amountOf(order))
    .flatMap((order) => {
      const bought = { title: BOUGHT, time: order.payTime, amount: amountOf(order) }
      return order.refund.status === GRANTED ? [{ ...bought, title: REFUNDED, amount: -bought.amount }, bought] : [bought]
    })

/** The newest first, as all of these. */
export const points = rememberOfMember('points', (person, userId) => {
  const known = [...formerSigns(person), ...formerBuys(person, userId, ({ price }) => -price.points)]
  return withFirst(person.points ?? sumOf(known), known, '新人礼包')
})

export const experience = rememberOfMember('experience', (person, userId) => {
  const known = [...formerSigns(person).map((sign) => ({ ...sign, amount: SIGN_EXPERIENCE })), ...formerBuys(person, userId, experienceFor)]
  return withFirst(sumOf(known) + (person.experience ?? 0), known, BOUGHT)
})

/** Points and experience change in no other way. */
export function reward(member: Member, title: string, gained: { points?: number; experience?: number }): void {
  if (gained.points) points(member).unshift(bookingOf(title, gained.points))
  if (gained.experience) experience(member).unshift(bookingOf(title, gained.experience))
}

/** `sign`: 1 once it is paid, -1 when the money goes back. */
export const rewardOrder = (member: Member, order: Order, sign: 1 | -1): void =>
  reward(member, sign > 0 ? BOUGHT : REFUNDED, { points: -sign * order.price.points - (order.taskPoints ?? 0), experience: sign * experienceFor(order) })

export const levelOf = (member: Member): number => levels.filter((level) => level.experience <= sumOf(experience(member))).length

export const signsOf = (member: Member): Booking[] => points(member).filter(({ title }) => title === SIGNED)

const isOfDay = (sign: Booking | undefined, ago: number): boolean => Boolean(sign?.time.startsWith(dayText(daysFromNow(-ago))))

export const hasSigned = (member: Member): boolean => isOfDay(signsOf(member)[0], 0)

/** The day of the cycle that was signed last; 0 when the next one begins it. */
export function signPlace(member: Member): number {
  const signs = signsOf(member)
  const last = hasSigned(member) ? 0 : 1
  const missed = signs.findIndex((sign, index) => !isOfDay(sign, last + index))
  return placeIn(missed < 0 ? signs.length : missed)
}

/** Once a day. Returns what the day has brought. */
export function signToday(member: Member): number {
  if (!hasSigned(member)) reward(member, SIGNED, { points: signDays[signPlace(member) % signDays.length], experience: SIGN_EXPERIENCE })
  return signsOf(member)[0]!.amount
}
