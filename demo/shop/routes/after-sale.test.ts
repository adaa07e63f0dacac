/*
 * Drives the shop's after-sale routes through whole orders, from buying and paying to refund,
 * parcel, pickup and review. Each test gets its own customer from `buyer`, whose `paid` returns
 * the number of an order settled from the balance and whose `apply` asks for a refund and returns
 * just the answer's code. `staff` plays the shop's side: it ships, hands over, and grants or
 * refuses refunds. The steps within a test build on each other, since each moves the same order to
 * the state that the next one expects.
 */
import { describe, expect, it } from 'vitest'
import { BOOK, COURSE, customer, PENCILS } from '../../account/customer'
import { ask } from '../../testing'

/**
 * No member's token goes along here, unlike the calls that a buyer makes through `post` and `get`.
 */
const staff = (action: string, data: object) => ask(`POST /demo/shop/${action}`, data)

async function buyer() {
  const own = await customer('buyer')
  return {
    ...own,
    // Buying alone leaves an order unpaid, and an unpaid one can't be refunded, so both steps are
    // joined here.
    paid: async (line: object | object[], chosen?: object): Promise<string> => {
      const orderNo = await own.buy(line, chosen)
      await own.payBy('yue', orderNo)
      return orderNo
    },
    // `chosen` is spread last and so can replace a valid field with a bad one, such as an empty
    // `text`.
    apply: async (uni: string, chosen: object = {}) =>
      (await own.post('order/orderRefundVerify', { text: '与描述不符', refund_reason_wap_explain: '', refund_reason_wap_img: '', uni, ...chosen })).code,
  }
}

describe('a refund', () => {
  it('that is refused leaves the order as it was; granted, it returns money, coupon and points', async () => {
    const { paid, apply, detail, balance, get } = await buyer()
    // The account starts with 500.00, so the 396.00 checked below means that 104.00 was paid after
    // coupon and points.
    const orderNo = await paid(BOOK, { couponId: 64, useIntegral: true })
    const before = await detail(orderNo)
    expect(await balance()).toBe('396.00')
    // The second application meets a refund that is already asked for. Nothing was split off this
    // order, so it is refused and not taken for a repeat.
    expect([await apply(orderNo), await apply(orderNo)]).toEqual([200, 500])
    expect((await detail(orderNo)).refundStatus).toBe(1)
    await staff('refund', { orderNo, answer: 'refuse' })
    const refused = await detail(orderNo)
    expect(refused).toMatchObject({ refundStatus: 0, status: before.status, orderStatusMsg: '待发货' })
    expect(refused.refundReason).toBeTruthy()
    expect(refused.refundReasonTime).toBeTruthy()
    // A refusal sets the refund status back to 0, which is what lets the buyer ask again.
    expect(await apply(orderNo)).toBe(200)
    // Both grants run at once, and the balance below must still be 500.00: paying back twice would
    // make it 604.00.
    await Promise.all([staff('refund', { orderNo, answer: 'grant' }), staff('refund', { orderNo, answer: 'grant' })])
    expect(await detail(orderNo)).toMatchObject({ refundStatus: 2, refundReason: '', refundReasonTime: null })
    expect(await balance()).toBe('500.00')
    expect((await get('user')).data.integral).toBe(1200)
    expect((await get('misc/getUserCoupons', { type: 'usable', page: 1, limit: 20 })).data.list).toHaveLength(2)
  })

  it('needs a paid order, one of the reasons, and pictures that lie with us', async () => {
    const { paid, buy, apply } = await buyer()
    const other = await buyer()
    const orderNo = await paid(PENCILS)
    // The refused attempts from here on must leave no trace on the paid order, or the last one,
    // with two pictures of our own, could not succeed.
    expect(await apply(await buy(PENCILS))).toBe(500)
    expect(await other.apply(orderNo)).toBe(500)
    expect(await apply(orderNo, { text: '' })).toBe(500)
    expect(await apply(orderNo, { refund_reason_wap_img: 'http://elsewhere.example/x.png' })).toBe(400)
    expect(await apply(orderNo, { refund_reason_wap_img: 'http://localhost/static/upload/a.png,http://localhost/static/upload/b.png' })).toBe(200)
  })
})

it('an order goes from its payment by parcel to its reviews, which stand on the product’s page', async () => {
  const { preOrder, order, payBy, post, get, detail } = await buyer()
  // The order of the lines matters: the book is place 1 and the pencils are place 2 in the calls
  // below.
  const lines = [BOOK, { ...PENCILS, productId: 2103, attrValueId: 2103 }]
  const { orderNo } = (await order(await preOrder(...lines))).data
  await payBy('yue', orderNo)
  const { id } = await detail(orderNo)
  // Until the order is sent by express there is no parcel to follow, so the route refuses.
  expect((await get('order/getLogistics', { orderNo })).code).toBe(500)
  await staff('ship', { orderNo, way: 'express' })
  const { orderInfo, expressList } = (await get('order/getLogistics', { orderNo })).data
  // Spreading `orderInfo` demands that the order's detail names the same courier and parcel number
  // as the logistics answer.
  expect(await detail(orderNo)).toMatchObject({ status: 1, deliveryType: 'express', ...orderInfo })
  expect(expressList).toHaveLength(1)
  const review = (unique: number, chosen: object = {}) =>
    post('order/orderComment', { orderNo, unique, comment: '清楚好用', productScore: 4, serviceScore: '', pics: '', ...chosen }).then(({ code }) => code)
  // The parcel is on its way but not yet taken in, so it is too early for a review.
  expect(await review(2)).toBe(500)
  await post('order/orderTake', { id })
  expect((await get('order/orderProduct', { orderId: id, uni: 2 })).data).toMatchObject({ productId: 2103, truePrice: '12.50', cartNum: 1 })
  expect([await review(2, { comment: ' ' }), await review(3), await review(2, { productScore: 6 })]).toEqual([500, 500, 400])
  // The status stays 2 after the first review because the book still has none.
  expect([await review(2), await review(2), (await detail(orderNo)).status]).toEqual([200, 500, 2])
  const pics = JSON.stringify(['http://localhost/static/upload/a.png'])
  // A `unique` of 0 names no line, so the review goes to the first without one, the book. That was
  // the last, and the status becomes 3.
  expect([await review(0, { pics }), (await detail(orderNo)).status]).toEqual([200, 3])
  const { productReply } = (await get('store/getReplyProduct', { id: 2103 })).data
  expect(productReply).toMatchObject({ comment: '清楚好用', score: 4 })
})

