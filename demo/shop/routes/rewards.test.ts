/*
 * Tests a member's points from both sides: those used for an order and those earned by tasks.
 * Totals and ledger are compared after each step, because frozen points lower the balance before
 * the ledger knows of them. The tests count on a buyer who starts with 1200 points.
 */
import { expect, it } from 'vitest'
import { COURSE, customer, PENCILS } from '../../account/customer'
import { ask } from '../../testing'

const totals = async ({ get }: Awaited<ReturnType<typeof customer>>) => (await get('user/postIntegralUser')).data

/** Income less expense of the whole ledger. */
async function ledger({ get }: Awaited<ReturnType<typeof customer>>): Promise<number> {
  // The ledger is paged, and the sum is right only while all of it fits into these 200 entries.
  const { list } = (await get('user/getIntegralList', { page: 1, limit: 200 })).data
  return list.reduce((sum: number, { type, integral }: { type: number; integral: number }) => sum + (type === 1 ? integral : -integral), 0)
}

it('freezes points until they are paid, lists them then, and once more when they come back', async () => {
  const person = await customer('buyer')
  const orderNo = await person.buy(PENCILS, { useIntegral: true })
  const frozen = (await person.detail(orderNo)).useIntegral
  expect(frozen).toBeGreaterThan(0)
  // Frozen points are already missing from `integral` but not yet spent, so `deductionIntegral` is
  // 0 and the ledger still adds up to 1200.
  expect(await totals(person)).toEqual({ integral: 1200 - frozen, sumIntegral: 1200, deductionIntegral: 0, frozenIntegral: frozen })
  expect(await ledger(person)).toBe(1200)
  await person.payBy('yue', orderNo)
  expect(await totals(person)).toEqual({ integral: 1200 - frozen, sumIntegral: 1200, deductionIntegral: frozen, frozenIntegral: 0 })
  expect(await ledger(person)).toBe(1200 - frozen)
  await person.post('order/orderRefundVerify', { uni: orderNo, text: '其他原因' })
  await ask('POST /demo/shop/refund', { orderNo, answer: 'grant' })
  // The returned points count neither as gained nor as spent: `sumIntegral` stays at 1200 and
  // doesn't grow by the refund.
  expect(await totals(person)).toEqual({ integral: 1200, sumIntegral: 1200, deductionIntegral: 0, frozenIntegral: 0 })
  expect(await ledger(person)).toBe(1200)
})

type Customer = Awaited<ReturnType<typeof customer>>

it.each<[string, number, number, (who: Customer) => unknown]>([
  ['feedback', 3, 10, ({ send, userId }) => send('POST /api-pro/school/member/feedback', { memberId: userId, fbTitle: '字再大一点就好了' })],
  ['a sign-in', 12, 10, ({ post }) => post('user/setSignIntegral')],
  ['the purchase of a course', 15, 30, ({ purchase }) => purchase(COURSE)],
])('pays for %s once, as soon as the school has seen it, and not for the word alone', async (_, id, points, perform) => {
  const person = await customer('buyer')
  const report = (): unknown => person.post('user/integralSave', { id })
  // Reported before anything was done, the task must add nothing; the report isn't believed by
  // itself.
  await report()
  expect(await ledger(person)).toBe(1200)
  await perform(person)
  // The deed alone already brings the points, without another report.
  expect(await ledger(person)).toBe(1200 + points)
  // A report after the deed must not pay a second time.
  await report()
  expect((await totals(person)).integral).toBe(1200 + points)
})
