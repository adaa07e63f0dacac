/*
 * Tests promotion through the same calls a client makes: earning and losing commission,
 * withdrawing it, who may promote whom, and the lists and rankings made of it. `promoter` logs a
 * customer in and adds helpers for these calls. Its `commission` checks on each use that the
 * account, the promotion page and the bill agree, so a test that reads the balance also tests the
 * bookkeeping. Amounts are compared in cents.
 */
import { describe, expect, it } from 'vitest'
import { customer, PENCILS } from '../../account/customer'
import { ask, logInLike } from '../../testing'

/**
 * Rounding is needed because the product isn't exact: 0.29 * 100 gives 28.999999999999996, which
 * becomes 29.
 */
const toCents = (yuan: string | number): number => Math.round(Number(yuan) * 100)

async function promoter(who: 'promoter' | 'learner' = 'promoter') {
  const own = await customer(who)
  // The limit of 99 stands in for reading page after page. `data` comes last and can replace it.
  const list = async (path: string, data: object = {}) => (await own.get(`user/${path}`, { page: 1, limit: 99, ...data })).data.list
  const info = async () => (await own.get('user/getSpreadInfo')).data
  // The bill arrives grouped by month, and the groups are joined into one row of entries.
  const bill = async () => (await list('getCommissionInfo')).flatMap(({ list }: { list: object[] }) => list)
  /** The same figure wherever it stands, and what the records add up to. */
  const commission = async (): Promise<number> => {
    const rows: { type: number; price: string }[] = await bill()
    const figures = [(await info()).commissionCount, (await own.get('user')).data.brokeragePrice]
    // Prices in the bill carry no sign, so the type decides: 1 adds, anything else takes away.
    const sum = rows.reduce((sum, { type, price }) => sum + (type === 1 ? 1 : -1) * toCents(price), 0)
    expect(figures.map(toCents)).toEqual([sum, sum])
    return sum
  }
  // `more` is spread last, so a test can replace the way of payment and keep the rest.
  const cash = (money: string | number, more: object = {}) => own.post('user/extractCash', { extractType: 'weixin', name: 'qm', wechat: 'qm', money, ...more })
  // The id is fixed, so the answer meets the withdrawal a test has just asked for only while that
  // one bears the number 5.
  const answer = (what: string) => ask('POST /demo/shop/withdrawal', { userId: own.userId, id: 5, answer: what })
  return { ...own, list, info, bill, commission, cash, answer }
}

describe('commission', () => {
  it('comes with what a promoted member pays, and goes with the refund', async () => {
    const own = await promoter('learner')
    const friend = await customer('buyer')
    // This order is paid before the friend has a promoter, and the check for 0 below shows that it
    // earns nothing afterwards either.
    await friend.payBy('yue', await friend.buy(PENCILS))
    // Placed before the friend is bound to the promoter but paid after it: the payment decides
    // about the commission, not the order.
    const orderNo = await friend.buy(PENCILS)
    // Times count in seconds.
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await friend.post('binding/spread', { spread: own.userId })
    expect(await own.commission()).toBe(0)
    await friend.payBy('yue', orderNo)
    const earned = await own.commission()
    // What the product page promises as `priceName` is what the promoter really gets for one
    // piece.
    expect(earned).toBe(toCents((await own.get('store/getProductDetail', { id: PENCILS.productId })).data.priceName))
    const [month] = await own.list('spreadOrder')
    expect([month.count, month.child[0].orderId, toCents(month.child[0].number)]).toEqual([1, orderNo, earned])
    expect(month.child[0].time).toBe((await friend.detail(orderNo)).createTime)
    expect((await own.list('spreadPeople'))[0]).toMatchObject({ childCount: 0, orderCount: 1 })

    await friend.post('order/orderRefundVerify', { uni: orderNo, text: '其他原因' })
    await ask('POST /demo/shop/refund', { orderNo, answer: 'grant' })
    expect(await own.commission()).toBe(0)
    // The refund doesn't remove the earning from the bill; a second entry cancels it. The list of
    // promoted orders, in contrast, drops the order.
    expect(await own.bill()).toHaveLength(2)
    expect(await own.list('spreadOrder')).toEqual([])
  })

  it('leaves with a withdrawal, at once and no further than it reaches, and returns when that is refused', async () => {
    const own = await promoter()
    const before = await own.commission()
    // In turn: no amount, no number, below zero, zero, too little, a fraction of a cent, and one
    // cent more than the balance.
    const refused = ['', 'x', -60, 0, 49.99, 60.001, (before + 1) / 100]
    for (const money of refused) expect((await own.cash(money)).code, String(money)).toBe(500)
    expect((await own.cash(60, { extractType: 'bank', cardum: '62', bankName: '没有的银行' })).code).toBe(500)
    // Every plain object inherits `constructor`, so a lookup that didn't ask for own keys would
    // find a function under this name.
    expect((await own.cash(60, { extractType: 'constructor' })).code).toBe(500)
    expect(await own.commission()).toBe(before)

    await own.cash('60')
    // 60 yuan are 6000 cents, and they leave the balance when the withdrawal is asked for, before
    // anybody has answered it.
    expect(await own.commission()).toBe(before - 6000)
    // Read while the withdrawal is still open. That the refusal doesn't change it shows that open
    // withdrawals aren't counted as paid out.
    const paid = (await own.info()).extractCount
    await own.answer('refuse')
    expect(await own.commission()).toBe(before)
    expect((await own.info()).extractCount).toBe(paid)
    // An answered withdrawal can't be answered again, so the money can't both return and be paid.
    expect((await own.answer('pay')).status).toBe(404)
    expect((await own.list('getRecordApi'))[0].list[0]).toMatchObject({ status: -1, extractPrice: '60.00' })

    // `before` is in cents and the call takes yuan. Moving the whole balance has to leave exactly
    // 0.
    await own.post('user/transferIn', { price: before / 100 })
    expect(await own.commission()).toBe(0)
  })
})

