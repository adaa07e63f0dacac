/*
 * Plays sales, bargains and groups through the shop's calls, as customers who order, pay, help,
 * join and leave. What would take time or other people, such as the end of an offer or more
 * friends, is brought about by calls to the demo's own desk. The tests follow an activity from
 * pre-order to order to payment, since it can end or fill up between any two of these, and then
 * look at prices, states, balances and the reasons given for a refusal or refund.
 */
import { describe, expect, it } from 'vitest'
import { customer, BOOK } from '../../account/customer'
import { ask, memory } from '../../testing'
import type { Call } from '../../topic'
import { takeNotice } from '../settling'

/**
 * Stands in for time and strangers: it ends an offer, adds cuts to a bargain, and fills or ends a
 * group, without being any of the customers.
 */
const desk = (action: string, data: object) => ask(`POST /demo/activities/${action}`, data)

const BOOK_IN = { productId: 2005, attrValueId: 2005, productNum: 1 }
/** Courses, whose SKU has the product's number with 01. */
const course = (id: number) => ({ productId: 7_000_000_000 + id, attrValueId: (7_000_000_000 + id) * 100 + 1, productNum: 1 })

describe('an activity’s price', () => {
  it('is what its page tells, and nothing is taken off it', async () => {
    const { preOrder, price, get } = await customer('buyer')
    const { storeSeckill } = (await get('activity/getSeckillDetail', { id: 301 })).data
    expect(storeSeckill).toMatchObject({ productId: 2005, price: '31.20', otPrice: '52.00', num: 1, quota: 12, seckillStatus: 2 })
    const own = await preOrder({ ...BOOK_IN, seckillId: 301 })
    // Both a coupon and points are asked for, and both take off 0.00. What is to be paid stays
    // 6.00 above the 31.20 of the goods.
    expect(await price(own, { couponId: 64, useIntegral: true })).toMatchObject({ proTotalFee: '31.20', couponFee: '0.00', deductionPrice: '0.00', payFee: '37.20' })
    expect((await get('order/getCouponsOrderPrice', { preOrderNo: own })).data).toEqual([])
  })

  // Each row has the words for the title, the line to be ordered and the message expected. Every
  // one is refused at the pre-order, before there is an order.
  it.each([
    ['another product', { ...BOOK, seckillId: 301 }, '活动不存在'],
    ['more than one piece', { ...BOOK_IN, productNum: 2, seckillId: 301 }, '该商品每次限购1本'],
    ['a sale to come', { productId: 21101, attrValueId: 21101, productNum: 1, seckillId: 3100 }, '活动未开始'],
    ['a sale that is over', { productId: 21101, attrValueId: 21101, productNum: 1, seckillId: 3200 }, '活动已结束'],
    ['what is sold out', { productId: 21101, attrValueId: 21101, productNum: 1, seckillId: 3300 }, '活动商品已售罄'],
    ['a bargain that was never begun', { ...BOOK_IN, bargainId: 401 }, '砍价不存在'],
    ['an unknown group', { ...BOOK_IN, combinationId: 501, pinkId: 5 }, '拼团不存在'],
  ])('isn’t given for %s', async (_, line, reason) => {
    const { post } = await customer('buyer')
    expect((await post('order/preOrderApi', { preOrderType: 'buyNow', orderDetails: [line] })).msg).toBe(reason)
  })

  it('holds for an order that was made in time, and for no later one', async () => {
    const buyer = await customer('buyer')
    const line = { ...course(120446), seckillId: 1_120_446 }
    // Two pre-orders at the same price while the sale is on; just the first becomes an order
    // before it ends.
    const [made, late] = [await buyer.preOrder(line), await buyer.preOrder(line)]
    const { orderNo } = (await buyer.order(made)).data
    // The desk names an offer by its type and number: 1 for a sale, as here, and 3 for a group.
    await desk('end', { activity: '1-1120446' })
    expect((await buyer.order(late)).msg).toBe('活动已结束')
    expect((await buyer.get('order/loadPreOrderApi', { preOrderNo: late })).code).toBe(200)
    // Ordering the same pre-order again gives the order that is there already, even though the
    // sale has ended, and that order can still be paid at its price.
    expect((await buyer.order(made)).data.orderNo).toBe(orderNo)
    expect((await buyer.payBy('yue', orderNo, '335.40')).code).toBe(200)
    const { activityAllH5 } = (await buyer.get('store/getProductDetail', { id: 7_000_120_446 })).data
    // With the sale over, the product's page still lists its other two kinds of activity, but no
    // type 1.
    expect(activityAllH5.map(({ type }: { type: string }) => type)).toEqual(['2', '3'])
  })
})

