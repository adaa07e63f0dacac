/*
 * Checks the shop's balance and bill through its routes, for customers with different rights and
 * sums. A helper adds bill reading, a signed total and a recharge to an ordinary customer. The
 * recharge opens a payment and pays it twice with the same token, so the tests that use it also
 * show that a repeated payment brings nothing more. Expected balances build on what the chosen
 * customer starts with and on the earlier steps of the same test.
 */
import { expect, it } from 'vitest'
import { BOOK, customer, PENCILS } from '../../account/customer'
import { ask } from '../../testing'

interface Booking {
  pm: boolean
  number: string
  title: string
}

/**
 * Rounding is needed because the product may fall just short: 1.15 * 100 is 114.99999999999999.
 */
const toCents = (yuan: string): number => Math.round(Number(yuan) * 100)

async function saver(who: 'shopper' | 'buyer' = 'shopper') {
  const own = await customer(who)
  const bill = async (type: string, page = 1, limit = 20): Promise<{ date: string; list: Booking[] }[]> =>
    (await own.get('user/getBillList', { type, page, limit })).data.list
  // The limit of 999 is there to get the whole bill on one page; a booking left out would make the
  // sum differ from the balance. `number` has no sign, so `pm` decides whether it adds or
  // subtracts.
  const sum = async () =>
    (await bill('all', 1, 999)).flatMap(({ list }) => list).reduce((sum, { pm, number }) => sum + (pm ? 1 : -1) * toCents(number), 0)
  // `said` is the price sent to the shop, and can differ from the price of the chosen quota. A
  // refused recharge has no token to pay with, so its answer is returned as it is.
  const recharge = async (price: number | string, rechar_id: number, { notify = true, said = price } = {}) => {
    const answer = await own.post('user/appWechat', { price: said, rechar_id, type: 0, from: 'weixinAppIos' })
    const pay = () => ask('POST /demo/pay', { provider: 'wxpay', token: answer.data.jsConfig.packages, notify })
    return answer.code === 200 ? pay().then(pay) : answer
  }
  return { ...own, bill, sum, recharge }
}

it('the bill adds up to the balance, whatever moves it', async () => {
  const { bill, sum, balance, buy, payBy, recharge, post, get } = await saver()
  const check = async () => expect(await sum()).toBe(toCents(await balance()))
  await check()
  await payBy('yue', await buy(PENCILS))
  await recharge(200, 3)
  await post('user/transferIn', { price: 36.5 })
  await check()
  const [today] = await bill('all')
  // The newest comes first, so the bonus stands above the recharge that was booked just before it.
  expect(today!.list.map(({ title, pm, number }) => `${title} ${pm ? '+' : '-'}${number}`)).toEqual([
    '佣金转入 +36.50', '充值赠送 +15.00', '余额充值 +200.00', '购买商品 -15.90',
  ])
  const out = (await bill('expenditure', 1, 999)).flatMap(({ list }) => list)
  const into = (await bill('income', 1, 999)).flatMap(({ list }) => list)
  expect([out.some(({ pm }) => pm), into.every(({ pm }) => pm)]).toEqual([false, true])
  expect((await get('user/getuserDalance')).data.nowMoney).toBe(await balance())
})

it('a page of the bill ends within a day', async () => {
  const { bill } = await saver()
  const [first, second] = [await bill('all'), await bill('all', 2)]
  expect(first.flatMap(({ list }) => list)).toHaveLength(20)
  // A page is cut after 20 bookings, not at the end of a day, so the same date can end one page
  // and open the next.
  expect(second[0]!.date).toBe(first.at(-1)!.date)
})

it('a recharge brings what the shop’s records say, once it hears of it, and once only', async () => {
  const { recharge, balance } = await saver('buyer')
  // The quota's id decides, not the 50000 that is sent: 500.00 grows by 105.00, bonus included.
  await recharge(100, 2, { said: '50000' })
  expect(await balance()).toBe('605.00')
  await recharge(7, 0, { notify: false })
  // Paid, but the shop hasn't been told, so nothing is credited yet.
  expect(await balance()).toBe('605.00')
  for (const price of ['', 0, -5, 12.5, 50_001, 'x']) expect(await recharge(price, 0)).toMatchObject({ code: 500 })
  expect(await recharge(100, 99)).toMatchObject({ code: 500 })
  await recharge(50_000, 0)
  // 50,000 is still accepted while 50,001 is refused above, and it brings no bonus: 605.00 +
  // 50,000.00.
  expect(await balance()).toBe('50605.00')
})

it('no more is transferred than the commission there is', async () => {
  const { post, get } = await saver()
  const codes = []
  // There is 36.50 to transfer. 36.51 is too much, 0.001 has too many decimals, and the first 30
  // leaves 6.50, too little for the second.
  for (const price of [36.51, -1, 0, '', 0.001, 30, 30]) codes.push((await post('user/transferIn', { price })).code)
  expect(codes).toEqual([500, 500, 500, 500, 500, 200, 500])
  expect((await get('user')).data).toMatchObject({ brokeragePrice: '6.50', nowMoney: '830.00' })
})

it('who can’t recharge, or pay by WeChat, is refused by the shop too', async () => {
  const phoneless = await customer('phoneless')
  expect((await phoneless.get('user')).data.rechargeSwitch).toBe(0)
  expect((await phoneless.post('user/alipayFull', { price: 100, rechar_id: 2 })).code).toBe(500)
  const { get, payBy, buy } = await customer('withoutWechat')
  expect((await get('order/getPayConfig')).data.payWeixinOpen).toBe('0')
  const orderNo = await buy(BOOK)
  // The refused attempt leaves the order unpaid, so it can still be paid the other way.
  expect([(await payBy('weixin', orderNo)).code, (await payBy('alipay', orderNo)).code]).toEqual([500, 200])
})
