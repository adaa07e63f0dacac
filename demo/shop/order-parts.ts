import { toCents } from '../money'
import { newNumber } from '../numbers'
import type { Call } from '../topic'
import { appliesTo, couponById } from './coupons'
import type { Line } from './lines'
import { DONE, type Order, type Price } from './order-record'
import { buyerOf, coursesOf, ordersOf, statusOnceDelivered } from './orders'
import { isSent } from './pricing'
import { findProduct } from './products'

/** An order in parts: what each of them has cost, and what comes back without the rest. */

/** By what each one costs, to the cent. */
function shareOut(amount: number, costs: number[]): number[] {
  const total = costs.reduce((sum, cost) => sum + cost, 0)
  const upTo = (place: number): number => Math.round((amount * costs.slice(0, place).reduce((sum, cost) => sum + cost, 0)) / (total || 1))
  return costs.map((_, place) => upTo(place + 1) - upTo(place))
}

/** Points take off all else first: no more than their own share may go to courses. */
function pointsShares(lines: Line[], points: number, costs: number[]): number[] {
  const courses = costs.map((cost, place) => (coursesOf({ lines: [lines[place]!] }).length ? cost : 0))
  const others = costs.map((cost, place) => cost - courses[place]!)
  const offOthers = Math.min(
    points,
    others.reduce((sum, cost) => sum + cost, 0),
  )
  const offCourses = shareOut(points - offOthers, courses)
  return shareOut(offOthers, others).map((share, place) => share + offCourses[place]!)
}

/** A coupon is shared by what it applies to, and the postage belongs to what is sent. */
function priceOfPart({ lines, items, price, couponId }: Order, places: number[]): Price {
  const costs = items.map((item) => toCents(item.price) * item.payNum)
  const coupon = couponById(couponId)
  const coupons = shareOut(
    price.coupon,
    costs.map((cost, place) => (coupon && appliesTo(coupon, findProduct(lines[place]!.productId)!) ? cost : 0)),
  )
  const points = pointsShares(
    lines,
    price.points,
    costs.map((cost, place) => cost - coupons[place]!),
  )
  const sumOf = (amounts: number[]): number => places.reduce((sum, place) => sum + amounts[place]!, 0)
  const part = {
    goods: sumOf(costs),
    coupon: sumOf(coupons),
    points: sumOf(points),
    postage: places.some((place) => isSent(lines[place]!)) ? price.postage : 0,
  }
  return { ...part, due: part.goods - part.coupon - part.points + part.postage }
}

/** The order as if nothing else had been bought with it. */
export function partOf(order: Order, fits: (line: Line) => boolean): Order {
  const places = order.lines.flatMap((line, place) => (fits(line) ? place : []))
  const pick = <T>(all: T[]): T[] => places.map((place) => all[place]!)
  const price = priceOfPart(order, places)
  const couponId = price.coupon && order.couponId
  return { ...order, lines: pick(order.lines), items: pick(order.items), reviewed: pick(order.reviewed), price, couponId }
}

/** What can come back becomes an order of its own; what needs no parcel stays with the first one. */
export function takeParcelOut(call: Call, order: Order): Order {
  const [parcel, rest] = [partOf(order, isSent), partOf(order, (line) => !isSent(line))]
  if (!rest.lines.length) return order
  const own = ordersOf(buyerOf(call, order))
  Object.assign(parcel, { taskPoints: 0, id: order.userId * 1000 + own.size + 1, orderNo: newNumber(call), from: order.orderNo })
  own.set(parcel.orderNo, parcel)
  Object.assign(order, rest, { deliveryType: 'fictitious', deliveryName: '', deliveryId: '' })
  order.status = order.reviewed.every(Boolean) ? DONE : statusOnceDelivered(order)
  return parcel
}