describe('a bargain', () => {
  it('is cut once by each friend, to the cent, and bought once by its starter', async () => {
    const starter = await customer('buyer')
    const friend = await customer('learner')
    const about = { bargainId: 2_110_553 }
    const { storeBargainUserId: bargainUserId } = (await starter.post('activity/postBargainStart', { id: about.bargainId })).data
    // The state depends on who asks: the starter and a friend get different numbers for the same
    // bargain. Without the bargain's own number, only the offer is named.
    const state = async (who = starter, named: object = { bargainUserId }) => (await who.get('activity/getBargainUser', { ...about, ...named })).data.bargainUserInfo
    expect((await state()).bargainStatus).toBe(1)
    const cut = async (who: typeof starter) => (await who.post('activity/postBargainHelp', { ...about, bargainUserId })).data.bargainPrice
    // The second call is no second cut but tells the first one's amount again, so three calls in
    // this test leave two helpers in the list.
    expect(await cut(starter)).toBe(await cut(starter))
    expect((await state(friend)).bargainStatus).toBe(5)
    await cut(friend)
    // For a friend, 5 turns into 6 by helping.
    expect((await state(friend)).bargainStatus).toBe(6)
    expect(await state()).toMatchObject({ bargainStatus: 3, userHelpList: [{ nickname: '林小满' }, { nickname: '温秋' }] })
    const line = { ...course(110553), ...about, bargainUserId }
    // Not yet cut to the end, so even its starter can't order at this price.
    expect(await starter.preOrder(line)).toBeUndefined()

    await desk('cut', { id: bargainUserId, cuts: 9 })
    // Nine more cuts reach the lowest price: 191.40 is off and nothing is left to cut. With the
    // 127.60 paid below, that makes 319.00.
    expect(await state()).toMatchObject({ bargainStatus: 4, surplusPrice: '0.00', alreadyPrice: '191.40', bargainPercent: 100 })
    // Having helped gives no right to buy; the same line works for the starter right after.
    expect(await friend.preOrder(line)).toBeUndefined()
    const orderNo = await starter.buy(line)
    expect((await state()).bargainStatus).toBe(8)
    // The order uses the bargain up before it is paid.
    expect(await starter.preOrder(line)).toBeUndefined()
    expect((await starter.payBy('yue', orderNo, '127.60')).code).toBe(200)
    // The bargain itself is now paid for, 9, while the offer asked for without it answers 2.
    expect([(await state()).bargainStatus, (await state(starter, {})).bargainStatus]).toEqual([9, 2])
  })
})

