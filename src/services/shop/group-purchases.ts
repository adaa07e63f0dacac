import { shopRecord, shopRows, tellShop, type ShopReply } from '@/calls'
import type { Id } from '@/utils/ids'
import { changing } from './changes'
import type { ProductAttr, ProductDetail, ProductInfo, Sku } from './products'

/** What is cheaper for those who buy together, as lists have it. */
export interface CombinationListItem {
  id: Id
  image: string
  title: string
  price: string
  otPrice: string
  /** 0 or less: sold out. */
  stock: number
  /** In a group. */
  people: number
}

export const getCombinationList = shopRows<CombinationListItem>('activity/getCombinationList')

/** Others than that of the group `comId`. */
export const getCombinationMore = shopRows<CombinationListItem>('activity/getCombinationMore')

export interface CombinationHeader {
  /** Of some who take part. */
  avatarList: string[]
  /** `value`: the page that the banner opens. */
  bannerList: { image: string; value: string }[]
  totalPeople: number
}

export const combinationHeaderApi = shopRecord<CombinationHeader>('activity/combinationHeaderApi', { avatarList: 'list', bannerList: 'list' })

/** Some of those that can be joined now, and who has. */
export interface CombinationIndex extends Omit<CombinationHeader, 'bannerList'> {
  productList: CombinationListItem[]
}

export const getCombinationIndexApi = shopRecord<CombinationIndex>('activity/getCombinationIndexApi', {
  avatarList: 'list',
  totalPeople: 'number',
  productList: [{ people: 'number' }],
})

export interface Combination extends ProductInfo {
  productId: Id
  people: number
  /** The most pieces of one purchase. */
  onceNum: number
  quota?: number
  quotaShow?: number
}

/** A group that can be joined. */
export interface Pink {
  id: Id
  /** Of who leads it. */
  avatar: string
  nickname: string
  /** Places that are free. */
  count: number
  /** In ms. */
  stopTime: number
}

export interface CombinationDetail extends Pick<ProductDetail, 'productAttr' | 'productValue' | 'userCollect'> {
  storeCombination: Combination
  /** "soldOut": it can't be bought alone. */
  masterStatus: string
  pinkList: Pink[]
  /** Who has been in a full group. */
  pinkOkList: { nickname: string }[]
  pinkOkSum: number
}

export const getCombinationDetail = shopRecord<CombinationDetail>(
  'activity/getCombinationDetail',
  { storeCombination: { people: 'number', onceNum: 'number' }, productAttr: 'list', pinkList: 'list', pinkOkList: 'list', pinkOkSum: 'number' },
  'storeCombination',
)

export interface PinkAnswer {
  storeCombination: Omit<Combination, 'storeName'> & {
    title: string
    /** Also a bound of what one purchase may have. */
    num: number
    productAttr: (Omit<ProductAttr, 'attrValues'> & { attrValues: string[] })[]
    productValue: Record<string, Sku>
  }
  /** Leads the group, which ends at `stopTime`, in ms. */
  pinkT: { avatar: string; stopTime: number }
  /** The others. */
  pinkAll: { avatar: string }[]
  /** Places that are free. */
  count: number
  /** 1 full, 0 running, -1 failed. */
  pinkBool: 1 | 0 | -1
  /** 1: the member is in it. */
  userBool: number
  isOk: number
  /** The member's own order in it. */
  currentPinkOrder: string
  userInfo: { nickname: string } | null
}

/** A group, by its `id`. */
export const getCombinationPink = shopRecord<PinkAnswer>(
  'activity/getCombinationPink',
  {
    storeCombination: { num: 'number', onceNum: 'number', productAttr: 'list' },
    pinkAll: 'list',
    count: 'number',
    pinkBool: 'number',
    userBool: 'number',
    isOk: 'number',
  },
  ['storeCombination', 'pinkT'],
)

/** Gives up the member's own place in a group, `cid` being what it buys. */
export const postCombinationRemove = (group: { id: Id; cid: Id }): Promise<ShopReply> => changing(tellShop('activity/postCombinationRemove', group))
