import { requestShop, type ShopReply } from '@/calls/request-shop'
import type { Id } from '@/utils/ids'
import type { OrderInfo } from './my-orders'
import type { ListProduct } from './store'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

/** What an order that is to be given back was about. */
export const applyRefund = (orderNo: string): Answer<Pick<OrderInfo, 'orderId' | 'orderInfoList' | 'payPrice'>> =>
  requestShop.get('order/applyRefund', { orderNo })

export const ordeRefundReason = (): Answer<string[]> => requestShop.get('order/ordeRefundReason')

interface RefundRequest {
  /** One of the reasons. */
  text: string
  refund_reason_wap_explain: string
  /** Addresses of pictures, joined by ",". */
  refund_reason_wap_img: string
  /** The order's number. */
  uni: string
}

export const orderRefundVerify = (request: RefundRequest): Answer => requestShop.post('order/orderRefundVerify', { ...request })

/** A line of an order, as its review shows it. */
export interface ReviewedProduct {
  productId: Id
  image: string
  storeName: string
  sku: string
  truePrice: string
  cartNum: number
}

export const orderProduct = (line: { orderId: number; uni: number }): Answer<ReviewedProduct> => requestShop.get('order/orderProduct', line)

interface NewReview {
  comment: string
  /** 1 to 5, or empty. */
  productScore: number | ''
  serviceScore: number | ''
  /** Their addresses as JSON, or empty. */
  pics: string
  productId: Id
  sku: string
  orderNo: string
  unique: number
}

export const orderComment = (review: NewReview): Answer => requestShop.post('order/orderComment', { ...review })

/** Where a parcel is; the newest step first. */
export interface Logistics {
  product: { productImg: string; productName: string; price: string; payNum: number }
  orderInfo: { deliveryName: string; deliveryId: string }
  expressList: { status: string; time: string }[]
  hostProduct: ListProduct[]
}

export const getLogistics = (orderNo: string): Answer<Logistics> => requestShop.get('order/getLogistics', { orderNo })
