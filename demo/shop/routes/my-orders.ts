/*
 * Tells members what they have ordered and lets them cancel, confirm arrival or delete. Much rests
 * on `stateOf`, which makes one number out of refund, payment and status: the list, the counters,
 * the texts, the pictures and the checks for arrival and deletion read it. `orderRow` and
 * `orderRecord` build on the same `shared` part, one for lists and one for a single order. The
 * steps find an order among the member's own, check it and then change the order itself.
 */
import { encodeQR } from 'qr'
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { findCourse, isLectureAhead } from '../../course/courses'
import { activityNames } from '../../data/activities'
import { dateTimeText } from '../../dates'
import { colours, drawn } from '../../drawing'
import { number, text } from '../../fields'
import { toYuan } from '../../money'
import { ok, page, Refusal, type Call, type Routes } from '../../topic'
import { activityIds } from '../activity-lines'
import { groupIdOf } from '../groups'
import { ARRIVED, DONE, GRANTED, ON_ITS_WAY, WAITING, type Order } from '../order-record'
import { boughtOrders, coursesOf, neededOrder, shownOrders, spentBy } from '../orders'
import { isAwaited } from '../payments'
import { PICKUP } from '../pricing'
import { findStore } from './pickup-stores'

/**
 * This and REFUND aren't statuses of an order, but `stateOf` returns them in the same number, so
 * they mustn't equal one.
 */
const UNPAID = -1
const REFUND = -3

/** Until a lecture has taken place nobody can review it, and nothing is left to do about its order. */
const isBooked = (order: Order): boolean =>
  order.status === ARRIVED && order.lines.every((line) => coursesOf({ lines: [line] }).some((id) => isLectureAhead(findCourse(id)!)))

/**
 * Reckoned at each request and never stored: the order keeps ARRIVED, and stands under it again
 * once its lecture is no longer ahead.
 */
const statusOf = (order: Order): Order['status'] => (isBooked(order) ? DONE : order.status)

/** In which list an order stands. */
export const stateOf = (order: Order): number => (order.refund.status ? REFUND : order.paid ? statusOf(order) : UNPAID)

/** By what `type` a list is asked for. */
const lists: Record<number, number> = { 0: UNPAID, 1: WAITING, 2: ON_ITS_WAY, 3: ARRIVED, 4: DONE, [REFUND]: REFUND }

/**
 * REFUND is left out, since `stateText` answers refunds before it looks here.
 */
const stateTexts = new Map([
  [UNPAID, '待付款'],
  [WAITING, '待发货'],
  [ON_ITS_WAY, '待收货'],
  [ARRIVED, '待评价'],
  [DONE, '已完成'],
])

function stateText(order: Order): string {
  if (order.refund.status) return order.refund.status === GRANTED ? '已退款' : '申请退款中'
  const state = stateOf(order)
  // This and the next check must come before the table: a held order would be told by its plain
  // state, and a booked one, which counts as DONE, as finished.
  if (order.isHeld) return '拼团中'
  if (isBooked(order)) return '已预约'
  return state === WAITING && order.delivery.shippingType === PICKUP ? '待核销' : stateTexts.get(state)!
}

export const payTexts: Record<string, string> = { weixin: '微信支付', yue: '余额支付', alipay: '支付宝支付' }

/**
 * `items` and `reviewed` run in parallel, so one index means the same line in both. `unique`
 * counts from 1.
 */
const shared = (order: Order) => ({
  id: order.id,
  orderId: order.orderNo,
  createTime: order.createTime,
  payPrice: toYuan(order.price.due),
  paid: order.paid,
  status: statusOf(order),
  refundStatus: order.refund.status,
  orderInfoList: order.items.map(({ productId, productName, image, sku, price, payNum }, index) => ({
    productId,
    image,
    price,
    storeName: productName,
    cartNum: payNum,
    suk: sku,
    unique: index + 1,
    isReply: order.reviewed[index]!,
  })),
})

/**
 * The first line alone decides the activity, which goes before pickup.
 */
const orderRow = (order: Order) => ({
  ...shared(order),
  activityType: order.lines[0]!.activity ? activityNames[order.lines[0]!.activity.type] : order.delivery.shippingType === PICKUP ? '核销' : '普通',
  orderStatus: stateText(order),
  totalNum: order.items.reduce((sum, { payNum }) => sum + payNum, 0),
})

/**
 * Keys written below the two spreads win over theirs. A point is worth a cent, so 1200 points
 * deduct 12.00. The pickup code is shown once the order is paid: id 12 gives 12 × 7919 = 95028,
 * filled up to 0000095028.
 */
