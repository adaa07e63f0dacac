/*
 * Tests agreements and contracts through the routes, as the app would call them: signing, studying
 * a course anew, cancelling orders, and the prices that the papers name. Each test makes members
 * of its own, with `memberLike` or `customer`, so what one signs or cancels doesn't reach another.
 * Requests go through `send`, which carries the member's token and gives back only the body. Many
 * tests send the same request twice, as a repeat must succeed without counting twice, while a
 * changed one is refused.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { PASSWORD, type Who } from '../../data/members'
import { ask, askToken } from '../../testing'
import { COURSE, customer } from '../customer'

const AGREEMENT = '/api-pro/school/member/agreement'
/**
 * The default signer; tests replace single fields to get a refusal.
 */
const SIGNER = { name: '宋沅', cardNumber: '430104199203041236', phonenumber: '13800001111' }

/**
 * Makes a new copy of a listed person and logs in with the account that the answer names, so the
 * listed person stays as they were.
 */
const memberLike = async (who: Who) => logIn((await ask('POST /demo/people', { like: who })).body.account)

/**
 * The helpers it returns share the token of this one login.
 */
async function logIn(account: string) {
  const { access_token: token } = await askToken({ grant_type: 'password', userName: account, password: PASSWORD })
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  return {
    send,
    /** Their login doesn't last for months. */
    again: () => logIn(account),
    // Asks anew on each call, so a test sees the lists as they are after its last step.
    signed: async () => (await send(`GET ${AGREEMENT}/getAgreementInfo`)).data.agreementList,
    unsigned: async () => (await send(`GET ${AGREEMENT}/getUnSignAgreementInfo`)).data.agreementList,
    // Fields in `signer` come last and win over the rest.
    sign: (orderId: string, signer: object = SIGNER) => send(`GET ${AGREEMENT}/signAgreement`, { orderId, treatyType: 1, ...signer }),
    // Begins with an application that is complete; `wish` overrides one field to make it different
    // or wrong.
    apply: (treatyId: number, wish: object = {}) =>
      send(`POST ${AGREEMENT}/reSignAgreement`, {
        treatyId, treatyType: 1, examArea: '湖南省', phonenumber: '13800001111', certificate: '/static/images/sign.svg', ...wish,
      }),
  }
}

describe('an agreement', () => {
  it('keeps the films of its course, its trials apart, until it is signed; a package’s contract those of its classes', async () => {
    // Two members for two cases: an agreement for a single course, and a contract for a package.
    const [member, other] = await Promise.all([memberLike('daily'), memberLike('unsigned')])
    // The films here are numbered as ten times their lesson: 11043001 gives 110430010.
    const play = async (lesson: number, viewer = member) => (await viewer.send('GET /api-pro/school/course/video/playUrls', { videoId: lesson * 10 })).code
    // In turn: a trial lesson plays without a signature, another lesson of that course doesn't,
    // and neither does a class of the package whose contract is unsigned.
    expect([await play(11043001), await play(11043003), await play(13010303, other)]).toEqual([200, 500, 500])
    const info = (courseId: number) => other.send('GET /api-pro/school/course/info', { courseId })
    expect((await info(130103)).data).toMatchObject({ useStatus: 2, agreementStatus: 1 })
    const [open] = await member.unsigned()
    await member.sign(open.orderDetailVo.orderId)
    // The film that gave 500 before; only the signature has come between.
    expect(await play(11043003)).toBe(200)
  })

  it('is signed once, by its own member and before its end', async () => {
    const [member, stranger] = await Promise.all([memberLike('signer'), memberLike('daily')])
    // The test relies on the order of the list: the first can still be signed, the third is past
    // its end.
    const [open, , over] = await member.unsigned()
    const { orderId } = open.orderDetailVo
    expect((await stranger.sign(orderId)).msg).toBe('该订单没有需要签署的协议')
    // Digits 7 to 14 of the card number are the date of birth. Here they read 19921304, with a
    // month 13.
    expect((await member.sign(orderId, { ...SIGNER, cardNumber: '430104199213041236' })).msg).toBe('请输入正确的身份证号码')
    expect((await member.sign(over.orderDetailVo.orderId)).msg).toBe('该协议已失效')

    const first = await member.sign(orderId)
    expect(first).toMatchObject({ code: 200, data: { ...SIGNER, orderId } })
    // The same signature again gives the very same answer, also the same `treatyId`, so nothing
    // new was signed.
    expect(await member.sign(orderId)).toEqual(first)
    // With another name it is no repeat, and the first signature stands.
    expect((await member.sign(orderId, { ...SIGNER, name: '江禾' })).msg).toBe('该协议已签署')
    expect((await member.signed()).filter(({ orderDetailVo }: typeof open) => orderDetailVo.orderId === orderId)).toHaveLength(1)
    // Knowing the number of an agreement doesn't let another member read it.
    expect((await stranger.send(`GET ${AGREEMENT}/selectAgreement`, { treatyId: first.data.treatyId })).msg).toBe('协议不存在')
  })

  it('is there in every state that the list can show', async () => {
    const { signed } = await memberLike('signer')
    // Pairs the status with whether it may be studied anew, so “0 1” is status 0 with `isReSign`
    // 1.
    const states = (await signed()).map(({ agreement, isReSign }: { agreement: { status: number }; isReSign: number }) => `${agreement.status} ${isReSign}`)
    // Sets ignore how often a pair occurs and in which order, but a missing pair fails the test as
    // much as an unexpected one.
    expect(new Set(states)).toEqual(new Set(['0 0', '0 1', '1 1', '2 1', '3 0', '3 1']))
  })
})

