/*
 * Tests the lists of orders and the steps a member can take, through the same routes that the app
 * calls. Each test asks for its own customers and judges a step by later answers: the order is
 * looked for in the lists, and stock, points and coupons are read again after a cancellation.
 */
import { expect, it } from 'vitest'
import { BOOK, customer } from '../../account/customer'
import { ask } from '../../testing'

/**
 * The `type` each list is asked for by. The order of the keys counts, as the first test compares
 * lists and counters position by position.
 */
const LISTS = { unpaid: 0, waiting: 1, sent: 2, arrived: 3, done: 4, refund: -3 }

/** A customer with their orders by state. */
async function regular() {
  const own = await customer('shopper')
  const list = async (state: keyof typeof LISTS, page = 1) =>
    (await own.get('order/getOrderList', { type: LISTS[state], page, limit: 20 })).data.list
  return { ...own, list, counts: async () => (await own.get('order/orderData')).data }
}

it('each list tells as many orders as the counters, and every order opens with pictures that exist', async () => {
  const { list, counts, detail } = await regular()
  const told = await counts()
  const states = Object.keys(LISTS) as (keyof typeof LISTS)[]
  // Two pages of 20, so a list of more than 40 orders would come out short here.
  const lists = await Promise.all(states.map(async (state) => [...(await list(state)), ...(await list(state, 2))]))
  // The counters have none for refunds, so their number, 2, is written out.
  const numbers = [told.unPaidCount, told.unShippedCount, told.receivedCount, told.evaluatedCount, told.completeCount, 2]
  expect(lists.map(({ length }) => length)).toEqual(numbers)
  // More than one page holds, so the second page is needed for the comparison above.
  expect(numbers[0]).toBeGreaterThan(20)
  expect(Math.min(...numbers)).toBeGreaterThan(0)
  const orders = lists.flat()
  // No order stands in two lists or on two pages.
  expect(new Set(orders.map(({ id }) => id)).size).toBe(orders.length)
  for (const row of orders) {
    const order = await detail(row.orderId)
    expect(order).toMatchObject({ id: row.id, payPrice: row.payPrice, orderInfoList: row.orderInfoList })
    // Goods and postage, less coupon and points. The amounts are decimal texts, and adding them as
    // numbers can be off by a tiny fraction, hence `toBeCloseTo`.
    const sum = Number(order.proTotalPrice) + Number(order.payPostage) - Number(order.couponPrice) - Number(order.deductionPrice)
    expect(Number(order.payPrice)).toBeCloseTo(sum)
    for (const picture of [order.statusPic, order.orderInfoList[0].image]) expect((await fetch(picture)).status, picture).toBe(200)
  }
})

it('a list tells in which activity something was bought', async () => {
  const { get } = await customer('bargainer')
  const tags = async (type: number) => (await get('order/getOrderList', { type })).data.list.map(({ activityType }: { activityType: string }) => activityType)
  // One unpaid order from bargaining, and one waiting order from a group.
  expect([await tags(0), await tags(1)]).toEqual([['砍价'], ['拼团']])
})

it('a cancelled order gives back its coupon, points and stock, and is gone', async () => {
  const { preOrder, order, get, post, detail, payBy } = await customer('buyer')
  const scarce = { productId: 2001, attrValueId: 200103, productNum: 8 }
  const left = async () => (await get('store/getProductDetail', { id: 2001 })).data.productValue['大字版,单本'].stock
  const before = await left()
  // Takes the whole stock, so the shop has 0 left until the order is cancelled.
  const preOrderNo = await preOrder({ ...scarce, productNum: before })
  const { orderNo } = (await order(preOrderNo, { couponId: 64, useIntegral: true })).data
  expect(await left()).toBe(0)
  const { id } = await detail(orderNo)
  expect((await post('order/orderCancel', { id })).code).toBe(200)
  expect(await left()).toBe(before)
  expect((await get('user')).data.integral).toBe(1200)
  // Coupon 64 can be used a second time, and eight copies can be had again.
  expect((await order(await preOrder(scarce), { couponId: 64 })).code).toBe(200)
  // Looking at it, paying it, ordering again from its pre-order and cancelling it twice are each
  // refused.
  const refused = [await get('order/getOrderDetail', { orderNo }), await payBy('yue', orderNo), await order(preOrderNo), await post('order/orderCancel', { id })]
  expect(refused.map(({ code }) => code)).toEqual([500, 500, 500, 500])
})

it('an order that was paid, but of which the shop hasn’t heard, can’t be cancelled', async () => {
  const { list, post, payBy } = await regular()
  const [order] = await list('unpaid')
  const { packages: token } = (await payBy('weixin', order.orderId)).data.jsConfig
  // With `notify: false` the provider takes the money without telling the shop, whose own record
  // still says unpaid.
  await ask('POST /demo/pay', { provider: 'wxpay', token, notify: false })
  const refused = [await post('order/orderCancel', { id: order.id }), await payBy('yue', order.orderId)]
  expect(refused.map(({ msg }) => msg)).toEqual(Array(2).fill('该订单已付款，正在等待支付结果'))
})

it('each step is taken from the state before it only, and by nobody else', async () => {
  const { list, post } = await regular()
  // A customer of the same kind, who has orders too, but not these.
  const other = await regular()
  const steps = { orderCancel: 'unpaid', orderTake: 'sent', orderDel: 'done' } as const
  for (const [step, right] of Object.entries(steps)) {
    for (const state of Object.keys(LISTS) as (keyof typeof LISTS)[]) {
      const [{ id }] = await list(state)
      // Runs for the right state as well, where only the person can be the reason for the refusal.
      expect((await other.post(`order/${step}`, { id })).code).toBe(500)
      if (state !== right) expect((await post(`order/${step}`, { id })).code, `${step} ${state}`).toBe(500)
    }
    // Read anew after the refusals, which must have left an order in its list. The step then moves
    // it out.
    const [{ id }] = await list(right)
    expect((await post(`order/${step}`, { id })).code).toBe(200)
    expect((await list(right)).some((order: { id: number }) => order.id === id)).toBe(false)
  }
})

it('a coupon is received, used by an order, and usable again once that is cancelled', async () => {
  const { get, post, preOrder, order, detail } = await customer('shopper')
  const states = async (type: string): Promise<string[]> =>
    (await get('misc/getUserCoupons', { page: 1, limit: 20, type })).data.list.map(({ id, validStr }: Record<string, unknown>) => `${id} ${validStr}`)
  // Coupon 71 hasn't started, yet stands here, because the route lists `notStart` together with
  // `usable`.
  expect(await states('usable')).toEqual(['62 usable', '66 usable', '71 notStart'])
  expect(await states('unusable')).toEqual(['61 unusable', '64 unusable', '70 overdue'])
  expect((await post('misc/setCouponReceive', { id: 65 })).code).toBe(200)
  const { orderNo } = (await order(await preOrder(BOOK), { couponId: 65 })).data
  expect(await states('unusable')).toContain('65 unusable')
  await post('order/orderCancel', { id: (await detail(orderNo)).id })
  expect(await states('usable')).toContain('65 usable')
  // Having coupon 71 isn't enough to order with it before it starts.
  expect((await order(await preOrder({ ...BOOK, productNum: 3 }), { couponId: 71 })).code).toBe(500)
})