export const orderRecord = (order: Order) => ({
  ...shared(order),
  ...order.delivery,
  type: order.deliveryType === 'fictitious' ? 1 : 0,
  orderStatusMsg: stateText(order),
  statusPic: `/static/order-states/${stateOf(order)}.svg`,
  payTime: order.payTime,
  payType: order.payType,
  payTypeStr: payTexts[order.payType] ?? '',
  deliveryType: isBooked(order) ? '' : order.deliveryType,
  deliveryName: order.deliveryName,
  deliveryId: order.deliveryId,
  verifyCode: order.paid ? verifyCode(order) : '',
  systemStore: findStore(order.delivery.storeId) ?? null,
  proTotalPrice: toYuan(order.price.goods),
  payPostage: toYuan(order.price.postage),
  couponId: order.couponId,
  couponPrice: toYuan(order.price.coupon),
  useIntegral: order.price.points,
  deductionPrice: toYuan(order.price.points),
  refundReason: order.refund.refusal,
  refundReasonTime: order.refund.refusedAt,
  refundReasonWap: order.refund.reason,
  refundReasonWapExplain: order.refund.explanation,
  // Who hasn't paid yet has opened none.
  pinkId: order.paid ? groupIdOf(order) : (order.lines[0]!.activity?.groupId ?? 0),
  ...activityIds(order.lines),
  mark: order.mark,
})

/** What a store asks for at pickup. */
export const verifyCode = ({ id, delivery }: Order): string => (delivery.shippingType === PICKUP ? String((id * 7919) % 1e10).padStart(10, '0') : '')

export function orderById(member: Member, given: unknown): Order {
  // Looks through this member's orders only, so somebody else's id is answered like one that
  // doesn't exist.
  const order = shownOrders(member).find(({ id }) => id === number(given))
  if (!order) throw new Refusal(500, '订单不存在')
  return order
}

export function cancel(call: Call, order: Order): void {
  if (order.paid) throw new Refusal(500, '该订单已支付，不能取消')
  // The provider may have the money before the shop has booked it; cancelling then would leave a
  // payment without an order.
  if (isAwaited(call, order)) throw new Refusal(500, '该订单已付款，正在等待支付结果')
  // Setting this is the whole of cancelling: no stock, coupon or points are booked back here.
  order.cancelled = true
}

/** A parcel in the state's colour, further on its way with each. */
function draw(state: number): string {
  // States go down to -3, and a negative remainder would find no colours. Adding 7 first makes 4
  // of -3 and 6 of -1.
  const [light, dark] = colours[(state + 7) % colours.length]!
  // Dots up to the state are dark: state 2 fills three of the four, -1 none.
  const steps = [0, 1, 2, 3].map((at) => `<circle cx="${45 + at * 30}" cy="124" r="5" fill="${at <= state ? dark : '#d9dee8'}"/>`)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="30 20 120 114"><path fill="${light}" d="M50 42l40-18 40 18v46l-40 18-40-18z"/>
<path fill="${dark}" d="M90 60l40-18v46l-40 18z"/><path fill="#fff" opacity=".85" d="M66 35l40 18v14l10-5V49L76 30z"/>${steps.join('')}</svg>`
}

/** What members have ordered, and what becomes of it. */
export const routes: Routes = {
  'GET /api-shop/front/order/getOrderList': (call) => {
    // A type that isn't in the table gives undefined, which equals no state, so the page is empty.
    const state = lists[number(call.data.type)]
    return page(
      call,
      shownOrders(needMember(call))
        .filter((order) => stateOf(order) === state)
        .map(orderRow),
    )
  },

  'GET /api-shop/front/order/orderData': (call) => {
    const member = needMember(call)
    const orders = shownOrders(member)
    // Goes over the same orders with the same `stateOf` as the list, so that the two agree.
    const count = (state: number): number => orders.filter((order) => stateOf(order) === state).length
    return ok({
      orderCount: boughtOrders(member).length,
      sumPrice: toYuan(spentBy(member)),
      unPaidCount: count(UNPAID),
      unShippedCount: count(WAITING),
      receivedCount: count(ON_ITS_WAY),
      evaluatedCount: count(ARRIVED),
      completeCount: count(DONE),
    })
  },

  'GET /api-shop/front/order/getOrderDetail': (call) => ok(orderRecord(neededOrder(needMember(call), call.data.orderNo))),

  'POST /api-shop/front/order/orderCancel': (call) => {
    cancel(call, orderById(needMember(call), call.data.id))
    return ok()
  },

  'POST /api-shop/front/order/orderTake': (call) => {
    const order = orderById(needMember(call), call.data.id)
    // Asks `stateOf` and not `status`, so that an order under refund is refused too.
    if (stateOf(order) !== ON_ITS_WAY) throw new Refusal(500, '该订单不在待收货状态')
    Object.assign(order, { status: ARRIVED, arrivedTime: dateTimeText(new Date()) })
    return ok()
  },

  'POST /api-shop/front/order/orderDel': (call) => {
    const order = orderById(needMember(call), call.data.id)
    if (stateOf(order) !== DONE) throw new Refusal(500, '订单完成后才能删除')
    order.deleted = true
    return ok()
  },

  'GET /api-shop/front/order/qrcodeApi': (call) => {
    // Called for its check alone, as the code doesn't depend on who asks.
    needMember(call)
    const [content, width, height] = [text(call.data.text), number(call.data.width), number(call.data.height)]
    if (!content) throw new Refusal(400, '参数校验失败')
    // `replace` changes the first match only, which is the opening tag. A width or height of 0
    // falls back to 145.
    const code = encodeQR(content, 'svg').replace('<svg', `<svg width="${width || 145}" height="${height || 145}"`)
    return ok({ code: `data:image/svg+xml;base64,${btoa(code)}` })
  },

  'GET /static/order-states/:name': ({ params }) => drawn(draw(number(params.name!.replace('.svg', '')))),
}