it('a course is studied anew only after an application with its proof, which counts once', async () => {
  const member = await memberLike('signer')
  const rows = await member.signed()
  // Both agreements have status 0 and differ only in `isReSign`, so the refusal below can come
  // from nothing else.
  const may = rows.find((row: { isReSign: number; agreement: { status: number } }) => row.isReSign && !row.agreement.status).agreement.treatyId
  const mayNot = rows.find((row: { isReSign: number; agreement: { status: number } }) => !row.isReSign && !row.agreement.status).agreement.treatyId
  expect((await member.apply(mayNot)).msg).toBe('该协议不支持免费重学')
  // A picture from another site isn't taken as proof. As this attempt is refused, the next one
  // still counts as the first.
  expect((await member.apply(may, { certificate: 'https://example.com/a.png' })).msg).toBe('请添加报考证明')
  expect([(await member.apply(may)).code, (await member.apply(may)).code]).toEqual([200, 200])
  expect((await member.apply(may, { examArea: '湖北省' })).msg).toBe('您已申请过重学')
  await ask('POST /demo/office/restudy', { treatyId: may, answer: 'grant' })
  // The first answer settled the application, so there is none left to refuse.
  expect((await ask('POST /demo/office/restudy', { treatyId: may, answer: 'refuse' })).status).toBe(404)
})

it('the second free time to study a course anew comes once the first is over', async () => {
  const member = await memberLike('signer')
  // Status 3 with `isReSign` 1: a free time is running and another is still to come.
  const find = async () => (await member.signed()).find((row: { isReSign: number; agreement: { status: number } }) => row.isReSign && row.agreement.status === 3)
  const { treatyId } = (await find()).agreement
  const second = { examArea: '湖北省' }
  // What is refused here passes below with the same wish, once the first time has ended.
  expect((await member.apply(treatyId, second)).msg).toBe('您已申请过重学')

  // Moves the clock on by 350 days, or 30,240,000,000 ms. Only `Date` is replaced, so real timers
  // go on and the requests don't hang.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 350 * 86_400_000 })
  // Registered at once, so the clock is set right even if a later line fails.
  onTestFinished(() => void vi.useRealTimers())
  // The old token has run out by then, so the same account logs in again.
  const later = await member.again()
  const own = async () => (await later.signed()).find(({ agreement }: { agreement: { treatyId: number } }) => agreement.treatyId === treatyId)
  // Back to status 0 without a certificate: the first application no longer stands in the way of a
  // second.
  expect(await own()).toMatchObject({ isReSign: 1, agreement: { status: 0, certificate: null } })
  expect([(await later.apply(treatyId, second)).code, (await later.apply(treatyId, second)).code]).toEqual([200, 200])
  await ask('POST /demo/office/restudy', { treatyId, answer: 'grant' })
  // After the second grant `isReSign` is 0, so no third time is offered.
  expect(await own()).toMatchObject({ isReSign: 0, agreement: { status: 3 } })
})

