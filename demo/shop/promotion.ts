import { avatarOf, members, rememberOfMember, type Member } from '../account/members'
import { nameAt } from '../data/nicknames'
import type { Friend } from '../data/promotion'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents } from '../money'
import { spread } from '../spread'
import type { Call } from '../topic'
import { GRANTED } from './order-record'
import { ordersOf } from './orders'
import { sumOf, TRANSFERRED, wallet, type Booking } from './wallet'
import { REFUSED, withdrawals } from './withdrawals'

/** Who has brought whom to the school, and what it earns them. All of it follows from the orders of those people. */

/** Of what the people pay for their goods whom a member has brought themselves. */
const SHARE = 0.1

/** In cents, as the price. */
export const commissionOn = (price: number): number => Math.round(price * SHARE)

export interface PromotedOrder {
  orderNo: string
  /** When it was ordered. */
  time: string
  paidAt: string
  /** In cents. */
  paid: number
  commission: number
  /** When its money went back. */
  refundedAt?: string
}

export interface Promoted {
  avatar: string
  nickname: string
  /** When they joined. */
  time: string
  orders: PromotedOrder[]
  friends: Promoted[]
}

const orderOf = (order: Omit<PromotedOrder, 'commission'>, postage = 0): PromotedOrder => ({ ...order, commission: commissionOn(order.paid - postage) })

function nameFriend({ ago, orders = [], friends = [] }: Friend, id: number): Promoted {
  const clock = (hour: number): string => `${hour}:${String(id % 60).padStart(2, '0')}`
  return {
    avatar: avatarOf(id),
    nickname: nameAt(id),
    time: dateTimeText(daysFromNow(-ago, clock(8))),
    orders: orders.map(([ago, paid], index) => {
      const time = dateTimeText(daysFromNow(-ago, clock(12 + index)))
      return orderOf({ orderNo: time.replace(/\D/g, '') + String(id % 1e6).padStart(6, '0'), time, paidAt: time, paid: toCents(paid) })
    }),
    friends: friends.map((friend, index) => nameFriend(friend, id + 71 * (index + 1))),
  }
}

const namedFriends = rememberOfMember('friends', ({ friends = [] }, userId) => friends.map((friend, place) => nameFriend(friend, userId * 100 + place)))

/** What they had paid for before they were brought earns nobody anything, nor does what they can still leave: a group that isn't full. */
const ordersSince = (member: Member): PromotedOrder[] =>
  [...ordersOf(member).values()]
    .filter(({ paid, payTime, isHeld }) => paid && !isHeld && payTime >= member.spreadTime!)
    .map(({ orderNo, createTime: time, payTime: paidAt, price, refund }) =>
      orderOf({ orderNo, time, paidAt, paid: price.due, refundedAt: refund.status === GRANTED ? refund.grantedAt : undefined }, price.postage),
    )

/** The newest first. */
export const promotedBy = (call: Pick<Call, 'memory'>, member: Member): Promoted[] =>
  [
    ...[...members(call).values()]
      .filter(({ spreadPid }) => spreadPid === member.userId)
      .map((friend): Promoted => ({
        avatar: friend.avatar,
        nickname: friend.nickname,
        time: friend.spreadTime!,
        orders: ordersSince(friend),
        get friends() {
          return promotedBy(call, friend)
        },
      })),
    ...namedFriends(member),
  ].sort((a, b) => b.time.localeCompare(a.time))

/** Those that were not given back, the newest first, each with its buyer. */
export const promotedOrders = (call: Pick<Call, 'memory'>, member: Member): (PromotedOrder & Pick<Promoted, 'avatar' | 'nickname'>)[] =>
  promotedBy(call, member)
    .flatMap(({ avatar, nickname, orders }) => orders.map((order) => ({ ...order, avatar, nickname })))
    .filter(({ refundedAt }) => !refundedAt)
    .sort((a, b) => b.time.localeCompare(a.time))

/** What orders have brought and refunds have taken again. */
const earnings = (call: Pick<Call, 'memory'>, member: Member): Booking[] =>
  promotedBy(call, member).flatMap(({ nickname, orders }) =>
    orders.flatMap(({ paidAt: time, commission, refundedAt }) => [
      { title: `${nickname}的订单返佣`, time, amount: commission },
      ...(refundedAt ? [{ title: `${nickname}的订单退款`, time: refundedAt, amount: -commission }] : []),
    ]),
  )

/** Whatever has changed a member's commission, the newest first. */
export function commissionBill(call: Pick<Call, 'memory'>, member: Member): Booking[] {
  const { money, coins } = wallet(member)
  const moved = [...money.bill, ...coins.bill].filter(({ title }) => title === TRANSFERRED).map((booking) => ({ ...booking, amount: -booking.amount }))
  const asked = withdrawals(member).flatMap(({ amount, time, status, answeredAt }) => [
    { title: '佣金提现', time, amount: -amount },
    ...(status === REFUSED ? [{ title: '提现未通过，佣金退回', time: answeredAt, amount }] : []),
  ])
  return [...asked.toReversed(), ...moved, ...earnings(call, member)].sort((a, b) => b.time.localeCompare(a.time))
}

/** In cents; below 0 when what was refunded had been paid out. */
export const commissionOf = (call: Pick<Call, 'memory'>, member: Member): number => sumOf(commissionBill(call, member))

/** From midnight so many days ago. */
export function earnedSince(call: Pick<Call, 'memory'>, member: Member, days: number): number {
  const from = dateTimeText(daysFromNow(-days))
  return sumOf(earnings(call, member).filter(({ time }) => time >= from))
}

interface Standing extends Pick<Member, 'avatar' | 'nickname'> {
  uid: number
  spreadCount: number
  /** In cents. */
  earned: number
}

/** Promoters who are only names. */
const rivals = (days: number): Standing[] =>
  Array.from({ length: 23 }, (_, place) => {
    const spreadCount = Math.ceil((spread(place * 17, 1, 14) * days) / 30)
    return { uid: place + 1, avatar: avatarOf(place), nickname: nameAt(place * 5 + 2), spreadCount, earned: spreadCount * spread(place * 31, 900, 4200) }
  })

/** All promoters of a school in the last days. */
export function standings(call: Pick<Call, 'memory'>, { orgDeptId }: Member, days: number): Standing[] {
  const since = dateTimeText(daysFromNow(-days))
  const mates = [...members(call).values()].filter((member) => member.orgDeptId === orgDeptId)
  return [
    ...rivals(days),
    ...mates.map((mate) => ({
      uid: mate.userId,
      avatar: mate.avatar,
      nickname: mate.nickname,
      spreadCount: promotedBy(call, mate).filter(({ time }) => time >= since).length,
      earned: earnedSince(call, mate, days),
    })),
  ]
}
