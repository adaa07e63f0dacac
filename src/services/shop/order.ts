import { requestShop, type ShopReply } from '../request-shop'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

export type PreOrderType = 'buyNow' | 'video' | 'shoppingCart' | 'again'

/** What is bought: a SKU of a product, lines of the cart, or an earlier order. */
export interface OrderLine {
  attrValueId?: number
  productId?: number
  productNum?: number
  seckillId?: number
  bargainId?: number
  bargainUserId?: number
  combinationId?: number
  pinkId?: number
  shoppingCartId?: number
  orderNo?: string
}

/** Prices an order before it is made; the checkout shows it by its number. */
export const preOrderApi = (order: { preOrderType: PreOrderType; orderDetails: OrderLine[] }): Answer<{ preOrderNo: string }> =>
  requestShop.post('order/preOrderApi', order)

/** What is in the member's cart: "total" counts its lines, "sum" its pieces. */
export const getCartCounts = (numType: boolean, type: 'total' | 'sum'): Answer<{ count: number }> =>
  requestShop.get('order/getCartCounts', { numType, type })
