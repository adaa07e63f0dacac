/*
 * Turns the brief notes on a person's past orders into full `Order` records, keyed by order
 * number. `formerOrders` numbers the notes, and `orderOf` builds a record from each, asking
 * `deliveryOf` and `refundOf` for the nested parts. Dates are counted back from today by `ago`,
 * and goods are priced from the current SKUs, so both shift with the day and the catalogue.
 */
import type { Person } from '../data/members'
import { groupFailed, refundReasons, refusal, type FormerOrder } from '../data/orders'
import { postage as postages } from '../data/postage'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents } from '../money'
import { couponById } from './coupons'
import { lineRecords, priced, type Line } from './lines'
import { ARRIVED, ASKED, DONE, GRANTED, ON_ITS_WAY, WAITING, type Order } from './order-record'
import { districtById } from './regions'
import { carriedBy } from './shipping'

/** What somebody had ordered before the school started, written as if they had done it here. */

function deliveryOf({ nickname = '', phone = '', addresses: [first] = [] }: Partial<Person>, storeId = 0): Order['delivery'] {
  // Without an address, district 0 is looked up, and any missing name falls back to an empty text.
  const { province = '', city = '', district = '' } = districtById(first?.district ?? 0) ?? {}
  const userAddress = province + city + district + (first?.detail ?? '')
  return { shippingType: storeId ? 2 : 1, realName: nickname, userPhone: phone, userAddress: storeId ? '' : userAddress, storeId }
}

/**
 * The answer falls on the day after the order: with `ago` 5, at 10:12 four days ago. Only a
 * refused or refunded order carries it.
 */
function refundOf({ state, ago, activity }: FormerOrder): Order['refund'] {
  const isRefused = state === 'refused'
  const isAsked = isRefused || state === 'refunding' || state === 'refunded'
  const answeredAt = dateTimeText(daysFromNow(1 - ago, '10:12'))
  const [reason, explanation] = !isAsked ? ['', ''] : activity?.type === '3' ? [groupFailed, ''] : [refundReasons[4]!, '和家里人买重了']
  return {
    status: state === 'refunding' ? ASKED : state === 'refunded' ? GRANTED : 0,
    reason,
    explanation,
    pictures: [],
    refusal: isRefused ? refusal : '',
    refusedAt: isRefused ? answeredAt : null,
    grantedAt: state === 'refunded' ? answeredAt : undefined,
  }
}

/**
 * The refund has its own field, so here an order under refund counts as waiting, and a refused one
 * as arrived.
 */
const statusOf = {
  unpaid: WAITING,
  waiting: WAITING,
  refunding: WAITING,
  refunded: WAITING,
  sent: ON_ITS_WAY,
  arrived: ARRIVED,
  refused: ARRIVED,
  done: DONE,
} as const

function orderOf(person: Partial<Person>, userId: number, former: FormerOrder, place: number): Order {
  const { ago, state, couponId = 0, points = 0, mark = '', storeId, payType = 'weixin', activity } = former
  const member = { vip: person.vip ?? false }
  const lines = former.lines.map(([productId, skuId, count = 1]): Line => ({ productId, skuId, count, activity }))
  const goods = lines.reduce((sum, line) => sum + priced(member, line).sum, 0)
  // 0 stands for no coupon and then serves as the amount; an id that isn't in the data throws
  // here.
  const coupon = couponId && toCents(couponById(couponId)!.money)
  const paid = state !== 'unpaid'
  const status = statusOf[state]
  const isGiven = former.deliveryType === 'fictitious'
  const postage = storeId || isGiven ? 0 : toCents(postages[''])
  const deliveryType = isGiven || (status && !storeId) ? (former.deliveryType ?? 'express') : ''
  // Keeps orders of the same minute apart: user 12 with place 3 gives 001203.
  const number = `${userId % 10_000}${String(place).padStart(2, '0')}`.padStart(6, '0')
  // `place` sets the minute, so place 3 is created at 09:03 and paid at 10:03.
  const [createTime, payTime] = ['09', '10'].map((hour) => dateTimeText(daysFromNow(-ago, `${hour}:${String(place % 60).padStart(2, '0')}`)))
  const id = userId * 1000 + place
  return {
    id,
    orderNo: createTime!.replace(/\D/g, '') + number,
    userId,
    lines,
    couponId,
    mark,
    payType,
    paid,
    status,
    ...carriedBy(deliveryType, id),
    items: lineRecords(member, lines),
    reviewed: lines.map(() => state === 'done'),
    price: { goods, coupon, points, postage, due: goods - coupon - points + postage },
    delivery: deliveryOf(person, storeId),
    sentTime: status ? dateTimeText(daysFromNow(1 - ago, '15:20')) : '',
    arrivedTime: status > 1 ? dateTimeText(daysFromNow(3 - ago, '11:40')) : '',
    createTime: createTime!,
    payTime: paid ? payTime! : '',
    refund: refundOf(former),
    mates: activity?.mates,
    isHeld: activity?.type === '3' && state === 'waiting',
    cancelled: false,
    deleted: false,
    former: true,
  }
}

/** By their numbers. */
export const formerOrders = (person: Partial<Person>, userId: number): Map<string, Order> => {
  // The last note gets place 1, so of three notes the first gets place 3 and the highest id.
  const orders = (person.orders ?? []).toReversed().map((former, index) => orderOf(person, userId, former, index + 1))
  return new Map(orders.map((order) => [order.orderNo, order]))
}
