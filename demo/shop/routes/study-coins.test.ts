/*
 * Checks coin purchases from the first request to a refund, with one member signed in on two
 * phones. A helper signs the member in twice and hands back calls bound to each phone, along with
 * steps to begin a purchase, get a receipt from the demo store, deliver it and read both balances.
 * A delivery needs a record id and a receipt, so those two steps come first. What a delivery or an
 * order has changed is then read from the balances and the bill.
 */
import { expect, it } from 'vitest'
import { PENCILS } from '../../account/customer'
import { PASSWORD } from '../../data/members'
import { ask, askToken } from '../../testing'

const API = '/api-pro/school/member/appleProduct'

/** The same member on an iPhone and on another phone. */
async function twoPhones() {
  const { body: person } = await ask('POST /demo/people', { like: 'buyer' })
  const logIn = (tokenType: string) => askToken({ grant_type: 'password', userName: person.account, password: PASSWORD, tokenType })
  // Array elements are evaluated in order, so the second login starts after the first has ended.
  // Both use the same account, so one user id serves for both phones.
  const [{ access_token: iphone, user_id: userId }, { access_token: android }] = [await logIn('5'), await logIn('6')]
  const on = (token: string) => async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  const begin = async (appleProductId: number) => (await on(iphone)(`POST ${API}/appleRecharge`, { appleProductId })).data?.appleRechargeId
  // `username` ties the purchase to a member, so passing another id gives a receipt that this
  // member can't redeem.
  const sell = async (productid: string, username = userId) =>
    (await ask('POST /demo/app-store/purchases', { productid, username, phone: `phone-${userId}`, time: Date.now() })).body.receipt
  const deliver = async (appleRechargeId: string, receipt: string) =>
    (await on(iphone)(`POST ${API}/appleReceipt`, { appleRechargeId, receipt })).code
  const balances = async () => [
    (await on(iphone)('GET /api-shop/front/user')).data.nowMoney, (await on(android)('GET /api-shop/front/user')).data.nowMoney,
  ]
  return { userId, onIphone: on(iphone), onAndroid: on(android), begin, sell, deliver, balances }
}

it('a receipt counts once, for the product and the member of its record, and only if the store has issued it', async () => {
  const { userId, begin, sell, deliver, balances } = await twoPhones()
  const [record, receipt] = [await begin(3), await sell('coins.68')]
  const open = async () => (await ask('GET /demo/app-store/purchases', { phone: `phone-${userId}` })).body.length
  expect(await open()).toBe(1)
  expect(await deliver(record, 'made-up')).toBe(500)
  expect(await deliver(await begin(1), receipt)).toBe(500)
  expect(await deliver(record, await sell('coins.68', 10001))).toBe(500)
  // The first delivery books the coins. The other two find the purchase already taken and are
  // answered with 200 without a booking, even under a fresh record.
  expect([await deliver(record, receipt), await deliver(record, receipt), await deliver(await begin(3), receipt)]).toEqual([200, 200, 200])
  // A record that has ended with one receipt refuses a second one, although this receipt is
  // unused.
  expect(await deliver(record, await sell('coins.68'))).toBe(500)
  expect(await balances()).toEqual(['68.00', '500.00'])
})

it('each phone spends its own purse, and a refund returns to the one that has paid', async () => {
  const { onIphone, onAndroid, begin, sell, deliver, balances } = await twoPhones()
  await deliver(await begin(2), await sell('coins.30'))
  const shop = '/api-shop/front/order'
  const buy = async (call: typeof onIphone) => {
    const { preOrderNo } = (await call(`POST ${shop}/preOrderApi`, { preOrderType: 'buyNow', orderDetails: [PENCILS] })).data
    const { userBalance } = (await call(`GET ${shop}/loadPreOrderApi`, { preOrderNo })).data.orderInfoVo
    const addressId = (await call('GET /api-shop/front/user/getAddressList')).data.list[0].id
    const { orderNo } = (await call(`POST ${shop}/orderCreate`, { preOrderNo, addressId, couponId: 0, shippingType: 1, payType: 'yue' })).data
    expect((await call(`POST ${shop}/orderPay`, { orderNo, payType: 'yue', payChannel: '' })).code).toBe(200)
    return { userBalance, orderNo }
  }
  const { userBalance, orderNo } = await buy(onIphone)
  expect(userBalance).toBe('30.00')
  // 30.00 - 15.90 = 14.10 in the coins; the other purse keeps its 500.00.
  expect(await balances()).toEqual(['14.10', '500.00'])
  const reason = { text: '与描述不符', refund_reason_wap_explain: '', refund_reason_wap_img: '', uni: orderNo }
  // The refund is asked for from the other phone, yet the coins come back, because the order notes
  // which purse has paid.
  expect((await onAndroid(`POST ${shop}/orderRefundVerify`, reason)).code).toBe(200)
  await ask('POST /demo/shop/refund', { orderNo, answer: 'grant' })
  expect(await balances()).toEqual(['30.00', '500.00'])
  const { rows, total } = await onIphone(`POST ${API}/flowDetails`, { pageNum: 1, pageSize: 2 })
  // The bill holds the coins bought, the order and its refund. The two newest look alike because
  // `number` has no sign; `pm` tells them apart.
  expect([total, rows.map(({ number }: { number: string }) => number)]).toEqual([3, ['15.90', '15.90']])
  // A refund isn't a recharge: `recharge` stays at 30.00 and doesn't become 45.90.
  expect((await onIphone('GET /api-shop/front/user/getuserDalance')).data).toMatchObject({ nowMoney: '30.00', recharge: '30.00' })
})
