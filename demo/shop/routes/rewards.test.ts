import { expect, it } from 'vitest'
import { customer, PENCILS } from '../../account/customer'
import { ask } from '../../testing'

const totals = async ({ get }: Awaited<ReturnType<typeof customer>>) => (await get('user/postIntegralUser')).data

/** Income less expense of the whole ledger. */
async function ledger({ get }: Awaited<ReturnType<typeof customer>>): Promise<number> {
  const { list } = (await get('user/getIntegralList', { page: 1, limit: 200 })).data
  return list.reduce((sum: number, { type, integral }: { type: number; integral: number }) => sum + (type === 1 ? integral : -integral), 0)
}

it('freezes points until they are paid, lists them then, and once more when they come back', async () => {
  const person = await customer('buyer')
  const orderNo = await person.buy(PENCILS, { useIntegral: true })
  const frozen = (await person.detail(orderNo)).useIntegral
  expect(frozen).toBeGreaterThan(0)
  expect(await totals(person)).toEqual({ integral: 1200 - frozen, sumIntegral: 1200, deductionIntegral: 0, frozenIntegral: frozen })
  expect(await ledger(person)).toBe(1200)
  await person.payBy('yue', orderNo)
  expect(await totals(person)).toEqual({ integral: 1200 - frozen, sumIntegral: 1200, deductionIntegral: frozen, frozenIntegral: 0 })
  expect(await ledger(person)).toBe(1200 - frozen)
  await person.post('order/orderRefundVerify', { uni: orderNo, text: '其他原因' })
  await ask('POST /demo/shop/refund', { orderNo, answer: 'grant' })
  expect(await totals(person)).toMatchObject({ integral: 1200, frozenIntegral: 0 })
  expect(await ledger(person)).toBe(1200)
})
