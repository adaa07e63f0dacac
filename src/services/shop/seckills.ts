import { shopRecord, shopRows } from '@/calls'
import type { Id } from '@/utils/ids'
import type { ProductDetail, ProductInfo } from './products'

/** When things are sold for less. */
export interface SeckillSlot {
  id: Id
  time?: string | null
  /** 1 to come, 2 running; else it is over. */
  status: number
  statusName: string
  /** JSON text of its pictures, each with its address as `sattDir`. */
  slide?: string | null
}

/** The clock time at which it begins; empty where the shop tells none. */
export const beginningOf = ({ time }: Pick<SeckillSlot, 'time'>): string => time?.split(',')[0] ?? ''

export const getSeckillHeaderApi = shopRows<SeckillSlot>('activity/getSeckillHeaderApi', { status: 'number' })

export interface SeckillListItem {
  id: Id
  image: string
  title: string
  price: string
  otPrice: string
  quota: number
  unitName: string | null
  /** Sold already, of a hundred. */
  percent: number
}

/** By the `id` of their slot. */
export const getSeckillList = shopRows<SeckillListItem>('activity/getSeckillList')

/** What is on sale now. */
export interface SeckillIndex {
  /** Its slot; `timeSwap` is the end, in seconds. */
  secKillResponse?: (Pick<SeckillSlot, 'time'> & { timeSwap: number | string }) | null
  productList: SeckillListItem[]
}

export const getSeckillIndexApi = shopRecord<SeckillIndex>('activity/getSeckillIndexApi', { productList: 'list' })

export interface StoreSeckill extends ProductInfo {
  productId: Id
  quota: number
  quotaShow: number
  /** 0 closed, 1 to come, 2 running. */
  seckillStatus: number
  /** In ms, or a date text. */
  startTime: number | string
  /** Its end, in seconds. */
  timeSwap: number | string
}

export interface SeckillDetail extends Pick<ProductDetail, 'productAttr' | 'productValue' | 'userCollect'> {
  storeSeckill: StoreSeckill
}

export const getSeckillDetail = shopRecord<SeckillDetail>(
  'activity/getSeckillDetail',
  { storeSeckill: { seckillStatus: 'number' }, productAttr: 'list' },
  'storeSeckill',
)
