/*
 * Plays the shop's staff: it lists paid orders to send, refunds and withdrawals to decide and
 * prizes to post, and carries out the answers. The tests that choose the rows also guard the
 * handlers, so an order or withdrawal can be acted on only while it would still be listed. Each
 * action changes the status that its test reads, which takes the row off the desk and makes a
 * second click end in a 404.
 */
import { members } from '../../account/members'
import { refusal, refusalToStop } from '../../data/orders'
import { dateTimeText } from '../../dates'
import { escapeHtml, same, text } from '../../fields'
import { toYuan } from '../../money'
import { ARRIVED, ASKED, ON_ITS_WAY, WAITING, type Order } from '../../shop/order-record'
import { allOrders, buyerOf, giveBack } from '../../shop/orders'
import { PICKUP } from '../../shop/pricing'
import { verifyCode } from '../../shop/routes/my-orders'
import { carriedBy } from '../../shop/shipping'
import { answerWithdrawal, ASKED as TO_PAY, PAID, REFUSED, withdrawals } from '../../shop/withdrawals'
import { Refusal, type Call, type Routes } from '../../topic'
import { webPage } from '../../web-page'
import { deskEntry, toDesk } from '../parts'
import { prizes } from './prizes'

/**
 * An order with a refund under way is not open, so it can't be sent or picked up until that is
 * settled.
 */
const isOpen = ({ paid, refund, cancelled, isHeld }: Order): boolean => paid && !refund.status && !cancelled && !isHeld
/**
 * Differs from `isToPickUp` only in the way of delivery, so a waiting order fits one of the two,
 * never both.
 */
const isToShip = (order: Order): boolean => isOpen(order) && order.status === WAITING && order.delivery.shippingType !== PICKUP
const isToPickUp = (order: Order): boolean => isOpen(order) && order.status === WAITING && order.delivery.shippingType === PICKUP
const isToRefund = ({ refund }: Order): boolean => refund.status === ASKED

/** Of all members; what was paid last comes first. */
function rows(call: Call, fits: (order: Order) => boolean, action: string, name: string, buttons: Record<string, string>): string[] {
  // `filter` makes a new array, so sorting leaves the one from `allOrders` as it was. The times
  // are compared as text.
  const orders = allOrders(call)
    .filter(fits)
    .sort((a, b) => b.payTime.localeCompare(a.payTime))
  return orders.map((order) => {
    const { orderNo, price, refund, items } = order
    // Empty parts are dropped before joining, so a reason without an explanation gets no trailing
    // colon.
    const why = refund.status ? `，${[refund.reason, refund.explanation].filter(Boolean).join('：')}` : ''
    // Names the first product only; an order of three lines reads as its name and '等3种'.
    const words = `${buyerOf(call, order).nickname}，订单 ${orderNo}，${items[0]!.productName}${items.length > 1 ? `等${items.length}种` : ''}，￥${toYuan(price.due)}${why}`
    return deskEntry(`/demo/shop/${action}`, { orderNo }, escapeHtml(words), name, buttons)
  })
}

/**
 * Keeps the member beside each withdrawal, since a handler needs both to tell which one is meant.
 * `TO_PAY` is the withdrawals' own `ASKED`, renamed because orders have one too.
 */
const openWithdrawals = (call: Call) =>
  [...members(call).values()].flatMap((member) =>
    withdrawals(member)
      .filter(({ status }) => status === TO_PAY)
      .map((withdrawal) => ({ member, withdrawal })),
  )

const withdrawalRows = (call: Call): string[] =>
  openWithdrawals(call).map(({ member, withdrawal: { id, amount, account } }) => {
    const words = `${member.nickname}（${member.account || member.phone}），${account}，￥${toYuan(amount)}`
    return deskEntry('/demo/shop/withdrawal', { userId: member.userId, id }, escapeHtml(words), 'answer', { pay: '已打款', refuse: '拒绝提现' })
  })

/** What the shop's staff has to do. */
export const staffDesk = (call: Call): Record<string, string[]> => ({
  待发货: rows(call, isToShip, 'ship', 'way', { express: '快递发货', send: '送货上门' }),
  退款申请: rows(call, isToRefund, 'refund', 'answer', { grant: '同意退款', refuse: '拒绝退款' }),
  佣金提现: withdrawalRows(call),
  待寄奖品: prizes(call),
})

/** Who picks something up tells the code. */
export const pickupForm =
  '<form method="post" action="/demo/shop/pickup"><input name="code" inputmode="numeric" placeholder="核销码" aria-label="核销码" required> <button>核销</button></form>'

function needed(call: Call, fits: (order: Order) => boolean): Order {
  // `same` compares as text and lets an empty number match nothing, so a post without one is
  // refused.
  const order = allOrders(call).find((order) => same(order.orderNo, call.data.orderNo) && fits(order))
  if (!order) throw new Refusal(404, '没有这样的订单', 404)
  return order
}

/** What the people behind the shop do, played by whoever tries it out. */
export const routes: Routes = {
  'POST /demo/shop/ship': (call) => {
    const order = needed(call, isToShip)
    // Everything but 'send' goes by express.
    const way = same(call.data.way, 'send') ? 'send' : 'express'
    // Status and time come after the spread, so they win over fields of the same name from
    // `carriedBy`.
    Object.assign(order, { ...carriedBy(way, order.id), status: ON_ITS_WAY, sentTime: dateTimeText(new Date()) })
    return toDesk()
  },

  'POST /demo/shop/pickup': (call) => {
    // Codes may be typed in groups: '1234 5678' is compared as '12345678'.
    const code = text(call.data.code).replace(/\s/g, '')
    const order = allOrders(call).find((order) => isToPickUp(order) && same(verifyCode(order), code))
    // The form is filled in by hand, so a wrong code brings a page with a way back, not a
    // `Refusal`. A code already used ends here too, as its order is no longer waiting.
    if (!order) return webPage('门店核销', '<p>核销码不正确，或已核销。</p><p><a href="/demo">返回</a></p>', 404)
    Object.assign(order, { status: ARRIVED, arrivedTime: dateTimeText(new Date()) })
    return toDesk()
  },

  'POST /demo/shop/refund': (call) => {
    const order = needed(call, isToRefund)
    if (same(call.data.answer, 'grant')) giveBack(call, order)
    else Object.assign(order.refund, { status: 0, refusal: order.sentTime ? refusal : refusalToStop, refusedAt: dateTimeText(new Date()) })
    return toDesk()
  },

  'POST /demo/shop/withdrawal': (call) => {
    const { userId, id, answer } = call.data
    const asked = openWithdrawals(call).find(({ member, withdrawal }) => same(member.userId, userId) && same(withdrawal.id, id))
    if (!asked) throw new Refusal(404, '没有这样的提现', 404)
    // Only 'pay' pays; a missing or unknown answer refuses.
    answerWithdrawal(asked.withdrawal, same(answer, 'pay') ? PAID : REFUSED)
    return toDesk()
  },
}
