import type { Member } from '../account/members'
import { nameAt } from '../data/nicknames'
import { groupFailed } from '../data/orders'
import { dateTimeText } from '../dates'
import { remember, type Call } from '../topic'
import { endings, findOffer, isOver, peopleIn, timesOf, type Offer } from './activities'
import { GRANTED, type Order } from './order-record'
import { allOrders, buyerOf, deliver, giveBack } from './orders'

/**
 * Those who buy together. A group has the id of the order that has opened it, and a place for each order in it that is paid. Once it
 * is full or over, nothing about it changes any more.
 */

interface Place {
  nickname: string
  avatar: string
  /** None of a learner who is only a name. */
  order?: Order
}

export interface Group {
  id: number
  offer: Offer
  /** The first one leads. */
  places: Place[]
  missing: number
  /** In ms. */
  stopTime: number
  state: 'full' | 'running' | 'failed'
}

const HOURS = 48

const closed = remember('closed groups', () => new Map<number, Pick<Group, 'places' | 'state'>>())

const endingOf = (id: number): string => `group-${id}`

/** Before its time. */
export function endGroup(call: Call, id: number): void {
  endings(call).set(endingOf(id), Date.now())
  findGroup(call, id)
}

/** 0 for what isn't bought in a group. */
export function groupIdOf({ id, lines }: Pick<Order, 'id' | 'lines'>): number {
  const activity = lines[0]?.activity
  return activity?.type === '3' ? activity.groupId || id : 0
}

/** In ms, of a group that was opened with a payment at that time. */
export const endAfter = (payTime: string): number => new Date(payTime).getTime() + HOURS * 3_600_000

/** Who has given up their place has their money back; so has everybody in a group that failed in former days. */
const hasPlace = ({ paid, refund, former, payTime }: Order): boolean =>
  paid && (refund.status !== GRANTED || (former === true && endAfter(payTime) <= Date.now()))

/** Whoever has come with the opener stays without them. */
const placesOf = (call: Call, order: Order): Place[] => {
  const { nickname, avatar } = buyerOf(call, order)
  const mates = Array.from({ length: order.mates ?? 0 }, (_, index) => ({
    nickname: nameAt(order.id + index),
    avatar: `/static/images/avatars/${((order.id + index) % 6) + 1}.svg`,
  }))
  return hasPlace(order) ? [{ nickname, avatar, order }, ...mates] : mates
}

/** Sends and opens what a full group has bought; one that has run out of time gets its money back. */
function close(call: Call, id: number, places: Place[], state: 'full' | 'failed'): void {
  closed(call).set(id, { places, state })
  for (const { order } of places) {
    if (state === 'failed' && order) giveBack(call, order, groupFailed)
    else if (order?.isHeld) {
      order.filledAt = dateTimeText(new Date())
      deliver(call, order)
    }
  }
}

export function findGroup(call: Call, id: number): Group | undefined {
  const orders = allOrders(call).filter((order) => groupIdOf(order) === id)
  const opener = orders.find((order) => order.id === id && order.paid)
  const offer = opener && findOffer('3', opener.lines[0]!.activity!.id)
  if (!offer) return undefined
  // Nobody can join any more once its offer is over.
  const stopTime = Math.min(endings(call).get(endingOf(id)) ?? endAfter(opener.payTime), timesOf(call, offer).end)
  if (!closed(call).has(id)) {
    const places = orders
      .filter(({ paid }) => paid)
      .sort((a, b) => a.payTime.localeCompare(b.payTime))
      .flatMap((order) => placesOf(call, order))
    if (places.length >= peopleIn(offer)) close(call, id, places, 'full')
    else if (!places.length || stopTime <= Date.now()) close(call, id, places, 'failed')
    else return { id, offer, places, stopTime, state: 'running', missing: peopleIn(offer) - places.length }
  }
  const { places, state } = closed(call).get(id)!
  return { id, offer, places, stopTime, state, missing: Math.max(0, peopleIn(offer) - places.length) }
}

/** The newest first. */
export const groupsOf = (call: Call, fits: (offer: Offer) => boolean = () => true): Group[] =>
  allOrders(call)
    .filter((order) => order.paid && groupIdOf(order) === order.id)
    .sort((a, b) => b.payTime.localeCompare(a.payTime))
    .flatMap(({ id }) => findGroup(call, id) ?? [])
    .filter(({ offer }) => fits(offer))

export const placeOf = ({ places }: Group, member: Member): Place | undefined => places.find(({ order }) => order?.userId === member.userId)

/**
 * Why a member can't open or join the group that they buy in. Nobody has a place before they have paid, and no group outlives
 * its offer.
 */
export function groupObstacle(call: Call, member: Member, { lines }: Pick<Order, 'lines'>): string | undefined {
  const { type, id = 0, groupId } = lines[0]?.activity ?? {}
  if (type !== '3') return undefined
  if (!groupId) return isOver(call, findOffer('3', id)!) ? '活动已结束' : undefined
  const group = findGroup(call, groupId)
  if (!group || group.offer.id !== id) return '拼团不存在'
  if (placeOf(group, member)) return '您已参加该团'
  if (group.state === 'running') return undefined
  return group.state === 'full' ? '该团已满员，请参加其他拼团' : '该团已结束，请参加其他拼团'
}
