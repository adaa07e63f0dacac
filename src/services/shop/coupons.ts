import { requestShop, shopRows } from '@/calls'
import type { Id } from '@/utils/ids'
import { changing } from './changes'

export interface CouponRecord {
  id: Id
  name: string
  money: number | string
  /** The order amount from which it applies. */
  minPrice: number | string
  /** 1 for everything, 2 for products, 3 for categories. */
  useType: number
  /** Above 0: valid for so many days once received. */
  day?: number
  useStartTimeStr?: string
  useEndTimeStr?: string
  /** Received; at the checkout: chosen. */
  isUse?: boolean | number
  /** Button text of a chosen one. */
  use_title?: string
}

/** One that the member has received. */
export interface OwnCoupon extends CouponRecord {
  validStr: 'usable' | 'unusable' | 'overdue' | 'notStart'
}

/** The kinds of coupons, by their `useType`. */
export const couponTypes = [
  { value: 1, label: '通用券' },
  { value: 2, label: '商品券' },
  { value: 3, label: '品类券' },
]

const read = { useType: 'number', day: 'number', isUse: 'number' } as const

/** Those that can be received, of one `type` or of all; for the product with the id `productId`, or for any. */
export const getCoupons = shopRows<CouponRecord>('misc/getCoupons', read)

/** Of the member: `type` "usable" or "unusable". */
export const getUserCoupons = shopRows<OwnCoupon>('misc/getUserCoupons', read)

/** The member's own that a pre-order can take. */
export const getCouponsOrderPrice = shopRows<CouponRecord>('order/getCouponsOrderPrice', read)

export const setCouponReceive = (id: Id): Promise<unknown> => changing(requestShop.post('misc/setCouponReceive', { id }))
