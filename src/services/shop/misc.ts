import { requestShop, type ShopReply } from '@/calls/request-shop'
import type { Id } from '@/utils/ids'
import { changing } from './changes'
import type { Listed } from './store'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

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

/** The kinds of coupons, by their `useType`. */
export const couponTypes = [
  { value: 1, label: '通用券' },
  { value: 2, label: '商品券' },
  { value: 3, label: '品类券' },
]

/** Those that can be received, for one product or for all; `type` is a `useType`, or empty for every one. */
export const getCoupons = (params: { page: number; limit: number; productId?: Id; type: number | '' }): Answer<CouponRecord[]> =>
  requestShop.get('misc/getCoupons', params)

/** One that the member has received. */
export interface OwnCoupon extends CouponRecord {
  validStr: 'usable' | 'unusable' | 'overdue' | 'notStart'
}

export const getUserCoupons = (params: { page: number; limit: number; type: 'usable' | 'unusable' }): Answer<Listed<OwnCoupon>> =>
  requestShop.get('misc/getUserCoupons', params)

export const setCouponReceive = (id: Id): Answer => changing(requestShop.post('misc/setCouponReceive', { id }))

type CodeRequest = {
  appId?: string
  /** The promoter. */
  pid: Id
  /** Of the page to open, without the leading "/". */
  path: string
  orgDeptId: Id
} & ({ routineCode: 'wx_routine'; id: Id } | { liveNo: Id })

/** A picture of the code that opens a page of the school's mini-program. */
export const getQrcode = (request: CodeRequest): Answer<{ code: string }> => requestShop.get('misc/getQrcode', { ...request })

export interface RegionNode {
  name: string
  child?: RegionNode[]
  /** Of a district. */
  cityId?: number
}

/** All provinces, with their cities and districts. */
export const getCity = (): Answer<RegionNode[]> => requestShop.get('misc/getCity')
