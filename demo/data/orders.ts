import type { Activity } from './activities'
import { goods } from './products'

/** What somebody had ordered before, the newest first. */
export interface FormerOrder {
  /** How many days ago. */
  ago: number
  /** A product, its SKU or itself without any, and how many pieces. */
  lines: [productId: number, skuId: number, count?: number][]
  state: 'unpaid' | 'waiting' | 'sent' | 'arrived' | 'done' | 'refunding' | 'refunded' | 'refused'
  /** Missing: "weixin". */
  payType?: 'yue' | 'alipay'
  couponId?: number
  /** Taken off its price, each worth one cent. */
  points?: number
  /** `mates`: in the group that it has opened. */
  activity?: Pick<Activity, 'type' | 'id'> & { mates?: number }
  mark?: string
  /** The place where it is picked up. */
  storeId?: number
  /** Missing: a parcel. */
  deliveryType?: 'send' | 'fictitious'
}

const unpaid = goods
  .filter(({ stock, skus, withdrawn }) => stock && !skus.length && !withdrawn)
  .slice(0, 21)
  .map(({ id }, index): FormerOrder => ({ ago: 2 + Math.floor(index / 4), state: 'unpaid', lines: [[id, id, 1 + (index % 3)]] }))

export const formerOrders: FormerOrder[] = [
  { ago: 1, state: 'unpaid', lines: [[2001, 200101]], couponId: 64 },
  { ago: 1, state: 'unpaid', lines: [[2101, 210101, 2], [2102, 2102], [2103, 2103]], mark: '请用纸箱包装，周末送到传达室就好，谢谢' },
  ...unpaid,
  { ago: 8, state: 'waiting', lines: [[2101, 210102, 2]], payType: 'yue' },
  { ago: 8, state: 'waiting', lines: [[2002, 2002]], storeId: 801 },
  { ago: 9, state: 'sent', lines: [[2001, 200103], [2103, 2103]] },
  { ago: 9, state: 'sent', lines: [[2104, 2104]], deliveryType: 'send' },
  { ago: 12, state: 'arrived', lines: [[2004, 2004], [2102, 2102, 3]], payType: 'alipay' },
  { ago: 14, state: 'refunding', lines: [[2006, 2006]], payType: 'yue' },
  { ago: 16, state: 'refused', lines: [[2101, 210101]] },
  { ago: 20, state: 'refunded', lines: [[2005, 2005]], payType: 'yue' },
  { ago: 30, state: 'done', lines: [[2003, 2003], [2102, 2102]], couponId: 61 },
  { ago: 60, state: 'arrived', lines: [[7_000_110_102, 700_011_010_201]], deliveryType: 'fictitious' },
]

/** Of somebody who now and then orders a book. */
export const bookOrders: FormerOrder[] = [
  { ago: 3, state: 'waiting', lines: [[2101, 210102]] },
  { ago: 6, state: 'sent', lines: [[2002, 2002]] },
  { ago: 24, state: 'refused', lines: [[2101, 210101]] },
  { ago: 37, state: 'refunded', lines: [[2005, 2005]] },
  { ago: 52, state: 'done', lines: [[2003, 2003], [2102, 2102]] },
]

/** Of bargains, and of groups that run, are full, or have failed. */
export const activityOrders: FormerOrder[] = [
  { ago: 1, state: 'unpaid', lines: [[2005, 2005]], activity: { type: '2', id: 401 } },
  { ago: 1, state: 'waiting', lines: [[2103, 2103]], payType: 'yue', activity: { type: '3', id: 502, mates: 4 } },
  { ago: 3, state: 'sent', lines: [[2104, 2104]], activity: { type: '2', id: 402 } },
  { ago: 5, state: 'refunded', lines: [[2103, 2103]], payType: 'yue', activity: { type: '3', id: 502, mates: 1 } },
  { ago: 8, state: 'arrived', lines: [[2005, 2005]], activity: { type: '3', id: 501, mates: 2 } },
]

/** Why the shop doesn't give it back: once it has come, and before it is sent. */
export const refusal = '商品已拆封使用，不支持退货'
export const refusalToStop = '包裹已打包，马上就会发出，请收到后再申请'

/** Why somebody may want their money back. */
export const refundReasons = ['收货地址填错了', '与描述不符', '收到的商品有损坏', '未按时发货', '买多了或买错了', '其他原因']
/** Why everybody in a group without enough people has their money back. */
export const groupFailed = '拼团失败'