it('an order tells until when its course can be studied, also anew, and nothing of the kind once it is closed', async () => {
  const { send, signed } = await memberLike('signer')
  // The list comes in pages, and the orders of all signed agreements must be within these four, or
  // the search below finds nothing and throws.
  const pages = await Promise.all([1, 2, 3, 4].map((pageNum) => send('GET /api-pro/school/corder/list', { pageNum })))
  const orders: { orderId: string; status: number; validText: string }[] = pages.flatMap(({ data }) => data.data)
  for (const { orderDetailVo, agreementEndTime } of await signed()) {
    const { validText } = orders.find(({ orderId }) => orderId === orderDetailVo.orderId)!
    // The first ten characters of the end time are its date.
    expect(validText).toBe(`有效期至${agreementEndTime.slice(0, 10)}`)
  }
  // Expects exactly one closed order, and its text to be empty.
  expect(orders.filter(({ status }) => status === 2).map(({ validText }) => validText)).toEqual([''])
})

it('a course order is cancelled once, in the shop too, and not once it is paid', async () => {
  const { send } = await memberLike('signer')
  const { data } = (await send('GET /api-pro/school/corder/list')).data
  // Relies on the order of the list: the first order is unpaid, the third is paid.
  const [unpaid, , paid] = data
  const cancel = ({ orderId }: { orderId: string }) => send('POST /consume2/order/escOrder', { orderId })
  expect((await cancel(paid)).msg).toBe('该订单已支付，不能取消')
  expect([(await cancel(unpaid)).code, (await cancel(unpaid)).code]).toEqual([200, 200])
  // The shop no longer finds it, while the list of course orders keeps it with status 2.
  expect((await send('GET /api-shop/front/order/getOrderDetail', { orderNo: unpaid.orderId })).msg).toBe('订单不存在')
  expect((await send('GET /api-pro/school/corder/detail', { orderId: unpaid.orderId })).data.status).toBe(2)
  const closed = (await send('GET /api-pro/school/corder/list', { status: 2 })).data
  expect(closed.data.map(({ orderId }: { orderId: string }) => orderId)).toContain(unpaid.orderId)
})

it('two courses of one order have each their price and their agreement', async () => {
  const { purchase, detail, send } = await customer('buyer')
  // The id of the variant follows from the product: 7000110119 gives 700011011901.
  const lines = [7_000_110_119, 7_000_110_128].map((productId) => ({ productId, attrValueId: productId * 100 + 1, productNum: 1 }))
  const { payPrice } = await detail(await purchase(lines, { useIntegral: true }))
  const { data: orders } = (await send('GET /api-pro/school/corder/list')).data
  // The points lower the price of the whole order, and the two shares must still add up to it:
  // 1460.26 + 545.74 = 2006.00.
  expect(orders.map(({ salePrice }: { salePrice: string }) => salePrice)).toEqual(['1460.26', '545.74'])
  expect(payPrice).toBe('2006.00')
  const words = async ({ orderId }: { orderId: string }) => (await send(`GET ${AGREEMENT}/getAgreementById`, { orderId })).data.agreement.detail
  // Each agreement names the share of its own course and not the 2006.00 of the order.
  for (const order of orders) expect(await words(order)).toContain(`<td>${order.salePrice}元</td>`)
  const sign = ({ orderId }: { orderId: string }) => send(`GET ${AGREEMENT}/signAgreement`, { orderId, treatyType: 1, ...SIGNER })
  // Signs only the second, to show that the first stays open.
  expect((await sign(orders[1])).code).toBe(200)
  const lists = await Promise.all(['getUnSignAgreementInfo', 'getAgreementInfo'].map((name) => send(`GET ${AGREEMENT}/${name}`)))
  const listed = lists.map(({ data }) => data.agreementList.map(({ orderDetailVo }: { orderDetailVo: { orderId: string } }) => orderDetailVo.orderId))
  // The unsigned list was asked for first, so it must hold just the first order and the signed
  // list just the second.
  expect(listed).toEqual(orders.map(({ orderId }: { orderId: string }) => [orderId]))
})

it('a contract names what was paid', async () => {
  const { purchase, detail, send } = await customer('buyer')
  const { payPrice } = await detail(await purchase(COURSE, { useIntegral: true }))
  // What is left to pay after points are used; the contract has to name this sum.
  expect(payPrice).toBe('5507.00')
  // The contract goes on to the next request just as the list gave it.
  const { data: [contract] } = await send('GET /api-pro/school/member/getSignContract')
  const { signContent } = (await send('POST /prod-api/crm/crmContract/getSignInfo', contract)).data
  expect(signContent).toContain('人民币5507.00元')
})
