/*
 * Tests buying from the price to the payment: a pre-order is made, its price asked for, it becomes
 * an order, and the order is paid from the balance or through a provider. Sums are compared to the
 * cent, so other prices in the shop's records or other points of a customer change the numbers
 * here. The demo provider can take money with or without telling the shop, and several tests look
 * at what happens in between.
 */
import { describe, expect, it } from 'vitest'
import { BOOK, COURSE, customer, PENCILS, SCARCE } from '../../account/customer'
import { ask, memory } from '../../testing'
import type { Call } from '../../topic'
import { takeNotice } from '../settling'

/**
 * GET goes to /demo/pay/due and tells what a token is for; other methods go to /demo/pay itself.
 */
const provider = async (method: string, data: object) => (await ask(`${method} /demo/pay${method === 'GET' ? '/due' : ''}`, data)).body

describe('the price', () => {
  it('is reckoned in whole cents from the shop’s own records', async () => {
    const { preOrder, price } = await customer('buyer')
    // The price of 0.01 sent along counts for nothing, nor does the `payFee` below. 3 × 9.90 is
    // 29.70; less 1200 points, worth 12.00, and with 6.00 of postage that makes 23.70.
    const three = await preOrder({ ...PENCILS, productNum: 3, price: 0.01 })
    expect(await price(three, { payFee: 1, useIntegral: true })).toMatchObject({
      proTotalFee: '29.70', deductionPrice: '12.00', freightFee: '6.00', payFee: '23.70', usedIntegral: 1200, surplusIntegral: 0,
    })
    const two = await preOrder(BOOK)
    // Goods of 118.00 and postage of 6.00 make 124.00, and coupon 64 takes off 8.00. Pickup, in
    // the next line, saves the postage instead.
    expect((await price(two, { couponId: 64 })).payFee).toBe('116.00')
    expect((await price(two, { shippingType: 2 })).payFee).toBe('118.00')
  })

  it('follows the district, and the membership', async () => {
    const { preOrder, price, get } = await customer('buyer')
    // Skips the first address. Sent to the second, the same goods cost 18.00 of postage instead of
    // 6.00.
    const [, far] = (await get('user/getAddressList')).data.list
    expect((await price(await preOrder(BOOK), { addressId: far.id })).freightFee).toBe('18.00')
    const member = await customer('owner')
    expect((await member.price(await member.preOrder({ productId: 2003, attrValueId: 2003, productNum: 1 }))).proTotalFee).toBe('36.50')
  })
})

