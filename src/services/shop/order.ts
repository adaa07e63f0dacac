import { requestShop, shopRecord } from '@/calls'
import type { Id } from '@/utils/ids'
import { changingCart } from './cart-changes'
import { changing, checking } from './changes'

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
  /** Where a self-study learner buys. */
  regionId?: Id
  regionName?: string
}

/** Prices an order before it is made; the checkout shows it by its number. */
export const preOrderApi = (order: { preOrderType: PreOrderType; orderDetails: OrderLine[] }): Promise<{ preOrderNo: string }> =>
  checking(requestShop.post('order/preOrderApi', { ...order }, { needs: 'preOrderNo' }))

/** What an order costs, as the shop has reckoned it; amounts in yuan. */
export interface OrderPrice {
  /** Of the goods alone. */
  proTotalFee: string
  couponFee: string
  /** Paid with points. */
  deductionPrice: string
  freightFee: string
  payFee: string
  useIntegral: boolean
  usedIntegral: number
  surplusIntegral: number
}

export interface PreOrderLine {
  productId: Id
  attrValueId: Id
  productName: string
  image: string
  sku: string
  price: string
  payNum: number
}

/** A priced order that hasn't been made yet. */
export interface PreOrder extends OrderPrice {
  orderDetailList: PreOrderLine[]
  orderProNum: number
  /** The buyer's default address; 0 when they have none. */
  addressId: number
  userBalance: string
  userIntegral: number
  /** 0 unless the order joins such an activity. */
  bargainId: number
  combinationId: number
  seckillId: number
}

/** The ways to pay that the shop takes: on when it reads as 1. */
export interface PaySwitches {
  payWeixinOpen: string | number
  yuePayStatus: string | number
  aliPayStatus: string | number
}

export interface PreOrderAnswer extends PaySwitches {
  orderInfoVo: PreOrder
  /** "true" where the shop has places for pickup. */
  storeSelfMention: string
}

export type PayType = 'weixin' | 'yue' | 'alipay'
/** "weixinh5" asks for a page of the browser, whichever the wallet. */
export type PayChannel = 'weixinAppIos' | 'weixinAppAndroid' | 'appAliPay' | 'weixinh5'

interface PriceRequest {
  addressId: number
  useIntegral: boolean
  couponId: Id
  /** 1 by courier, 2 for pickup. */
  shippingType: 1 | 2
  preOrderNo: string
}

export interface NewOrder extends PriceRequest {
  /** Who picks it up. */
  realName: string
  phone: string
  payType: PayType
  payChannel: PayChannel
  mark: string
  /** 0 without pickup. */
  storeId: Id
}

/** What a WeChat wallet is called with, as the shop has signed it. */
export interface JsConfig {
  appId: string
  nonceStr: string
  partnerid: string
  packages: string
  timeStamp: string
  paySign: string
  /** The pay page for a browser. */
  mwebUrl?: string
}

export interface PayRequest {
  appId: string | null
  appPackageName: string
  openId: string
  orderNo: string
  payChannel: PayChannel | ''
  payType: PayType
  /** What the learner has been shown: the shop takes no other amount. */
  payPrice: string
  scene?: 0 | 1177
}

/** `payType` decides how it is paid, whatever was asked for; "yue" is paid already. */
export interface PayAnswer {
  payType: PayType | 'weixinh5'
  jsConfig?: JsConfig
  alipayRequest?: string
  orderNo: string
}

/** By its `preOrderNo`. */
export const loadPreOrderApi = shopRecord<PreOrderAnswer>('order/loadPreOrderApi', { orderInfoVo: { orderDetailList: 'list' } }, 'orderInfoVo')

export const postOrderComputed = (order: PriceRequest): Promise<OrderPrice> => requestShop.post('order/postOrderComputed', { ...order }, { needs: 'payFee' })

/** The ways to pay that the shop takes, outside a checkout. */
export const getPayConfig = shopRecord<PaySwitches>('order/getPayConfig', undefined, 'yuePayStatus')

/**
 * Makes the order. Asked again for the same pre-order, because the answer was lost, it answers the same number. Not every
 * shop says what is to be paid. The lines that it was made of leave the cart.
 */
export const orderCreate = (order: NewOrder): Promise<{ orderNo: string; payPrice?: string }> =>
  changing(changingCart(requestShop.post('order/orderCreate', { ...order }, { needs: 'orderNo' })))

export const orderPay = (payment: PayRequest): Promise<PayAnswer> => requestShop.post('order/orderPay', { ...payment }, { needs: 'payType' })

/** Done once the shop has heard of the payment from the wallet's own service; rejects with the reason otherwise. */
export const wechatQueryPayResult = (orderNo: string): Promise<unknown> => requestShop.get('order/wechatQueryPayResult', { orderNo })
export const alipayQueryPayResult = (orderNo: string): Promise<unknown> => requestShop.get('order/alipayQueryPayResult', { orderNo })
