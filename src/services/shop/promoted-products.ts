import { shopRows } from '@/calls'
import { config } from '@/config'
import type { ListProduct } from './products'

/** Products that the shop puts forward together. */
export interface PromotedKind {
  type: string
  name: string
  info?: string
  /** Heads its list. */
  pic?: string
}

export const RANKING: PromotedKind = { type: 'rank', name: '商品排行' }

/** `showType` 2 shows some of them in a row, 3 in a grid. */
export const promotedKinds: (PromotedKind & { showType: 2 | 3 })[] = [
  { type: '1', name: '精品推荐', info: '老师常用的备考好物', showType: 2 },
  { type: '2', name: '热卖图书', info: '学员买得最多', pic: `${config.imageUrl}/promoted-books.svg`, showType: 2 },
  { type: '3', name: '首发新品', info: '按新大纲编写', showType: 3 },
]

/** Those of one `type`. */
export const getGroomList = shopRows<ListProduct>('store/getGroomList')

/** All of them, the best first. */
export const productRank = shopRows<ListProduct>('misc/productRank')