describe('an order', () => {
  it('is made once of each pre-order, with the newest choices until a payment has begun', async () => {
    const { preOrder, order, detail, payBy, get } = await customer('buyer')
    const preOrderNo = await preOrder(BOOK)
    // Both requests are under way at once, as after a double tap, and must end in one order.
    const [first, twin] = await Promise.all([order(preOrderNo, { couponId: 64 }), order(preOrderNo, { couponId: 64 })])
    const { orderNo } = first.data
    expect(twin.data.orderNo).toBe(orderNo)
    expect((await detail(orderNo)).payPrice).toBe('116.00')
    // Until a payment has begun the order is changed in place: it keeps its number, and without
    // the coupon its price goes from 116.00 to 124.00.
    expect((await order(preOrderNo, { couponId: 0 })).data.orderNo).toBe(orderNo)
    expect((await detail(orderNo)).payPrice).toBe('124.00')
    await payBy('weixin', orderNo)
    // A payment has begun for 124.00, so a price with the coupon is refused. The next request
    // changes only the way to pay and gets the order as it stands.
    expect((await order(preOrderNo, { couponId: 64 })).code).toBe(500)
    expect((await order(preOrderNo, { payType: 'yue' })).data).toEqual({ orderNo, payPrice: '124.00' })
    expect((await detail(orderNo)).payPrice).toBe('124.00')
    expect((await get('order/loadPreOrderApi', { preOrderNo })).code).toBe(500)
  })

  it('takes stock, coupon and points together, or none of them', async () => {
    const { preOrder, order, price, get } = await customer('buyer')
    // Both are made before either is ordered, because the stock is enough for one of them only.
    const [first, late] = [await preOrder(SCARCE), await preOrder(SCARCE, BOOK)]
    expect((await order(first)).code).toBe(200)
    expect((await order(late, { couponId: 64, useIntegral: true })).msg).toBe('商品库存不足')
    // The failed order asked for points and a coupon too. The points are still there, and the next
    // order can use the coupon.
    expect((await get('user')).data.integral).toBe(1200)
    const next = await preOrder(BOOK)
    expect((await order(next, { couponId: 64, useIntegral: true })).code).toBe(200)
    const after = await preOrder(BOOK)
    expect((await order(after, { couponId: 64 })).msg).toBe('优惠券不可用')
    expect((await order(after, { useIntegral: true })).code).toBe(500)
    // The order before has used up the 1200 points, so the price is reckoned without them and not
    // refused.
    expect((await price(after, { useIntegral: true })).usedIntegral).toBe(0)
  })

  it('takes as many points as the member was told, or is refused', async () => {
    const { preOrder, order, price } = await customer('buyer')
    const [first, late] = [await preOrder(PENCILS), await preOrder(BOOK)]
    expect((await price(late, { useIntegral: true })).usedIntegral).toBe(1200)
    expect((await order(first, { useIntegral: true })).code).toBe(200)
    // The first order took 990 points for goods of 9.90, which leaves 210. The late one was told
    // 1200, and instead of quietly taking fewer it is refused until the price has been asked for
    // again.
    expect((await order(late, { useIntegral: true })).msg).toBe('积分不足，请重新确认价格')
    const { usedIntegral, payFee } = await price(late, { useIntegral: true })
    expect(usedIntegral).toBe(210)
    expect((await order(late, { useIntegral: true })).data.payPrice).toBe(payFee)
  })

  it('from the cart empties its lines, and no others', async () => {
    const { get, post, preOrder, order } = await customer('buyer')
    const add = async (id: number) =>
      (await post('store/postCartAdd', { productId: id, productAttrUnique: id, cartNum: 2, isNew: false })).data.cartId
    // Two lines go into the cart, but only the id of the first is kept. So the order below has 2 ×
    // 9.90 and 6.00 of postage, which is 25.80.
    const [shoppingCartId] = [await add(2102), await add(2002)]
    const preOrderNo = await preOrder({ shoppingCartId })
    expect((await get('order/loadPreOrderApi', { preOrderNo })).data.orderInfoVo).toMatchObject({ orderProNum: 2, payFee: '25.80' })
    await order(preOrderNo)
    // Counts lines and not pieces: the line that stays holds 2.
    expect((await get('order/getCartCounts', { type: 'total' })).data.count).toBe(1)
    // The line has left the cart with the order, so no second pre-order comes of its id.
    expect(await preOrder({ shoppingCartId })).toBeUndefined()
  })

  it('is nobody else’s, nor are pre-orders and addresses', async () => {
    const [owner, other] = [await customer('buyer'), await customer('buyer')]
    // The last one is the other customer's own, so that when it is ordered below, only the address
    // is somebody else's.
    const [preOrderNo, orderNo, ownPreOrder] = [await owner.preOrder(BOOK), await owner.buy(PENCILS), await other.preOrder(BOOK)]
    const [address] = (await owner.get('user/getAddressList')).data.list
    expect((await other.get('user/getAddressDetail', { id: address.id })).data).toBeNull()
    // `preOrder` gives just a number, or undefined when refused, so its result is turned into a
    // code to compare with the others.
    const refused = await Promise.all([
      other.get('order/loadPreOrderApi', { preOrderNo }),
      other.get('order/getCouponsOrderPrice', { preOrderNo }),
      other.post('order/postOrderComputed', { preOrderNo }),
      other.order(preOrderNo),
      other.get('order/getOrderDetail', { orderNo }),
      other.payBy('yue', orderNo),
      other.preOrder({ orderNo }).then((made) => ({ code: made ? 200 : 500 })),
      other.order(ownPreOrder, { addressId: address.id }),
      other.post('user/editAddress', { ...address, address }),
      other.post('user/setAddressDefault', { id: address.id }),
      other.post('user/delAddress', { id: address.id }),
    ])
    expect(refused.map(({ code }) => code)).toEqual(refused.map(() => 500))
    // The refused attempts to edit and delete have left the address as it was.
    expect((await owner.get('user/getAddressDetail', { id: address.id })).data).toEqual(address)
  })
})

