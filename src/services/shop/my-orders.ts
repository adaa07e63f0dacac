import { requestShop, shopRecord, shopRows, type Reads } from '@/calls'
import { toast, type Page } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import type { PayType } from './order'
import type { PickupStore } from './pickup'

/** Of a paid order: 0 to be shipped or picked up, 1 on its way, 2 to be reviewed, 3 done. */
export type OrderStatus = 0 | 1 | 2 | 3

/** A product of an order. */
export interface OrderItem {
  image: string
  storeName: string
  price: string
  cartNum: number
  /** The chosen SKU; empty without any. */
  suk: string
  productId: Id
  /** Names the line, together with the order's `id`, for its review, in a shop that tells lines apart. */
  unique?: number
  /** Reviewed already. */
  isReply?: boolean
}

export interface OrderListItem {
  id: number
  /** The order's number. */
  orderId: string
  createTime: string
  activityType: string
  /** In words. */
  orderStatus: string
  orderInfoList: OrderItem[]
  totalNum: number
  payPrice: string
  paid: boolean
  status: OrderStatus
  /** 0 none; 1 and 3 under way; 2 refunded. */
  refundStatus: 0 | 1 | 2 | 3
}

export interface OrderCounts {
  orderCount: number
  sumPrice: string | number
  unPaidCount: number
  unShippedCount: number
  receivedCount: number
  evaluatedCount: number
  completeCount: number
}

export interface OrderInfo extends Pick<OrderListItem, 'id' | 'orderId' | 'createTime' | 'orderInfoList' | 'payPrice' | 'paid' | 'status' | 'refundStatus'> {
  /** 1 for courses and memberships: neither given back nor bought again here. */
  type: number
  orderStatusMsg: string
  /** A picture of the state. */
  statusPic: string
  payTime: string
  payType: PayType | 'offline' | ''
  payTypeStr: string
  /** 1 by courier, 2 for pickup. */
  shippingType: 1 | 2
  deliveryType: 'express' | 'send' | 'fictitious' | ''
  /** The carrier or the deliverer, with the parcel's number or their phone. */
  deliveryName: string
  deliveryId: string
  realName: string
  userPhone: string
  userAddress: string
  /** Shown to the store at pickup. */
  verifyCode: string
  systemStore: PickupStore | null
  proTotalPrice: string
  payPostage: string
  couponId: number
  couponPrice: string
  useIntegral: number
  deductionPrice: string
  /** Why the shop has refused a refund, and when. */
  refundReason: string
  refundReasonTime: string | null
  /** Why the member wants one. */
  refundReasonWap: string
  refundReasonWapExplain: string
  /** The group of a group purchase; 0 without one. */
  pinkId: number
  combinationId: number
  bargainId: number
  seckillId: number
  mark: string
}

/** Which orders a list holds: 0 unpaid, 1 to be shipped, 2 on their way, 3 to be reviewed, 4 done, -3 in a refund. */
export type OrderListType = 0 | 1 | 2 | 3 | 4 | -3

const state: Reads<OrderListItem & OrderInfo> = {
  paid: 'number',
  status: 'number',
  refundStatus: 'number',
  orderInfoList: [{ cartNum: 'number', isReply: 'number' }],
}

/** By the `type` of the list. */
export const getOrderList = shopRows<OrderListItem>('order/getOrderList', state)

export const orderData = shopRecord<OrderCounts>('order/orderData')

/** By its number, `orderNo`. */
export const getOrderDetail = shopRecord<OrderInfo>('order/getOrderDetail', { ...state, type: 'number', shippingType: 'number' }, 'orderId')

/** The picture of a `text` as a code, `width` and `height` px large. */
export const qrcodeApi = shopRecord<{ code: string }>('order/qrcodeApi')

export const orderCancel = (id: Id): Promise<unknown> => requestShop.post('order/orderCancel', { id })

/** It has arrived. */
export const orderTake = (id: Id): Promise<unknown> => requestShop.post('order/orderTake', { id })

export const orderDel = (id: Id): Promise<unknown> => requestShop.post('order/orderDel', { id })

/** From a list to an order's own page. */
export function openOrder(page: Page, { orderId }: Pick<OrderListItem, 'orderId'>): void {
  if (orderId) void page.open('/packages/shop/pages/order_details/index', { order_id: orderId })
  else void toast('缺少订单号无法查看订单详情')
}

/** What a learner can do with an order; "take": say that it has arrived. */
export type OrderAction = 'cancel' | 'pay' | 'refund' | 'group' | 'logistics' | 'take' | 'delete' | 'again'

/** Gives no money back by the app. */
const SCHOOL_WITHOUT_REFUNDS = 966

/** What the state and the kind of an order allow. In a refund there is nothing to do but to wait. */
export function allowedActions(order: OrderInfo, orgDeptId: Id): OrderAction[] {
  const { paid, status, deliveryType, pinkId, combinationId, bargainId, seckillId } = order
  if (order.refundStatus) return []
  /** Courses and memberships can be given back and bought again elsewhere only. */
  const isOfGoods = order.type !== 1
  const isActivity = combinationId > 0 || bargainId > 0 || seckillId > 0
  const isDone = paid && status === 3
  const rules: [OrderAction, boolean][] = [
    ['cancel', !paid],
    ['pay', !paid],
    ['refund', paid && isOfGoods && !sameId(orgDeptId, SCHOOL_WITHOUT_REFUNDS)],
    ['group', pinkId > 0],
    ['logistics', paid && deliveryType === 'express' && status > 0],
    ['take', paid && status === 1],
    ['delete', isDone],
    ['again', isDone && isOfGoods && !isActivity],
  ]
  return rules.flatMap(([action, isAllowed]) => (isAllowed ? action : []))
}
