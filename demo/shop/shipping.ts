import { dateTimeText } from '../dates'
import type { Order } from './order-record'

/** How orders get to their buyers. */

const carriers = { express: ['顺丰速运', 'SF'], send: ['王师傅', '138'], fictitious: ['', ''], '': ['', ''] } as const

/** What an order says once somebody carries it: a parcel has a number, a deliverer a phone. */
export function carriedBy(deliveryType: Order['deliveryType'], id: number) {
  const [deliveryName, sign] = carriers[deliveryType]
  return { deliveryType, deliveryName, deliveryId: sign && sign + String(id).padStart(8, '0').slice(-8) }
}

const HOUR = 3_600_000

/** Hours after the shop has sent it. */
const journey: [hours: number, status: string][] = [
  [0, '商家已发货，包裹等待揽收'],
  [3, '快递员已揽收，包裹发往长沙转运中心'],
  [9, '包裹到达长沙转运中心'],
  [20, '快递员正在派送，请保持电话畅通'],
]

/** Where a parcel has been until now, or until it arrived; the newest first. */
export function stepsOf({ sentTime, arrivedTime }: Order): { status: string; time: string }[] {
  const end = arrivedTime || dateTimeText(new Date())
  const steps = journey.map(([hours, status]) => ({ status, time: dateTimeText(new Date(Date.parse(sentTime) + hours * HOUR)) }))
  const past = steps.filter(({ time }, index) => !index || time < end)
  return [...past, ...(arrivedTime ? [{ status: '包裹已签收，感谢使用', time: arrivedTime }] : [])].toReversed()
}
