import type { lineRecords, Line } from './lines'

/** What the shop keeps of an order. */

/** In cents. */
export interface Price {
  goods: number
  coupon: number
  /** Paid with points, each worth one cent. */
  points: number
  postage: number
  due: number
}

/** Of a paid order. */
export const WAITING = 0
export const ON_ITS_WAY = 1
export const ARRIVED = 2
export const DONE = 3

/** Of a refund. */
export const ASKED = 1
export const GRANTED = 2

/** Study coins, which are bought on an iPhone and spent there, are kept apart from all other money. */
export type PurseName = 'money' | 'coins'

export interface Order {
  id: number
  orderNo: string
  userId: number
  lines: Line[]
  /** What they were when they were ordered; `reviewed` goes by the same places. */
  items: ReturnType<typeof lineRecords>
  reviewed: boolean[]
  price: Price
  /** 0 without one. */
  couponId: number
  delivery: { shippingType: number; realName: string; userPhone: string; userAddress: string; storeId: number }
  /** "fictitious" from the start when nothing of it has to be sent. */
  deliveryType: 'express' | 'send' | 'fictitious' | ''
  /** The carrier or the deliverer, with the parcel's number or their phone. */
  deliveryName: string
  deliveryId: string
  sentTime: string
  /** When its buyer, or the store, has said that they have it. */
  arrivedTime: string
  mark: string
  payType: string
  /** That has paid it, if the balance has. */
  purse?: PurseName
  createTime: string
  payTime: string
  paid: boolean
  /** Its group isn't full yet: nothing is sent or opened. */
  isHeld?: boolean
  /** When its group was. */
  filledAt?: string
  /** Learners who are only names, in the group that it has opened. */
  mates?: number
  status: typeof WAITING | typeof ON_ITS_WAY | typeof ARRIVED | typeof DONE
  refund: {
    status: 0 | typeof ASKED | typeof GRANTED
    reason: string
    explanation: string
    pictures: string[]
    refusal: string
    refusedAt: string | null
    grantedAt?: string
  }
  cancelled: boolean
  /** Its member doesn't want to see it any more. */
  deleted: boolean
  /** What the task of buying a course has brought for it: it goes with the course. */
  taskPoints?: number
  /** The order that it was taken out of, to be given back alone. */
  from?: string
  /** Of days that the stock is reckoned after. */
  former?: true
}
