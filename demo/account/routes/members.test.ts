/*
 * Checks what belongs to a member: their data wants a token, their exam intentions, phone and
 * inviter change only by certain rules, and the listed people can be copied with what they own.
 * The tests go through the routes, first to get a token and then to act with it. Some sign in as
 * listed people, and others sign up with a phone number that no other test here uses, so that they
 * don't meet each other's members.
 */
import { describe, expect, it } from 'vitest'
import { PASSWORD, people, type Person } from '../../data/members'
import { ask, askToken, logIn, receiveCode, signUp } from '../../testing'

/**
 * Each is asked without a token, with somebody else's userId and with the member's own. A route
 * that answers without a token can't stand here.
 */
const mine = [
  'GET /api-pro/school/member/getMyCourse',
  'GET /api-pro/school/member/major/list',
  'GET /api-pro/school/member/getSignContract',
  'GET /api-pro/school/member/getLastVideoLog',
  'GET /api-pro/school/member/mySubject/setting',
  'GET /api-pro/school/member/surveyCatalogue',
  'GET /api-pro/exam/user/getQuestionNoteList',
  'GET /api-pro/school/member/getMyLiveCourse',
  'GET /api-pro/school/member/course/major/live',
  'GET /api-pro/school/member/agreement/getUnSignAgreementInfo',
  'GET /api-pro/school/member/getSystemNotice',
  'GET /api-pro/school/member/courseQuestion/myUnreadCount',
  'GET /api-pro/school/member/videoLog/queryVideoLog',
  'GET /api-pro/school/member/videoLog/statistics',
  'POST /api-pro/school/member/choseMajor',
  'GET /api-pro/exam/vip/index',
]

describe('what belongs to a member', () => {
  it.each(mine)('%s wants a token, and no other person beside it', async (route) => {
    const { access_token: token, user_id: userId } = await logIn('owner')
    // A userId alone is no sign-in: without a token the HTTP status is 401.
    expect((await ask(route, { userId })).status).toBe(401)
    // The token decides who is asking, and a userId that disagrees with it gets 403 in the body.
    // The majorId goes along for choseMajor, which refuses a call without one that the school
    // offers.
    expect((await ask(route, { userId: userId + 1, majorId: 1101 }, { token })).body.code).toBe(403)
    // The own id is sent as a string and must still match the number that came with the token.
    expect((await ask(route, { userId: String(userId), majorId: 1101 }, { token })).body.code).toBe(200)
  })

  it('is refused by the shop service in its own way', async () => {
    const { status, body } = await ask('GET /api-shop/front/user', {}, { token: 'worn-out' })
    // The shop tells of a bad token in the body, with HTTP status 200. It also tells one it
    // doesn't accept, 410001, from none at all, 410000.
    expect([status, body.code]).toEqual([200, 410001])
    expect((await ask('GET /api-shop/front/user')).body.code).toBe(410000)
  })
})

describe('exam intentions', () => {
  it('are kept in order, and the current exam with its specialty', async () => {
    const { access_token: token } = await signUp('13600000001')
    // One id is a number and the other a string, and both must be understood. The names below have
    // to come in this order.
    await ask('POST /api-pro/school/member/choseMultIntentionMajor', { majorIds: [1301, '431101'] }, { token })
    // Picks the second intention, so the list read next also shows that choosing a current exam
    // doesn't reorder the intentions.
    await ask('POST /api-pro/school/member/choseMajor', { majorId: 431101 }, { token })

    const { body } = await ask('GET /api-pro/school/member/major/list', {}, { token })
    expect(body.data.map((major: { majorName: string }) => major.majorName)).toEqual(['执业药师', '汉语言文学'])
    const { majorObject } = (await ask('GET /api-shop/front/user', {}, { token })).body.data
    expect(majorObject).toMatchObject({ specialtyId: 8431101, majorId: 431101 })
    expect(majorObject.ancestors.split(',')[2]).toBe('43')
  })

  it('are refused when the school does not offer one', async () => {
    const { access_token: token } = await signUp('13600000002')
    // The school offers 1301 but not 1501. One bad id must sink the whole request, so the list
    // stays empty and doesn't hold 1301 alone.
    const { body } = await ask('POST /api-pro/school/member/choseMultIntentionMajor', { majorIds: [1301, 1501] }, { token })
    expect(body.code).toBe(500)
    expect((await ask('GET /api-pro/school/member/major/list', {}, { token })).body.data).toEqual([])
  })
})

