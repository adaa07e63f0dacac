import { requestShop, shopRecord, shopRows } from '@/calls'
import type { Id } from '@/utils/ids'
import type { OrderInfo } from './my-orders'
import type { ListProduct } from './products'

/** What an order that is to be given back was about, by its number, `orderNo`. */
export const applyRefund = shopRecord<Pick<OrderInfo, 'orderInfoList'> & { payPrice?: string }>('order/applyRefund', {
  orderInfoList: [{ cartNum: 'number' }],
})

export const ordeRefundReason = shopRows<string>('order/ordeRefundReason')

interface RefundRequest {
  /** One of the reasons. */
  text: string
  refund_reason_wap_explain: string
  /** Addresses of pictures, joined by ",". */
  refund_reason_wap_img: string
  /** The order's number. */
  uni: string
}

export const orderRefundVerify = (request: RefundRequest): Promise<unknown> => requestShop.post('order/orderRefundVerify', { ...request })

/** A line of an order, as its review shows it. */
export interface ReviewedProduct {
  productId: Id
  image: string
  storeName: string
  sku: string
  truePrice: string
  cartNum: number
}

/** By the order's id, `orderId`, and the line's `uni`. */
export const orderProduct = shopRecord<ReviewedProduct>('order/orderProduct', undefined, 'productId')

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

export const orderComment = (review: NewReview): Promise<unknown> => requestShop.post('order/orderComment', { ...review })

/** Where a parcel is; the newest step first. */
export interface Logistics {
  product: { productImg: string; productName: string; price: string; payNum: number }
  orderInfo: { deliveryName: string; deliveryId: string } | null
  expressList: { status: string; time: string }[]
  hostProduct: ListProduct[]
}

/** By the order's number, `orderNo`. */
export const getLogistics = shopRecord<Logistics>('order/getLogistics', { expressList: 'list', hostProduct: 'list' }, 'product')
