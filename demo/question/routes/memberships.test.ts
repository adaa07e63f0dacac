/*
 * Plays the buying of memberships through the demo's own routes and checks what opens, for which
 * subjects and for how long. Most tests sign in, pick an item that the shop lists for a tier and
 * period, order it with buyVip and pay with orderPay; Alipay payments count only after a further
 * call to /demo/pay. Where time or uses must run out, the test changes the member's record in
 * `memory` directly, so the routes and the test have to see the same objects.
 */
import { describe, expect, it } from 'vitest'
import { addPersonLike, members } from '../../account/members'
import { giveCourse, VALID_DAYS } from '../../course/purchases'
import { courses } from '../../data/courses'
import { PASSWORD } from '../../data/members'
import { ask, askToken, logIn, logInLike, memory, type Answer } from '../../testing'
import { memberships } from '../memberships'

type Data = Answer['body']

const DAY = 86_400_000

/**
 * Signs in once and binds the token. Callers get just the body, so a refusal shows as its `msg`
 * and doesn't throw.
 */
async function as(who: Parameters<typeof logIn>[0]) {
  const { access_token: token } = await logIn(who)
  return async (route: string, data: object = {}): Promise<Data> => (await ask(route, data, { token })).body
}

/** Items of 初级会计, or another exam, by tier and period. */
async function itemsOf(tier: string, period: string, specialtyId = 1401): Promise<Data[]> {
  const { body } = await ask('GET /api-pro/exam/vip/getVip', { specialtyId })
  // Destructuring fails at once if the tier isn't on offer, so a wrong name can't pass as an empty
  // list.
  const { attrValue } = body.data.find(({ name }: Data) => name === tier)
  // The first key value is the period, the second the item's name.
  return attrValue.filter(({ keyValues }: Data) => keyValues[0].value === period)
}

