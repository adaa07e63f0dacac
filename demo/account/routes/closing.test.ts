/*
 * Checks what deleting an account ends, what it leaves standing and when it is refused. Each test
 * signs in, leaves something behind such as an order, a recharge or a team, calls cancel and then
 * looks at it from the outside. Tests that delete an account by password first make a person of
 * their own through the demo route, so that the one they are modelled on stays as it was.
 */
import { expect, it } from 'vitest'
import { keys } from '../../../src/keys'
import { PASSWORD, type Who } from '../../data/members'
import { ask, askToken, logInLike, receiveCode } from '../../testing'
import { COURSE, customer, PENCILS } from '../customer'

/**
 * A GET that changes data: one call deletes the account to which the token belongs.
 */
const cancel = (token: string) => ask('GET /api-shop/front/user/cancel', {}, { token })

it('a deleted account ends all its logins, once however often it is asked for, and numbers go on', async () => {
  const { body: person } = await ask('POST /demo/people', { like: 'owner' })
  const logIn = () => askToken({ grant_type: 'password', userName: person.account, password: PASSWORD })
  const [one, other] = [await logIn(), await logIn()]
  expect((await cancel(one.access_token)).body.code).toBe(200)
  // The token is dead by now, yet the repeat must succeed like the first call, for the first
  // answer may have been lost.
  expect((await cancel(one.access_token)).body.code).toBe(200)
  expect((await ask('GET /api-shop/front/user', {}, { token: other.access_token })).body.code).toBe(410001)
  expect((await askToken({ grant_type: 'refresh_token', refresh_token: other.refresh_token })).access_token).toBeUndefined()
  expect((await logIn()).access_token).toBeUndefined()

  const anew = await askToken({ grant_type: 'sms', phone: person.phone, code: await receiveCode(person.phone) })
  // The same phone signs up afresh and gets a higher number than before. A reused number could tie
  // the new member to what the old one left behind.
  expect(anew.user_id).toBeGreaterThan(one.user_id)
  expect((await ask('GET /api-shop/front/user', {}, { token: anew.access_token })).body.data).toMatchObject({ vip: false, nowMoney: '0.00' })
  // No login at all gives 410000, unlike the 410001 above for a login that has ended.
  expect((await cancel('')).body.code).toBe(410000)
})

it('what is paid is still sent, under its number; nobody finds a name', async () => {
  const { buy, purchase, get } = await customer('otherSchool')
  // One order is paid and one only placed. After the deletion the desk still lists the paid one,
  // under a placeholder instead of a name, and the unpaid one is gone.
  const [paid, open] = [await purchase(PENCILS), await buy(COURSE)]
  await get('user/cancel')
  const { body: desk } = await ask('GET /demo')
  expect(desk).toContain(`已注销用户，订单 ${paid}`)
  expect(desk).not.toContain(open)
})

// Each row names what is open, who has it, how to begin it and the reason given. The promoter
// begins nothing, so the withdrawal has to be in that member's data from the start.
it.each<[string, Who, (who: Awaited<ReturnType<typeof customer>>) => unknown, string]>([
  ['a withdrawal', 'promoter', () => {}, '您的佣金提现正在处理'],
  ['a refund', 'otherSchool', async ({ purchase, post }) => post('order/orderRefundVerify', { uni: await purchase(PENCILS), text: '其他原因' }), '您的退款正在处理'],
  ['a payment', 'otherSchool', ({ purchase }) => purchase(PENCILS, { notify: false }), '您有一笔付款正在确认'],
  ['a group', 'otherSchool', ({ purchase }) => purchase({ productId: 2005, attrValueId: 2005, productNum: 1, combinationId: 501 }), '您参加的拼团还没有结束'],
])('is refused while %s is open, and says so', async (_, who, begin, reason) => {
  const member = await customer(who)
  await begin(member)
  expect((await member.get('user/cancel')).msg).toBe(`${reason}，暂时不能注销`)
  // The refusal must leave the login working too, not just the account.
  expect((await member.get('user')).code).toBe(200)
})

it('takes no recharge any more that was begun before', async () => {
  const { post, get } = await customer('otherSchool')
  // The payment is prepared while the account exists and made after it is gone, so the check has
  // to happen when the money arrives, not only when the recharge begins.
  const { alipayRequest: token } = (await post('user/alipayFull', { price: 100, rechar_id: 0 })).data
  await get('user/cancel')
  expect((await ask('POST /demo/pay', { provider: 'alipay', token, notify: true })).body.msg).toBe('该账号已注销')
})

it('the account at another branch lives on', async () => {
  const { body: person } = await ask('POST /demo/people', { like: 'branches' })
  const logIn = (orgId: number) => askToken({ grant_type: 'password', userName: person.account, password: PASSWORD }, { orgId })
  await cancel((await logIn(901)).access_token)
  expect((await logIn(902)).access_token).toBeTruthy()
  // While both branches had the account, 900 asked for a choice. With 901 deleted a single
  // membership is left in the family, and the head school signs in to that one.
  expect((await logIn(900)).org_dept_id).toBe(902)
})

it('a team whose captain is gone still takes part', async () => {
  const [captain, partner] = [(await logInLike('teammate')).access_token, (await logInLike('challenger')).access_token]
  // Calls go out as the partner unless another token is given; only the application for the group
  // is made by the captain.
  const mock = async (path: string, data: object, token = partner) => (await ask(`GET /api-pro/exam/mock/${path}`, data, { token })).body
  const [{ id: mockDetailId }] = (await mock('getMockInfoList', { mockId: 3, specialtyId: 1101 })).rows
  const { id: groupId } = (await mock('mockApplyGroup', { mockDetailId }, captain)).data
  await mock('mockAgreeGroup', { groupId })
  await cancel(captain)
  // The group still has two entries. The empty object accepts whatever the first one holds, while
  // the second must be the captain's place, now without a name.
  expect((await mock('mockGroupInfo', { groupId })).data.groupUsersList).toMatchObject([{}, { nickname: '已注销用户' }])
  const start = { paperId: (await mock('paperInfo', { mockDetailId })).data.id, paperType: 10, examType: 1 }
  expect((await ask('POST /api-pro/exam/paper/startAnswer', start, { token: partner })).body.code).toBe(200)
})

// All guests share one name and password, so the device is what tells them apart: the same
// deviceId finds the same member again and another one gets a new member.
it('a guest is a member of their own on each phone', async () => {
  const { guestName: userName, guestPassword: password } = keys
  const logIn = async (deviceId: string) => (await askToken({ grant_type: 'password', userName, password, deviceId, tokenType: '7' })).user_id
  const one = await logIn('one')
  expect(await logIn('one')).toBe(one)
  expect(await logIn('other')).not.toBe(one)
})
