import { shopRecord, shopRows, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'
import type { Amount } from '@/utils/money'

/** What runs on a product, by its `type`. */
export interface ProductActivity {
  /** 1 is a seckill, 2 a bargain, 3 a group purchase. */
  type: number
  id: Id
}

/** An activity with its terms, as a product's own page has it. */
export interface ShopActivity extends ProductActivity {
  /** When a seckill ends, in seconds. */
  time?: number
  storeSeckill?: { price: Amount; otPrice: Amount; quota: number; num: number }
  storeBargain?: { minPrice: Amount; price: Amount; peopleNum: number }
  /** `ficti`: sign-ups added for display. */
  storeCombination?: { price: Amount; otPrice: Amount; people: number; sales: number; ficti: number; quotaShow: number }
}

/** A product as lists have it. */
export interface ListProduct {
  id: Id
  image: string
  storeName: string
  price: number | string
  otPrice?: number | string
  vip_price?: number | string
  sales?: number
  ficti?: number
  unitName?: string | null
  stock?: number
  activityH5?: ProductActivity | null
  /** In place of `image` where pictures are large. */
  recommend_image?: string
  /** Pieces in the member's cart. */
  cartNum?: number
}

export interface ProductInfo {
  id: Id
  storeName: string
  storeInfo?: string
  image: string
  /** JSON text of a list of addresses; the first may be a film. */
  sliderImage: string
  content?: string
  price: number | string
  otPrice?: number | string
  vipPrice?: number | string
  stock?: number
  sales?: number | string
  ficti?: number | string
  unitName?: string | null
}

/** With the sales added for display. */
export const soldOf = ({ sales, ficti }: Pick<ProductInfo, 'sales' | 'ficti'>): number => Math.trunc(Number(sales)) + Math.trunc(Number(ficti)) || 0

export interface ProductAttr {
  id: Id
  attrName: string
  /** The values as one text, joined by ",". */
  attrValues: string
}

/** One combination of attribute values that is sold. */
export interface Sku {
  id: Id
  /** Its values, joined by ","; the key that it has in `productValue`. */
  suk: string
  image: string
  price: number | string
  otPrice?: number | string
  vipPrice?: number | string
  stock: number
  /** In an activity only: how many of it are left, and how many of them a member may buy. */
  quota?: number
  quotaShow?: number
  /** The product that it belongs to, and the course that it opens. */
  productId?: Id
  relevanceCourseId?: Id
}

export interface ProductDetail {
  productInfo: ProductInfo
  /** The same once more, where it was asked for without a type. */
  storeInfo?: ProductInfo
  productAttr: ProductAttr[]
  productValue: Record<string, Sku>
  userCollect: boolean
  /** What a share earns; "0" or null when nothing. */
  priceName?: string | null
  activityAllH5: ShopActivity[]
}

/** What it sells opens a course. */
export const isCourse = (product?: Pick<ProductDetail, 'productValue'>): boolean =>
  Object.values(product?.productValue ?? {}).some(({ relevanceCourseId }) => relevanceCourseId)

const listProduct: Reads<ListProduct> = { stock: 'number', cartNum: 'number', activityH5: { type: 'number' } }

/** `type`: "normal" for goods. */
export const getProductDetail = shopRecord<ProductDetail>('store/getProductDetail', { productAttr: 'list', activityAllH5: [{ type: 'number' }] }, 'productInfo')

/** What there is to choose of a product, by its `id`. */
export const getAttr = shopRecord<Pick<ProductDetail, 'productAttr' | 'productValue'>>('store/getAttr', { productAttr: 'list' }, 'productValue')

/** Recommended products. */
export const getProductGood = shopRows<ListProduct>('store/getProductGood', listProduct)

/** What sells best. */
export const getProductHot = shopRows<ListProduct>('store/getProductHot', listProduct)

/**
 * By `keyword` and by the `cid` of a category; `priceOrder` and `salesOrder` are "asc", "desc" or empty, and with `news` 1 there
 * are only new ones.
 */
export const getProductslist = shopRows<ListProduct>('store/getProductslist', listProduct)

/** Words that many search for. */
export const getSearchKeyword = shopRows<{ title: string }>('store/getSearchKeyword')