it('what is picked up is handed over for its code, once', async () => {
  const { paid, detail } = await buyer()
  const orderNo = await paid(PENCILS, { shippingType: 2, storeId: 801, realName: '温秋', phone: '13600000021' })
  const { verifyCode: code, systemStore, status } = await detail(orderNo)
  expect([systemStore.id, status]).toEqual([801, 0])
  // The calls run one after the other: shipping a pickup order and a wrong code fail, the right
  // code works, and the same code fails once used.
  const answers = [await staff('ship', { orderNo }), await staff('pickup', { code: '1' }), await staff('pickup', { code }), await staff('pickup', { code })]
  expect(answers.map(({ status }) => status)).toEqual([404, 404, 200, 404])
  expect((await detail(orderNo)).status).toBe(2)
})

it('a course waits for its review at once, and can’t be given back', async () => {
  const { buy, payBy, detail, apply } = await buyer()
  const orderNo = await buy(COURSE)
  const { alipayRequest: token } = (await payBy('alipay', orderNo)).data
  await ask('POST /demo/pay', { provider: 'alipay', token, notify: true })
  // The order is paid by now, so what refuses the refund is that none of its lines was sent.
  expect(await apply(orderNo)).toBe(500)
  expect(await detail(orderNo)).toMatchObject({ type: 1, deliveryType: 'fictitious', status: 2 })
})

// The points lower the course's share to 436.90, which is 2.10 less than the 439.00 it costs when
// the coupon goes to the book alone.
it.each([
  ['points taken off both', PENCILS, { useIntegral: true }, '436.90'],
  ['a coupon of its own', { ...BOOK, productNum: 1 }, { couponId: 64 }, '439.00'],
])('what was sent comes back without the course that was bought with it, at what it had cost: %s', async (_, line, chosen, coursePrice) => {
  const { paid, post, get, send, detail, balance } = await buyer()
  const course = { productId: 7_000_110_153, attrValueId: 700_011_015_301, productNum: 1 }
  const orderNo = await paid([course, line], chosen)
  const courseOrder = async () => (await send('GET /api-pro/school/corder/detail', { orderId: orderNo })).data
  const before = await courseOrder()
  expect(before.salePrice).toBe(coursePrice)
  // Read before the refund is asked for, because afterwards this order number stands for the
  // course alone and shows a smaller price.
  const due = Number((await detail(orderNo)).payPrice)
  const { orderInfoList, payPrice } = (await get('order/applyRefund', { orderNo })).data
  expect(orderInfoList.map(({ productId }: typeof PENCILS) => productId)).toEqual([line.productId])
  expect(Number(payPrice) + Number(before.salePrice)).toBeCloseTo(due)
  // The answer to the first was lost.
  const wish = { text: '与描述不符', uni: orderNo }
  // The first call splits the parcel off as an order of its own. The second finds that part by the
  // number it came from and answers 200 without splitting again.
  expect([(await post('order/orderRefundVerify', wish)).code, (await post('order/orderRefundVerify', wish)).code]).toEqual([200, 200])
  const [refund, ...others] = (await get('order/getOrderList', { type: -3 })).data.list
  // Exactly one refund may be listed, at the price that was quoted before.
  expect([refund.payPrice, others]).toEqual([payPrice, []])
  await staff('refund', { orderNo: refund.orderId, answer: 'grant' })
  // With 500 at the start, what stays spent is the course's share.
  expect(Number(await balance())).toBeCloseTo(500 - due + Number(payPrice))
  expect((await get('misc/getUserCoupons', { type: 'usable' })).data.list).toHaveLength(2)
  expect(await courseOrder()).toEqual(before)
  expect(await detail(orderNo)).toMatchObject({ payPrice: before.salePrice, type: 1, refundStatus: 0, orderStatusMsg: '待评价' })
  // The part that came back has its own number, and asking for it once more is refused.
  expect((await post('order/orderRefundVerify', { text: '与描述不符', uni: refund.orderId })).code).toBe(500)
})

it('a lecture that is still to come waits neither for a parcel nor for a review', async () => {
  const { paid, get, post, detail } = await buyer()
  const orderNo = await paid({ productId: 7_000_110_159, attrValueId: 700_011_015_901, productNum: 1 })
  const review = async () => (await post('order/orderComment', { orderNo, unique: 1, comment: '讲得很清楚' })).code
  // Counts the orders in lists 1 to 4; the lecture must turn up in the fourth and nowhere else.
  const lists = () => Promise.all([1, 2, 3, 4].map(async (type) => (await get('order/getOrderList', { type })).data.list.length))
  expect(await detail(orderNo)).toMatchObject({ orderStatusMsg: '已预约', deliveryType: '' })
  expect([await review(), await lists()]).toEqual([500, [0, 0, 0, 1]])
})