describe('the phone', () => {
  const profile = async (token: string) => (await ask('GET /api-shop/front/user', {}, { token })).body.data

  it('changes only after the old one was verified', async () => {
    const [old, next] = ['13600000003', '13600000004']
    const { access_token: token } = await signUp(old)
    // Gets a new code for the new number at each call, so a refusal isn't due to a code that was
    // used up before.
    const bind = async () =>
      (await ask('POST /api-shop/front/binding/phone', { phone: next, captcha: await receiveCode(next) }, { token })).body
    const verify = async (phone: string) =>
      (await ask('POST /api-shop/front/binding/verify', { phone, captcha: await receiveCode(phone) }, { token })).body.code

    // The order of these steps matters. With nothing verified bind fails, verifying the new number
    // in place of the old fails and doesn't help, and only after the old one is verified does bind
    // pass.
    expect((await bind()).code).toBe(500)
    expect(await verify(next)).toBe(500)
    expect((await bind()).code).toBe(500)
    expect(await verify(old)).toBe(200)
    expect(await bind()).toMatchObject({ code: 200, message: expect.any(String) })
    expect((await profile(token)).phone).toBe(next)
    expect((await bind()).code).toBe(500)
  })

  it('is not changed by the profile form', async () => {
    const { access_token: token } = await signUp('13600000005')
    await ask('POST /api-shop/front/user/edit', { nickname: '新名字', phone: '13600000006' }, { token })
    // Both fields were sent in one form: the nickname must be new and the phone still the one
    // signed up with.
    expect(await profile(token)).toMatchObject({ nickname: '新名字', phone: '13600000005' })
  })

  it('signs in only where the account may', async () => {
    const { phone } = people.phonesUsedUp
    const login = async (deviceId: string) =>
      (await ask('POST /api-shop/front/binding/login', { phone, captcha: await receiveCode(phone), deviceId })).body
    // The same phone signs in on both devices, so it is the deviceId that decides: an unknown one
    // gets 10406, while 'tablet' gets a token.
    expect((await login('new-phone')).code).toBe(10406)
    expect((await login('tablet')).data.token).toBeTruthy()
  })

  it('cannot belong to two members of a school', async () => {
    const { access_token: token } = await logIn('phoneless')
    // The code is a genuine one for the owner's phone, so the refusal comes from the number being
    // taken and not from a wrong code.
    const captcha = await receiveCode(people.owner.phone)
    const { body } = await ask('POST /api-shop/front/binding/first', { phone: people.owner.phone, captcha }, { token })
    expect(body.code).toBe(500)
    expect((await profile(token)).phone).toBe('')
  })
})

it('belongs to whom the first invitation came from', async () => {
  const [{ user_id: promoter }, { user_id: other }] = [await logIn('owner'), await logIn('learner')]
  const phone = '13600000007'
  const code = await receiveCode(phone)
  // The inviter is set here, at the first sign-in of a new phone. The binding that follows names
  // another member and must not replace the first.
  const { access_token: token } = await askToken({ grant_type: 'sms', phone, code, spreadPid: promoter })
  await ask('POST /api-shop/front/binding/spread', { spread: other }, { token })
  expect((await ask('GET /api-shop/front/user', {}, { token })).body.data.spreadPid).toBe(promoter)
})

it('makes copies of the listed people, with all that they own and phones of their own', async () => {
  const copy = async (like: string) => (await ask('POST /demo/people', { like })).body
  const signIn = async (userName: string) => (await askToken({ grant_type: 'password', userName, password: PASSWORD })).access_token
  const [first, second] = [await copy('unsigned'), await copy('unsigned')]
  // A Set drops equal phones, so a size of 3 means that the listed person and both copies have
  // different ones.
  expect(new Set([people.unsigned, first, second].map(({ phone }) => phone)).size).toBe(3)
  const token = await signIn(first.account)
  // Only the first copy chooses an exam. The loop then looks at the second copy and the listed
  // person, where data shared between them would show as a changed majorId.
  await ask('POST /api-pro/school/member/choseMajor', { majorId: 1302 }, { token })
  for (const account of [second.account, people.unsigned.account]) {
    const other = await signIn(account)
    expect((await ask('GET /api-shop/front/user', {}, { token: other })).body.data.majorId).toBe(people.unsigned.majorId)
    expect((await ask('GET /api-pro/school/member/getSignContract', {}, { token: other })).body.data).toHaveLength(2)
  }
})

it('knows everything that the listed people own', async () => {
  // People listed without courses are left out, since there is nothing to compare for them.
  for (const person of Object.values<Person>(people).filter((person) => person.courses)) {
    // Finds the key that logIn wants by looking for the very same object, so two people with equal
    // fields wouldn't be mixed up.
    const who = Object.entries(people).find(([, other]) => other === person)![0] as keyof typeof people
    const { access_token: token } = await logIn(who, { orgId: person.schools[0]! })
    // Materials come only to who asks for them.
    const answers = await Promise.all(['', 7].map((courseType) => ask('GET /api-pro/school/member/getMyCourse', { pageSize: 100, courseType }, { token })))
    // Promise.all keeps the order of the requests, whichever answer arrives first, so materials
    // come after the other courses. The people's own lists must have them last as well, or the
    // comparison below fails.
    const rows: { courseId: number }[] = answers.flatMap(({ body }) => body.rows)
    expect(rows.map(({ courseId }) => courseId)).toEqual(person.courses!.map(({ courseId }) => courseId))
  }
})