describe('a membership', () => {
  it('costs what the shop asks, whatever the app says, and opens its own subject alone once it is paid', async () => {
    const member = await as('buyer')
    const codes = async (subjectId: number): Promise<string[]> =>
      (await member('GET /api-pro/exam/vip/index', { subjectId })).data.benefits.map(({ code }: Data) => code)
    const [item] = await itemsOf('单科', '一年')
    // The route reads `courseId` and `payType` alone, so the price of 0.01 sent here has no
    // effect. Its answer wraps the order in a `data` of its own, hence the two steps down.
    const { data } = (await member('POST /api-pro/exam/vip/buyVip', [{ ...item, uid: 1, salePrice: 0.01, payType: 'yue' }] as object)).data
    // An order that isn't paid opens nothing.
    expect(await codes(14011)).toEqual([])
    const refusal = await member('POST /api-shop/front/order/orderPay', { orderNo: data.orderNo, payType: 'yue', payPrice: '0.01' })
    expect(refusal.msg).toContain('订单金额已变化')
    // The same order can still be paid after the refusal. With 'yue' it is paid at once, without
    // the notice that Alipay needs.
    await member('POST /api-shop/front/order/orderPay', { orderNo: data.orderNo, payType: 'yue', payPrice: '99.90' })
    expect(await codes(14011)).toContain('B100')
    expect(await codes(14012)).toEqual([])
    // Nobody reviews it.
    const { data: order } = await member('GET /api-shop/front/order/getOrderDetail', { orderNo: data.orderNo })
    expect(order).toMatchObject({ type: 1, orderStatusMsg: '已完成' })
  })

  it('is ordered once for all tries to pay it, whichever way', async () => {
    const member = await as('learner')
    const [item, other] = await itemsOf('单科', '一年')
    // Each row gets the pay type, though the route takes it from the first.
    const order = async (items: Data[], payType: string): Promise<Data> =>
      (await member('POST /api-pro/exam/vip/buyVip', items.map((one) => ({ ...one, payType })) as object)).data.data
    const first = await order([item, other], 'yue')
    // The items come in reverse, yet the order number must stay the same: only the pay type
    // differs.
    const second = await order([other, item], 'alipay')
    expect(second).toEqual({ ...first, payType: 'alipay' })
    // One item of the two is another purchase, so it gets its own order.
    expect((await order([item], 'yue')).orderNo).not.toBe(first.orderNo)
    const { alipayRequest: token } = (await member('POST /api-shop/front/order/orderPay', second)).data
    await ask('POST /demo/pay', { provider: 'alipay', token, notify: true })
    // A renewal.
    expect((await order([item, other], 'alipay')).orderNo).not.toBe(first.orderNo)
  })

  it('comes with each course that was paid for, for as long as the member has it', async () => {
    // A person added for this test alone, as it gives courses and shifts their dates, which other
    // tests mustn't notice.
    const { account } = addPersonLike(members({ memory }), 'learner')
    const member = [...members({ memory }).values()].find((one) => one.account === account)!
    const { access_token: token } = await askToken({ grant_type: 'password', userName: account, password: PASSWORD })
    const opened = async (): Promise<boolean[]> =>
      Promise.all([14011, 14012].map(async (subjectId) => (await ask('GET /api-pro/exam/vip/index', { subjectId }, { token })).body.data.openVip))
    // Without a subject this finds a course for the whole exam; `isPaid` picks by whether it has a
    // sale price above zero.
    const courseOf = (subjectId: number | undefined, isPaid: boolean): number =>
      courses.find(({ major, subject, salePrice }) => major.majorId === 1401 && subject?.subjectId === subjectId && Boolean(salePrice) === isPaid)!.courseId

    // A free course brings no membership, even one for the whole exam.
    giveCourse(member, courseOf(undefined, false))
    expect(await opened()).toEqual([false, false])
    giveCourse(member, courseOf(14012, true))
    expect(await opened()).toEqual([false, true])
    giveCourse(member, courseOf(undefined, true))
    expect(await opened()).toEqual([true, true])
    // Moves the purchases into the past instead of the clock forward. Calls add up: VALID_DAYS and
    // then 1 make VALID_DAYS + 1.
    const pass = (days: number): void => member.courses.forEach((own) => (own.boughtAt -= days * DAY))
    pass(VALID_DAYS)
    // Its last day isn't over.
    expect(await opened()).toEqual([true, true])
    pass(1)
    expect(await opened()).toEqual([false, false])
  })

  it('brings at once what the former one lacks or has used up, and isn’t sold where it would bring nothing', async () => {
    const { access_token: token, user_id: userId } = await logInLike('bookkeeper')
    const person = members({ memory }).get(userId)!
    const member = async (route: string, data: object = {}): Promise<Data> => (await ask(route, data, { token })).body
    // Whether B101 is open for subject 21, and how many uses of A100 are left.
    const has = async (): Promise<[boolean, number]> => {
      const { benefits } = (await member('GET /api-pro/exam/vip/index', { subjectId: 21 })).data
      return [benefits.some(({ code }: Data) => code === 'B101'), (await member('GET /api-pro/exam/vip/getBenefitNum', { code: 'A100', subjectId: 21 })).data]
    }
    // Returns either `data` with the order or a `msg` with the obstacle; `buy` needs the first,
    // the refusal below the second.
    const order = async (tier: string): Promise<Data> => {
      const [item] = await itemsOf(tier, '半年', 2)
      return (await member('POST /api-pro/exam/vip/buyVip', [{ ...item, payType: 'alipay' }] as object)).data
    }
    const buy = async (tier: string): Promise<void> => {
      const { alipayRequest } = (await member('POST /api-shop/front/order/orderPay', (await order(tier)).data)).data
      await ask('POST /demo/pay', { provider: 'alipay', token: alipayRequest, notify: true })
    }
    expect(await has()).toEqual([false, 1])
    await buy('单科')
    // The 20 new uses are added to the one that was left: 1 + 20 = 21.
    expect(await has()).toEqual([true, 21])
    await buy('全科')
    expect((await order('单科')).msg).toContain('无需重复购买')
    // With no use left in any membership, the tier that was just refused brings something again
    // and can be bought.
    for (const { uses } of memberships(person)) uses.A100 = 0
    await buy('单科')
    // All former ones are at 0, so the 20 are those of the new purchase.
    expect(await has()).toEqual([true, 20])
  })

  it('is renewed from the end of the former one, and an expired one from today', async () => {
    const member = await as('reviewer')
    // Keyed by subject names, which works because the two subjects end on different days; with a
    // common end they would share one record and one key.
    const own = async (): Promise<Data> => {
      const { data } = await member('GET /api-pro/exam/vip/myVip')
      const daysTo = (day: string): number => (Date.parse(day) - Date.now()) / DAY
      return Object.fromEntries(data.map((one: Data) => [one.subjectNames, { status: one.status, days: daysTo(one.finishTime) }]))
    }
    const before = await own()
    expect(before).toMatchObject({ 初级会计实务: { status: 0 }, 经济法基础: { status: 1 } })
    const items = await itemsOf('单科', '半年')
    for (const item of items) {
      const { data } = (await member('POST /api-pro/exam/vip/buyVip', [{ ...item, payType: 'alipay' }] as object)).data
      const { alipayRequest: token } = (await member('POST /api-shop/front/order/orderPay', { ...data })).data
      await ask('POST /demo/pay', { provider: 'alipay', token, notify: true })
    }
    const after = await own()
    // Counted from today, the new half year would add less than this, by the days that were still
    // left.
    expect(after['初级会计实务'].days - before['初级会计实务'].days).toBeGreaterThan(179)
    // A precision of -1 allows a difference below 5 days, so anything between 177 and 187 passes,
    // whichever months the half year spans.
    expect(after['经济法基础']).toMatchObject({ status: 0, days: expect.closeTo(182, -1) })
  })
})

it('the pay page for Alipay takes only what the shop has signed', async () => {
  // The signature is made up, so the route must answer with a plain refusal, whatever the order
  // number and amount.
  const form = 'out_trade_no=1&total_amount=0.01&sign=<script>alert(1)</script>'
  const { status, body } = await ask('GET /api-shop/front/pay/alipay/h5', { form })
  expect([status, body.msg]).toEqual([404, '支付信息不存在'])
})
