/*
 * Checks the notices that tell members what has become of their orders, contracts, applications
 * and courses. Each test signs in as a likeness of a listed person, because reading a notice or
 * deciding on a refund changes what is there. The titles come from the pages of the notice list,
 * but the unread count comes from the shop's profile, so the last test also shows that the two
 * agree.
 */
import { expect, it } from 'vitest'
import type { Who } from '../../data/members'
import { ask, logInLike } from '../../testing'

async function memberLike(who: Who) {
  const { access_token: token } = await logInLike(who)
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  const page = async (pageNum: number) => (await send('GET /api-pro/school/member/getSystemNotice', { pageNum })).data.data
  // Asks for seven pages at once and joins them in page order. Pages past the end have to be
  // empty, since repeated rows would break the test for distinct ids; messages beyond the seventh
  // page go unseen.
  const all = async () => (await Promise.all([1, 2, 3, 4, 5, 6, 7].map(page))).flat() as { id: string; noticeTitle: string; sendTime: string }[]
  const unread = async () => (await send('GET /api-shop/front/user')).data.messageNum as number
  return { send, page, all, unread }
}

it.each<[Who, RegExp[]]>([
  ['shopper', [/^已发货：/, /^已退款：/, /^退款申请未通过：/]],
  ['signer', [/^请签署课程协议：/, /^请签署培训服务合同：/, /^重学申请已通过：/, /^重学申请未通过：/]],
  ['daily', [/^课程即将到期：/, /^反馈有了回复：/]],
])('tells a %s what has happened, the newest first', async (who, kinds) => {
  const { all } = await memberLike(who)
  const messages = await all()
  for (const kind of kinds) expect(messages.map(({ noticeTitle }) => noticeTitle)).toContainEqual(expect.stringMatching(kind))
  const times = messages.map(({ sendTime }) => sendTime)
  // Times are compared as strings, so they need a form in which the order of text is the order of
  // time.
  expect(times).toEqual(times.toSorted().toReversed())
  // readNotice is given nothing but an id, so no two messages of a member may share one.
  expect(new Set(messages.map(({ id }) => id)).size).toBe(messages.length)
})

it('tells of no decision on an application that the school still looks at', async () => {
  const titles = (await (await memberLike('signer')).all()).map(({ noticeTitle }) => noticeTitle)
  // Only the start of the title is compared, so approvals and refusals count alike. An application
  // still open must not add a fourth.
  expect(titles.filter((title) => title.startsWith('重学申请'))).toHaveLength(3)
})

it.each<[Who, RegExp[]]>([
  ['promoter', [/^提现已到账：￥100/, /^提现未通过：￥80/]],
  ['applicant', [/^发票已开具：/, /^发票已寄出：/]],
])('tells a %s what has become of what they wait for', async (who, kinds) => {
  const titles = (await (await memberLike(who)).all()).map(({ noticeTitle }) => noticeTitle)
  for (const kind of kinds) expect(titles).toContainEqual(expect.stringMatching(kind))
})

it('tells of each decision anew, and counts what its member hasn’t read', async () => {
  // Two likenesses of one person, so the stranger is the same kind of member and still must not
  // read the other's notice by its id.
  const [member, stranger] = await Promise.all([memberLike('shopper'), memberLike('shopper')])
  const before = await member.unread()
  const refunds = (await member.send('GET /api-shop/front/order/getOrderList', { type: -3 })).data.list
  // Picks a refund that still waits for its answer. The desk's refusal must then add exactly one
  // unread notice.
  const { orderId: orderNo } = refunds.find(({ refundStatus }: { refundStatus: number }) => refundStatus === 1)
  await ask('POST /demo/shop/refund', { orderNo, answer: 'refuse' })
  expect(await member.unread()).toBe(before + 1)

  // The newest comes first, so page 1 begins with the notice of the refusal just made.
  const [{ id }] = await member.page(1)
  expect((await stranger.send('GET /api-pro/school/member/readNotice', { id })).code).toBe(404)
  // Read twice, because a repeat must get the notice again and yet count once: the number returns
  // to what it was before, not below it.
  for (const _ of [1, 2]) expect((await member.send('GET /api-pro/school/member/readNotice', { id })).data.id).toBe(id)
  expect(await member.unread()).toBe(before)
})
