import { requestShop, shopRecord, shopRows, tellShop, type ShopReply } from '@/calls'
import type { Page } from '@/runtime'
import type { Id } from '@/utils/ids'
import { changing } from './changes'
import { getPreOrder } from './checkout'

export interface BargainListItem {
  id: Id
  image: string
  title: string
  /** Pieces that are left. */
  quota: number
  /** In ms. */
  stopTime: number
  minPrice: string
}

export const getBargainList = shopRows<BargainListItem>('activity/getBargainList', { quota: 'number' })

/** Some of those that can be joined now. */
export const getBargainIndexApi = shopRecord<{ productList: BargainListItem[] }>('activity/getBargainIndexApi', { productList: 'list' })

export interface BargainHeader {
  /** Bargains that have succeeded. */
  bargainTotal: number
  bargainSuccessList: { avatar: string; nickName: string; title: string }[]
}

export const bargainHeaderApi = shopRecord<BargainHeader>('activity/bargainHeaderApi', { bargainTotal: 'number', bargainSuccessList: 'list' })

export interface BargainInfo {
  productId: Id
  /** The SKU that is sold. */
  attrValueId: Id
  title: string
  image: string
  /** To begin with. */
  price: string
  minPrice: string
  quota: number
  unitName: string | null
  /** In ms. */
  stopTime: number
  /** How many have succeeded. */
  sales: number
  content: string
}

export const getBargainDetail = shopRecord<{ bargainInfo: BargainInfo }>('activity/getBargainDetail', { bargainInfo: { quota: 'number' } }, 'bargainInfo')

/** A bargain, named by its record or, where that is 0, by the member who has started it. */
export interface BargainName {
  bargainId: Id
  bargainUserId: Id
  bargainUserUid: Id
}

/** How a bargain stands for who looks at it. */
export const NOT_STARTED = 1
export const LIMIT_REACHED = 2
export const BARGAINING = 3
/** To be ordered. */
export const LOWEST = 4
/** A friend can cut; they have; they have cut another one for the same item. */
export const TO_HELP = 5
export const HELPED = 6
export const HELPED_ANOTHER = 7
/** To be paid. */
export const ORDERED = 8
export const PAID = 9
export const CANCELLED = 10

export interface BargainUserInfo {
  /** One of those above. */
  bargainStatus: number
  /** The record. */
  storeBargainUserId: Id
  alreadyPrice: string
  /** Still to be cut. */
  surplusPrice: string
  /** Cut already, of a hundred. */
  bargainPercent: number
  userHelpList: { avatar: string; nickname: string; addTimeStr: string; price: string }[]
}

export const getBargainUser = shopRecord<{ bargainUserInfo: BargainUserInfo }>(
  'activity/getBargainUser',
  { bargainUserInfo: { bargainStatus: 'number', userHelpList: 'list' } },
  'bargainUserInfo',
)

/** Opens the checkout with what has come down to its lowest price. */
export const orderBargain = (
  page: Page,
  { attrValueId, productId }: BargainInfo,
  { bargainId, bargainUserId }: Omit<BargainName, 'bargainUserUid'>,
): Promise<void> =>
  getPreOrder(page, 'buyNow', [
    { attrValueId: Number(attrValueId), bargainId: Number(bargainId), productNum: 1, productId: Number(productId), bargainUserId: Number(bargainUserId) },
  ])

/** Without `data` nothing has begun: the item is for followers of the official account. */
export const postBargainStart = (id: Id): Promise<ShopReply<{ storeBargainUserId: Id } | null | undefined>> =>
  changing(tellShop('activity/postBargainStart', { id }, { needs: 'storeBargainUserId', answers: 'subscribe' }))

/** Cuts the price once, for oneself or for a friend. */
export const postBargainHelp = (bargain: BargainName): Promise<{ bargainPrice: string }> =>
  changing(requestShop.post('activity/postBargainHelp', { ...bargain }, { needs: 'bargainPrice' }))

/** One of the member's own. */
export interface BargainRecord extends Pick<BargainListItem, 'id' | 'image' | 'title' | 'stopTime' | 'minPrice'> {
  bargainUserId: Id
  /** Once it is ordered. */
  orderId: string
  payPrice: string
}

export const getBargainUserList = shopRows<BargainRecord>('activity/getBargainUserList')

export const getBargainUserCancel = (bargainId: Id): Promise<ShopReply> => changing(tellShop('activity/getBargainUserCancel', { bargainId }))
