/*
 * Checks applications for invoices through the routes, from applying to cancelling, and the name
 * that an invoice bears. Every test signs in as its own likeness of the listed applicant, so what
 * one applies for or cancels doesn't disturb another. The tests pick the order to work on by its
 * applyStatus, and rely on the list having one row for each status from 0 to 4.
 */
import { expect, it } from 'vitest'
import { ask, logInLike } from '../../testing'

interface Row {
  id: number
  orderId: number
  orderNo: string
  orderMoney: string
  applyStatus: number
}

/**
 * What an application sends unless a test says otherwise: apply spreads the test's own fields
 * last, so { name: '' } replaces the name.
 */
const wish = { invoiceType: '1', openType: '1', name: '何窈', details: 1, sendType: '2' }

async function applicant() {
  const { access_token: token } = await logInLike('applicant')
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  const rows = async (): Promise<Row[]> => (await send('GET /api-pro/school/member/invoice/list')).data
  const inState = async (status: number): Promise<Row> => (await rows()).find(({ applyStatus }) => applyStatus === status)!
  const apply = async ({ orderId }: Row, own: object = {}): Promise<number> => (await send('POST /api-pro/school/member/invoice/apply', { orderId, ...wish, ...own })).code
  const cancel = async ({ id, orderId }: Row): Promise<number> => (await send('POST /api-pro/school/member/invoice/cancel', { id, orderId })).code
  return { rows, inState, apply, cancel }
}

it('has a row for each course order that was paid for, in every state', async () => {
  const rows = await (await applicant()).rows()
  expect(rows.map(({ applyStatus }) => applyStatus)).toEqual([0, 1, 2, 3, 4])
  expect(rows.every(({ orderMoney }) => Number(orderMoney) > 0)).toBe(true)
})

it('takes one open application for an order, however often it arrives, and the next once that is cancelled', async () => {
  const { inState, apply, cancel, rows } = await applicant()
  const order = await inState(0)
  // The elements are awaited one after another, so each request meets what the one before has
  // left. The empty name is refused, the application taken, its exact repeat accepted, and another
  // name on top of it refused.
  expect([await apply(order, { name: '' }), await apply(order), await apply(order), await apply(order, { name: '别人' })]).toEqual([500, 200, 200, 500])
  // The row in state 0 came first, so index 0 is the order just applied for.
  const first = (await rows())[0]!
  // The last cancel repeats the id of the first application while a newer one is open. It gets 200
  // as a repeat but must not touch the newer one, as the next line shows.
  expect([await cancel(first), await cancel(first), await apply(order, { name: '别人' }), await cancel(first)]).toEqual([200, 200, 200, 200])
  expect((await rows())[0]).toMatchObject({ applyStatus: 1, name: '别人' })
})

it('reads on a person’s invoice their own name, whatever company was typed before', async () => {
  const { apply, inState } = await applicant()
  const order = await inState(0)
  // The company fields go along while invoiceType and name stay as in wish, and the page below
  // must show the name.
  await apply(order, { companyName: '湖南别处建设有限公司', companyNumber: '91430100MA4L1ABC2X' })
  const { body: desk } = await ask('GET /demo')
  expect(desk).toContain(`订单 ${order.orderNo}，何窈`)
})

it('cancels none that is issued, and nothing of another member', async () => {
  const [owner, other] = [await applicant(), await applicant()]
  expect([await owner.cancel(await owner.inState(2)), await owner.cancel(await owner.inState(3))]).toEqual([500, 500])
  const order = await owner.inState(1)
  expect([await other.cancel(order), await other.apply(order)]).toEqual([404, 404])
})
