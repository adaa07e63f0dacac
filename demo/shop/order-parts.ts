import { toCents } from '../money'
import { newNumber } from '../numbers'
import type { Call } from '../topic'
import { appliesTo, couponById } from './coupons'
import type { Line } from './lines'
import { buyerOf, ordersOf, statusOnceDelivered, type Order, type Price } from './orders'
import { isSent } from './pricing'
import { findProduct } from './products'

/** An order in parts: what each of them has cost, and what comes back without the rest. */

/** By what each one costs, to the cent. */
function shareOut(amount: number, costs: number[]): number[] {
  const total = costs.reduce((sum, cost) => sum + cost, 0)
  const upTo = (place: number): number => Math.round((amount * costs.slice(0, place).reduce((sum, cost) => sum + cost, 0)) / (total || 1))
  return costs.map((_, place) => upTo(place + 1) - upTo(place))
}

/** A coupon is shared by what it applies to, points by all, and the postage belongs to what is sent. */
function priceOfPart({ lines, items, price, couponId }: Order, places: number[]): Price {
  const costs = items.map((item) => toCents(item.price) * item.payNum)
  const coupon = couponById(couponId)
  const coupons = shareOut(price.coupon, costs.map((cost, place) => (coupon && appliesTo(coupon, findProduct(lines[place]!.productId)!) ? cost : 0)))
  const points = shareOut(price.points, costs.map((cost, place) => cost - coupons[place]!))
  const sumOf = (amounts: number[]): number => places.reduce((sum, place) => sum + amounts[place]!, 0)
  const part = { goods: sumOf(costs), coupon: sumOf(coupons), points: sumOf(points), postage: places.some((place) => isSent(lines[place]!)) ? price.postage : 0 }
  return { ...part, due: part.goods - part.coupon - part.points + part.postage }
}

/** The order as if nothing else had been bought with it. */
export function partOf(order: Order, fits: (line: Line) => boolean): Order {
  const places = order.lines.flatMap((line, place) => (fits(line) ? place : []))
  const pick = <T>(all: T[]): T[] => places.map((place) => all[place]!)
  return { ...order, lines: pick(order.lines), items: pick(order.items), reviewed: pick(order.reviewed), price: priceOfPart(order, places) }
}

/** What can come back becomes an order of its own; what needs no parcel stays with the first one. */
export function takeParcelOut(call: Call, order: Order): Order {
  const [parcel, rest] = [partOf(order, isSent), partOf(order, (line) => !isSent(line))]
  if (!rest.lines.length) return order
  const own = ordersOf(buyerOf(call, order))
  const isCouponOfRest = rest.price.coupon > 0
  Object.assign(parcel, { id: order.userId * 1000 + own.size + 1, orderNo: newNumber(call), from: order.orderNo, couponId: isCouponOfRest ? 0 : order.couponId })
  own.set(parcel.orderNo, parcel)
  Object.assign(order, rest, { couponId: isCouponOfRest ? order.couponId : 0, deliveryType: 'fictitious', deliveryName: '', deliveryId: '' })
  order.status = statusOnceDelivered(order)
  return parcel
}
