import { requestShop, type ShopReply } from '@/calls/request-shop'
import type { Id } from '@/utils/ids'
import type { Amount } from '@/utils/money'
import { changing } from './changes'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

/** What runs on a product: "1" is a seckill, "2" a bargain, "3" a group purchase. Some answers give the type as a number. */
export interface ProductActivity {
  type: '1' | '2' | '3' | number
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
  unitName?: string
  stock?: number
  activityH5?: ProductActivity | null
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
  unitName?: string
}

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
  productAttr: ProductAttr[]
  productValue: Record<string, Sku>
  userCollect: boolean
  /** What a share earns; "0" or null when nothing. */
  priceName?: string | null
  activityAllH5?: ShopActivity[] | null
}

export interface Review {
  avatar: string
  nickname: string
  /** 1 to 5 stars. */
  score: number
  sku?: string
  comment: string
  pics?: string[]
  createTime: string
  merchantReplyContent?: string
}

export interface ReviewCounts {
  sumCount: number
  goodCount: number
  inCount: number
  poorCount: number
  /** Share of good reviews, 0 to 1. */
  replyChance: number
  /** Sum of the stars of all reviews. */
  replyStar: number
}

export interface Favourite {
  id: Id
  productId: Id
  image: string
  storeName: string
  price: number | string
}

export interface PageParams {
  page: number
  limit: number
}

export interface Listed<Row> {
  list: Row[]
  total?: number
}

export const getProductDetail = (id: Id, type: string): Answer<ProductDetail> => requestShop.get('store/getProductDetail', { id, type })

/** Recommended products. */
export const getProductGood = (): Answer<Listed<ListProduct>> => requestShop.get('store/getProductGood')

/** What sells best. */
export const getProductHot = (params: PageParams): Answer<Listed<ListProduct>> => requestShop.get('store/getProductHot', { ...params })

export const getProductslist = (params: PageParams & { keyword?: string }): Answer<Listed<ListProduct>> =>
  requestShop.get('store/getProductslist', { ...params })

/** Words that many search for. */
export const getSearchKeyword = (): Answer<{ title: string }[]> => requestShop.get('store/getSearchKeyword')

/** The latest review of a product. */
export const getReplyProduct = (id: Id): Answer<{ productReply: Review | null }> => requestShop.get('store/getReplyProduct', { id })

export const getReplyConfig = (id: Id): Answer<ReviewCounts> => requestShop.get('store/getReplyConfig', { id })

/** `type`: 0 all, 1 good, 2 medium, 3 poor. */
export const getReplyList = (id: Id, params: PageParams & { type: number }): Answer<Listed<Review>> =>
  requestShop.get('store/getReplyList', { id, ...params })

export const getCollectList = (params: PageParams): Answer<Listed<Favourite>> => requestShop.get('store/getCollectList', { ...params })

export const collectAdd = (id: Id): Answer => requestShop.post('store/collectAdd', { id })

/** By the product, as its own page removes it. */
export const collectDel = (id: Id): Answer => requestShop.post('store/collectDel', { id })

/** By the favourites' own ids. */
export const collectDelAll = (ids: Id[]): Answer => requestShop.post('store/collectDelAll', { ids })

export interface CartLine {
  productId: number
  cartNum: number
  isNew: boolean
  productAttrUnique: Id
}

/** Added again, it raises the quantity: `createCartAdding()` takes care of lost answers. */
export const postCartAdd = (line: CartLine): Answer<{ cartId: Id }> =>
  changing(requestShop.post('store/postCartAdd', { ...line }))

/** Where an order can be picked up. */
export interface PickupStore {
  id: Id
  name: string
  image: string
  phone: string
  address: string
  detailedAddress: string
  latitude: number | string
  longitude: number | string
  /** From when to when it is open, joined by a comma. */
  dayTime?: string
  /** In metres; 0 or nothing while the shop doesn't know where the learner is. */
  distance?: number
}

export const storeListApi = (params: PageParams & { latitude: number | ''; longitude: number | '' }): Answer<Listed<PickupStore>> =>
  requestShop.get('store/storeListApi', { ...params })