describe('a group', () => {
  const line = { ...course(110246), combinationId: 3_110_246 }
  // The group as this customer sees it: `userBool` tells whether they are in it, `count` how many
  // places are left, and `pinkBool` is 0 while it is open, 1 when full and -1 when failed.
  const groupOf = async (who: Awaited<ReturnType<typeof customer>>, id: number) => (await who.get('activity/getCombinationPink', { id })).data

  it('opens its course once it is full, and takes nobody more', async () => {
    const [leader, friend, late] = [await customer('buyer'), await customer('buyer'), await customer('buyer')]
    // A line without `pinkId` opens a group. The pre-order for the course alone is made before the
    // group is paid, to show that ordering checks again and not just the pre-order.
    const [orderNo, alone] = [await leader.buy(line), await leader.preOrder(course(110246))]
    await leader.payBy('yue', orderNo)
    expect((await leader.order(alone)).msg).toBe('该课程正在拼团，成团后即可学习')
    const { pinkId, orderStatusMsg } = await leader.detail(orderNo)
    expect(orderStatusMsg).toBe('拼团中')
    expect(await leader.preOrder(course(110246))).toBeUndefined()
    const joining = { ...line, pinkId }
    // Both are made while a place is free. One stays an unpaid order and the other a pre-order, so
    // that each meets the full group at a later step.
    const [ordered, unordered] = [await late.buy(joining), await late.preOrder(joining)]
    await friend.payBy('yue', await friend.buy(joining))
    expect(await friend.preOrder(joining)).toBeUndefined()
    // Leader and friend have paid, so one of three places is left; the late one's unpaid order
    // holds none.
    expect(await groupOf(leader, pinkId)).toMatchObject({ pinkBool: 0, count: 1, userBool: 1 })
    await desk('group', { id: pinkId, what: 'join' })
    expect(await groupOf(leader, pinkId)).toMatchObject({ pinkBool: 1, count: 0, currentPinkOrder: orderNo })
    expect((await leader.detail(orderNo)).orderStatusMsg).toBe('待评价')
    expect((await late.payBy('yue', ordered)).msg).toBe('该团已满员，请参加其他拼团')
    expect((await late.order(unordered)).msg).toBe('该团已满员，请参加其他拼团')
    // The provider's word of a payment can't be refused like a payment that is just being asked
    // for: the 215.20 yuan have been paid, so the order is taken and refunded at once.
    takeNotice({ memory } as Call, { orderNo: ordered, amount: 21_520, payType: 'weixin' })
    expect(await late.detail(ordered)).toMatchObject({ orderStatusMsg: '已退款', refundReasonWap: '该团已满员，请参加其他拼团' })
    expect(await late.preOrder(course(110246))).toBeDefined()
  })

  it('is no purchase yet: until it is full it earns no promoter anything and has no invoice, and who leaves keeps no points for it', async () => {
    const [promoter, buyer] = [await customer('learner'), await customer('buyer')]
    await buyer.post('binding/spread', { spread: promoter.userId })
    const orderNo = await buyer.buy(line)
    await buyer.payBy('yue', orderNo)
    await buyer.post('user/integralSave', { id: 15 })
    const points = async () => (await buyer.get('user/postIntegralUser')).data.integral
    // What the promoter has earned and how many invoices the buyer can see; a list without data
    // counts as none.
    const money = async () => [(await promoter.get('user')).data.brokeragePrice, (await buyer.send('GET /api-pro/school/member/invoice/list')).data?.length ?? 0]
    expect([await points(), await money()]).toEqual([1230, ['0.00', 0]])
    expect((await buyer.send('GET /api-pro/school/corder/list')).data.data[0].validText).toBe('成团后365天内有效')
    const { pinkId: id } = await buyer.detail(orderNo)
    await buyer.post('activity/postCombinationRemove', { id, cid: 3_110_246 })
    // Leaving takes back the 30 points: 1230 before, 1200 after.
    expect([await points(), await money()]).toEqual([1200, ['0.00', 0]])
    const full = await buyer.buy(line)
    await buyer.payBy('yue', full)
    // The buyer holds one of three places, so two must join to fill the group.
    for (const _ of [1, 2]) await desk('group', { id: (await buyer.detail(full)).pinkId, what: 'join' })
    // A tenth of the 215.20 paid goes to the promoter, and the invoice appears, both only now that
    // the group is full.
    expect(await money()).toEqual(['21.52', 1])
    const { data: messages } = (await buyer.send('GET /api-pro/school/member/getSystemNotice', { pageNum: 1 })).data
    expect(messages.map(({ noticeTitle }: { noticeTitle: string }) => noticeTitle)).toContainEqual(expect.stringMatching(/^拼团成功：/))
  })

  it('gives the money back to who leaves, and to all when its time is over', async () => {
    const [leader, friend] = [await customer('buyer'), await customer('buyer')]
    const open = await leader.buy(line)
    await leader.payBy('yue', open)
    const { pinkId: id } = await leader.detail(open)
    const joined = await friend.buy({ ...line, pinkId: id })
    await friend.payBy('yue', joined)
    // Leaving twice is answered alike, yet the balance below is back at 500.00 and no higher, so
    // the money is returned once.
    for (const _ of [1, 2]) expect((await leader.post('activity/postCombinationRemove', { id, cid: 3_110_246 })).code).toBe(200)
    expect([await leader.balance(), await groupOf(leader, id)]).toMatchObject(['500.00', { userBool: 0, pinkBool: 0, count: 2 }])
    await desk('group', { id, what: 'end' })
    // The friend still counts as one of the group after it has failed, unlike the leader, who left
    // before.
    expect([await friend.balance(), await groupOf(friend, id)]).toMatchObject(['500.00', { userBool: 1, pinkBool: -1, count: 2 }])
    expect([(await leader.detail(open)).refundReasonWap, (await friend.detail(joined)).refundReasonWap]).toEqual(['已退出拼团', '拼团失败'])
  })

  it('fails with its offer, which is offered no longer, and can’t be paid any more', async () => {
    const [leader, late] = [await customer('buyer'), await customer('buyer')]
    // Ordered while the offer runs but not paid, so it is in no group when the offer ends.
    const unpaid = await late.buy({ ...course(110353), combinationId: 3_110_353 })
    const isOffered = async () => (await leader.get('activity/getCombinationList', { page: 1, limit: 99 })).data.list.some(({ id }: { id: number }) => id === 3_110_353)
    expect(await isOffered()).toBe(true)
    await leader.payBy('yue', await leader.buy({ ...course(110353), combinationId: 3_110_353 }))
    await desk('end', { activity: '3-3110353' })
    expect(await leader.balance()).toBe('500.00')
    // Unlike an order made in time for a sale, one for a group can't be paid after the end. It
    // isn't closed either, but goes on waiting for payment.
    expect((await late.payBy('yue', unpaid)).msg).toBe('活动已结束')
    expect((await late.detail(unpaid)).orderStatusMsg).toBe('待付款')
    const { storeCombination } = (await leader.get('activity/getCombinationDetail', { id: 3_110_353 })).data
    expect([await isOffered(), storeCombination.quota]).toEqual([false, 0])
  })

  it('goes on without who has opened it, led by the next', async () => {
    const opener = await customer('bargainer')
    // This customer comes with a group under way, found through the first order in their list.
    const [{ orderId }] = (await opener.get('order/getOrderList', { type: 1, pageNum: 1, pageSize: 10 })).data.list
    const { pinkId: id } = await opener.detail(orderId)
    expect(await groupOf(opener, id)).toMatchObject({ pinkBool: 0, userBool: 1, count: 7 })
    await opener.post('activity/postCombinationRemove', { id, cid: 502 })
    // The same number still finds the group, now with one more place free: 8 instead of 7.
    expect(await groupOf(opener, id)).toMatchObject({ pinkBool: 0, userBool: 0, count: 8 })
  })

  it('takes no second payment for a place while the first isn’t heard of', async () => {
    const [leader, friend] = [await customer('buyer'), await customer('buyer')]
    const book = { ...BOOK_IN, combinationId: 501 }
    const open = await leader.buy(book)
    await leader.payBy('yue', open)
    const joining = { ...book, pinkId: (await leader.detail(open)).pinkId }
    // Two orders for the same place are possible as long as neither is paid.
    const [first, twin] = [await friend.buy(joining), await friend.buy(joining)]
    const { packages: token } = (await friend.payBy('weixin', first)).data.jsConfig
    // The money is paid at the provider, but `notify: false` keeps the news from the shop, which
    // must hold the place in the meantime.
    await ask('POST /demo/pay', { provider: 'wxpay', token, notify: false })
    expect((await friend.payBy('yue', twin)).msg).toBe('该拼团已付款，正在等待支付结果')
    expect(await friend.preOrder(joining)).toBeUndefined()
  })
})
