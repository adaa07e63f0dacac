/*
 * Checks through the shop's own routes that a member can't buy or win what they already have, be
 * it a course inside a package or a subject inside a membership. Most cases send the same request
 * as someone who owns the thing and someone who doesn't, or before and after a purchase, so that
 * owning it is the only difference. Draws on the wheel are made predictable by fixing Math.random
 * for the length of one test.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { COURSE, customer, PENCILS } from '../../account/customer'

type Customer = Awaited<ReturnType<typeof customer>>

/** A course that comes with a package, which is sold in every way. */
const PART = { productId: 7_000_110_153, attrValueId: 700_011_015_301, productNum: 1 }
/**
 * Buying this makes a buyer the owner of PART as well.
 */
const PACKAGE = { productId: 7_000_110_101, attrValueId: 700_011_010_101, productNum: 1 }

/**
 * Goes no further than the pre-order. Nothing is paid, so a test can check out again without
 * changing what the customer owns.
 */
const checkout = ({ post }: Customer, ...orderDetails: object[]) => post('order/preOrderApi', { preOrderType: 'buyNow', orderDetails })
const putIntoCart = ({ post }: Customer, { productId, attrValueId }: typeof PART) =>
  post('store/postCartAdd', { productId, productAttrUnique: attrValueId, cartNum: 1, isNew: false })

/**
 * Has to be called inside a running test, since the clean-up is tied to that test and runs even if
 * it fails. Until then every call of Math.random gives the same place.
 */
function stopWheelAt(place: number): void {
  vi.spyOn(Math, 'random').mockReturnValue(place)
  onTestFinished(() => void vi.restoreAllMocks())
}

it('nobody is congratulated on a blank', async () => {
  stopWheelAt(0)
  const { get, post } = await customer('buyer')
  await post('activity/startLottery', { id: 1 })
  // A blank leaves no record of the member's own, and the list of everybody's wins must not show
  // it either.
  const { lotteryNum, allRecord, userRecord } = (await get('activity/getLotteryTypeData')).data
  expect([lotteryNum, userRecord]).toEqual([2, []])
  expect(allRecord.map(({ name }: { name: string }) => name)).not.toContain('谢谢参与')
})

describe('who owns a package', () => {
  it.each<[string, (who: Customer) => Promise<{ msg: string }>]>([
    ['by itself', (who) => checkout(who, PART)],
    ['in a seckill', (who) => checkout(who, { ...PART, seckillId: 1_110_153 })],
    ['in a group', (who) => checkout(who, { ...PART, combinationId: 3_110_153 })],
    ['for less, by a bargain', (who) => who.post('activity/postBargainStart', { id: 2_110_153 })],
    ['by way of the cart', (who) => putIntoCart(who, PART)],
  ])('can’t buy a course of it %s', async (_, buy) => {
    // The buyer's turn shows that the refusal comes from owning the package and not from the
    // request itself.
    expect((await buy(await customer('owner'))).msg).toBe('您已拥有该课程')
    expect((await buy(await customer('buyer'))).msg).not.toBe('您已拥有该课程')
  })

  it('doesn’t win such a course either', async () => {
    // Where the wheel stops at the course for who has none.
    stopWheelAt(0.88)
    const draw = async (who: Customer) => (await who.post('activity/startLottery', { id: 1 })).data.relevanceCourseId
    // Both stop at the same place on the wheel: the buyer gets the course, the owner gets a draw
    // with no course in it.
    expect([await draw(await customer('buyer')), await draw(await customer('owner'))]).toEqual([110106, null])
  })

  it('finds a course of it among what can’t be ordered any more, and buys the rest of the cart', async () => {
    const who = await customer('buyer')
    await putIntoCart(who, PART)
    await putIntoCart(who, PENCILS)
    const lines = async (isValid: boolean): Promise<{ id: number; productId: number }[]> => (await who.get('order/getCartList', { isValid })).data.list
    expect(await lines(false)).toEqual([])
    // The purchase goes past the cart, yet it turns the course's line invalid. The line isn't
    // removed, it only moves to the other list.
    await who.purchase(PACKAGE)
    const [valid, gone] = [await lines(true), await lines(false)]
    expect([valid, gone].map((list) => list.map(({ productId }) => productId))).toEqual([[PENCILS.productId], [PART.productId]])
    // Two lines are still in the cart, but only the valid one is counted.
    expect((await who.get('order/getCartCounts', { type: 'total' })).data.count).toBe(1)
    expect((await checkout(who, ...valid.map(({ id }) => ({ shoppingCartId: id })))).code).toBe(200)
  })
})

it('nobody pays for a course beside its package, nor while that waits for its payment to be heard of', async () => {
  const who = await customer('buyer')
  // Neither is owned yet, so it is having both in one order that is refused.
  expect((await checkout(who, PACKAGE, PART)).msg).toContain('刷题训练营')
  // Paid, but the shop isn't told. The course counts as taken all the same, while an unrelated one
  // can still be bought.
  await who.purchase(PACKAGE, { notify: false })
  expect((await checkout(who, PART)).msg).toBe('该课程已付款，正在等待支付结果')
  expect((await checkout(who, COURSE)).code).toBe(200)
})

describe('a membership', () => {
  /** Of 一级建造师: a subject, and all of them, for a year. */
  const [SUBJECT, WHOLE] = [[800_011_011, 80_001_101_105], [800_011_012, 80_001_101_202]].map(
    ([productId, attrValueId]) => ({ productId, attrValueId, productNum: 1 }),
  ) as [typeof PART, typeof PART]

  it('of one subject isn’t sold to who has them all', async () => {
    const who = await customer('buyer')
    // Sold before the purchase, so the later refusal must come from the full membership.
    expect((await checkout(who, SUBJECT)).code).toBe(200)
    await who.purchase(WHOLE)
    // The question bank sells memberships by a route of its own, which must refuse in the same
    // words. Its courseId is the SKU's id, not the product's.
    const inQuestionBank = await who.send('POST /api-pro/exam/vip/buyVip', [{ courseId: SUBJECT.attrValueId, payType: 'yue' }])
    expect([(await checkout(who, SUBJECT)).msg, inQuestionBank.data.msg]).toEqual(Array(2).fill('您的会员已包含所选科目，无需重复购买'))
    expect((await checkout(who, WHOLE)).code).toBe(200)
  })

  it('lasts as long as all the pieces that were paid for', async () => {
    const who = await customer('buyer')
    await who.purchase({ ...WHOLE, productNum: 2 })
    const [own] = (await who.send('GET /api-pro/exam/vip/myVip')).data
    // Two pieces of one year each add up: bought in 2030, the membership has to end in 2032.
    expect(Number(own.finishTime.slice(0, 4))).toBe(new Date().getFullYear() + 2)
  })
})