describe('a payment', () => {
  it('from the balance is booked once and never beyond it', async () => {
    const { buy, payBy, balance, detail } = await customer('buyer')
    // Each costs 360.00 with postage, so a balance of 500.00 covers one of them and leaves 140.00.
    const [first, second] = [await buy({ ...BOOK, productNum: 6 }), await buy({ ...BOOK, productNum: 6 })]
    const answers = await Promise.all([payBy('yue', first), payBy('yue', first), payBy('yue', second)])
    // Sorted, because either of the two requests for the first order may be the one that gets
    // through.
    expect(answers.map(({ code }) => code).sort()).toEqual([200, 500, 500])
    expect(await balance()).toBe('140.00')
    expect([(await detail(first)).paid, (await detail(second)).paid]).toEqual([true, false])
  })

  it('is refused at another price than the member was shown', async () => {
    const { buy, payBy, balance } = await customer('buyer')
    const orderNo = await buy(BOOK)
    for (const payType of ['yue', 'weixin', 'alipay']) expect((await payBy(payType, orderNo, '119.00')).code).toBe(500)
    expect(await balance()).toBe('500.00')
    // The same amount written in another way is accepted, so the price isn't compared as text.
    expect((await payBy('yue', orderNo, '124.0')).code).toBe(200)
  })

  it('isn’t asked for when points cover it all', async () => {
    const { buy, payBy, detail } = await customer('buyer')
    // Without postage only the 9.90 for the goods is due, and 990 of the points cover it.
    const pickup = { shippingType: 2, storeId: 801, realName: '温秋', phone: '13600000021', useIntegral: true }
    const orderNo = await buy(PENCILS, pickup)
    // Though `weixin` was asked for, nothing is left to pay: the answer names the balance and
    // holds no token, and the order is paid already.
    expect((await payBy('weixin', orderNo)).data).toEqual({ payType: 'yue', orderNo })
    expect(await detail(orderNo)).toMatchObject({ paid: true, payPrice: '0.00' })
  })

  it('by a wallet counts when the provider says so, once', async () => {
    const { buy, payBy, detail, get, balance } = await customer('buyer')
    const orderNo = await buy(BOOK)
    const { packages: token } = (await payBy('weixin', orderNo)).data.jsConfig
    // Begins a second payment for the same order, so two tokens are open at once.
    const { alipayRequest } = (await payBy('alipay', orderNo)).data
    expect(await provider('GET', { provider: 'wxpay', token })).toEqual({ school: 'Kestrom教育', orderNo, amount: '124.00' })
    await provider('POST', { provider: 'wxpay', token, notify: false })
    expect((await get('order/wechatQueryPayResult', { orderNo })).code).toBe(500)
    // The shop hasn't booked the first payment yet, but the second token is already turned down
    // with 409, and paying from the balance is refused.
    const again = [await provider('POST', { provider: 'alipay', token: alipayRequest, notify: true }), await payBy('yue', orderNo)]
    expect(again.map(({ code }) => code)).toEqual([409, 500])
    // Sends the notice that was held back above; only then does the shop count the order as paid.
    await ask('POST /demo/pay/notices', { orderNo })
    expect((await get('order/wechatQueryPayResult', { orderNo })).code).toBe(200)
    expect(await detail(orderNo)).toMatchObject({ paid: true, payType: 'weixin', payPrice: '124.00' })
    expect(await balance()).toBe('500.00')
  })

  it('counts once, and only for the amount due', async () => {
    const { buy, detail } = await customer('buyer')
    const orderNo = await buy(BOOK)
    // Amounts are in cents. One cent too few or too many leaves the order unpaid; 12,400 is the
    // 124.00 due.
    for (const [amount, paid] of [[12_399, false], [12_401, false], [12_400, true]] as const) {
      // Hands in the notice without a route. The call is a cast object with `memory` alone, so a
      // `takeNotice` that reads more of it would break this test.
      takeNotice({ memory } as Call, { orderNo, amount, payType: 'weixin' })
      expect((await detail(orderNo)).paid).toBe(paid)
    }
    // A later notice for a paid order doesn't overwrite the way it was paid.
    takeNotice({ memory } as Call, { orderNo, amount: 12_400, payType: 'alipay' })
    expect((await detail(orderNo)).payType).toBe('weixin')
  })

  it('brings a course, which can’t be bought again', async () => {
    const { preOrder, buy, payBy, order } = await customer('buyer')
    // Made while the course isn't owned yet, because afterwards no pre-order for it can be had.
    const late = await preOrder(COURSE)
    const [orderNo, twin] = [await buy(COURSE), await buy(COURSE)]
    const { alipayRequest } = (await payBy('alipay', orderNo)).data
    await provider('POST', { provider: 'alipay', token: alipayRequest, notify: true })
    // What was begun before the purchase is stopped as well: ownership is checked at ordering and
    // again at paying.
    const refused = [await order(late), await payBy('weixin', twin)]
    expect(refused.map(({ msg }) => msg)).toEqual(['您已拥有该课程', '您已拥有该课程'])
    expect(await preOrder(COURSE)).toBeUndefined()
  })

  it('for a course holds off another one until it is heard of', async () => {
    const { preOrder, buy, payBy } = await customer('buyer')
    const [first, twin] = [await buy(COURSE), await buy(COURSE)]
    const { packages: token } = (await payBy('weixin', first)).data.jsConfig
    const { alipayRequest } = (await payBy('alipay', twin)).data
    await provider('POST', { provider: 'wxpay', token, notify: false })
    // The course is paid for but not yet owned, as the shop hasn't been told. Both the balance and
    // the other provider's token are held off meanwhile.
    const refused = [await payBy('yue', twin), await provider('POST', { provider: 'alipay', token: alipayRequest, notify: true })]
    expect(refused.map(({ msg }) => msg)).toEqual(['该课程已付款，正在等待支付结果', '该课程已付款，正在等待支付结果'])
    expect(await preOrder(COURSE)).toBeUndefined()
  })

  it('in the browser returns to the app, which can’t pay again', async () => {
    const { buy, payBy, detail } = await customer('otherSchool')
    const orderNo = await buy(PENCILS)
    const { payType, jsConfig } = (await payBy('weixin', orderNo)).data
    expect(payType).toBe('weixinh5')
    const back = `${new URL(jsConfig.mwebUrl).origin}/demo/activity?order_id=${orderNo}&status=1`
    const address = `${jsConfig.mwebUrl}&redirect_url=${encodeURIComponent(back)}`
    // 9.90 for the pencils and 6.00 of postage.
    expect(await (await fetch(address)).text()).toContain('￥15.90')
    const form = new URLSearchParams({ token: jsConfig.packages, redirect_url: back, answer: 'paid' })
    const answer = await fetch(new URL('/demo/pay/browser', address), { method: 'POST', body: form })
    // `fetch` follows redirects, so its final address shows where the browser ends up.
    expect(answer.url).toBe(back)
    expect(await detail(orderNo)).toMatchObject({ paid: true, payType: 'weixin' })
    // The payment address still opens afterwards, but now tells that the order has been paid.
    expect(await (await fetch(address)).text()).toContain('该订单已支付')
    // A return address of the `javascript:` kind would run as code instead of leading back to a
    // page, so it is answered with 400.
    expect((await fetch(`${jsConfig.mwebUrl}&redirect_url=javascript:alert(1)`)).status).toBe(400)
  })
})