it('two members can’t promote each other, nor anybody themselves', async () => {
  const [one, other] = [await logInLike('learner'), await logInLike('learner')]
  const follow = (who: typeof one, promoter: number) => ask('POST /api-shop/front/binding/spread', { spread: promoter }, { token: who.access_token })
  const promoterOf = async (who: typeof one) => (await ask('GET /api-shop/front/user', {}, { token: who.access_token })).body.data.spreadPid
  // Following oneself comes first. Had it been accepted, `one` would already have a promoter when
  // the next call names `other`.
  await follow(one, one.user_id)
  await follow(one, other.user_id)
  await follow(other, one.user_id)
  // Only the second call took effect. The third would have closed a circle, so `other` still has
  // 0, which means no promoter.
  expect([await promoterOf(one), await promoterOf(other)]).toEqual([other.user_id, 0])
})

it('a month tells all its orders, however they are paged', async () => {
  const { get } = await promoter()
  // A page counts orders, not months, so a month can be cut in two and appear on both pages.
  const pages = await Promise.all([1, 2].map(async (page) => (await get('user/spreadOrder', { page, limit: 20 })).data))
  const [first, second] = pages.map(({ list }) => list)
  expect(first.flatMap(({ child }: { child: object[] }) => child)).toHaveLength(20)
  // The month is the key, so one that stands on both pages is counted once. This works because its
  // `count` covers the whole month and not just the rows of the page.
  const counts = new Map([...first, ...second].map(({ time, count }) => [time, count]))
  // The sum fits only while two pages of 20 reach every month that has orders.
  expect([...counts.values()].reduce((sum, count) => sum + count, 0)).toBe(pages[0].count)
})

it('people are found by name and sorted', async () => {
  const { list } = await promoter()
  const paid = async (isAsc: string) => (await list('spreadPeople', { sortKey: 'numberCount', isAsc })).map(({ numberCount }: { numberCount: string }) => Number(numberCount))
  const most = await paid('DESC')
  expect(most.length).toBeGreaterThan(20)
  expect(most).toEqual(most.toSorted((a: number, b: number) => b - a))
  // Only the amounts are compared, so it doesn't matter in which order people with equal amounts
  // come.
  expect(await paid('ASC')).toEqual(most.toReversed())
  const [{ nickname }] = await list('spreadPeople')
  expect((await list('spreadPeople', { keyword: nickname })).length).toBeLessThan(most.length)
  expect((await list('spreadPeople', { grade: 1 })).length).toBeGreaterThan(0)
})

it.each(['week', 'month'])('a promoter finds their own place of the %s', async (type) => {
  const { get } = await promoter()
  const { data: place } = await get('user/brokerageRankNumber', { type })
  expect(place).toBeGreaterThan(0)
  // Places start at 1, and 0 means that this member isn't in the ranking because nothing was
  // earned in that time.
  expect((await (await promoter('learner')).get('user/brokerageRankNumber', { type })).data).toBe(0)
})
