/*
 * Checks signing in from outside, through the HTTP routes: how long tokens live and how they are
 * renewed or ended, what SMS codes are good for, and how an account with two branches picks one.
 * The tests get tokens and codes from the shared helpers and then look at the answers to
 * check_token, to a refresh or to a further login. Expiry is tested by moving the clock, which is
 * set back after each test. Each SMS test uses phone numbers of its own, because a phone that has
 * signed up stays a member.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { PASSWORD, people } from '../../data/members'
import { ask, askToken, logIn, receiveCode, signUp } from '../../testing'

const MINUTE = 60_000
/**
 * Only Date is faked, so that the timers which requests need keep running. Calls add up, because
 * Date.now() already gives the moved time: later(0.9) and then later(0.2) end 1.1 minutes, or 66
 * seconds, after the start.
 */
const later = (minutes: number) => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * MINUTE })

afterEach(() => void vi.useRealTimers())

const isActive = async (token: string) => (await ask('GET /auth/oauth/check_token', { token })).body.active
const refresh = (refresh_token: string) => askToken({ grant_type: 'refresh_token', refresh_token })

describe('tokens', () => {
  it('live until they expire, and are then renewed by the refresh token', async () => {
    const login = await logIn('learner')
    expect(await isActive(login.access_token)).toBe(true)

    // expires_in is in seconds, so this lands a minute past the end: a token of 7200 seconds would
    // be tried after 121 minutes.
    later(login.expires_in / 60 + 1)
    const { status, body } = await ask('GET /auth/oauth/check_token', { token: login.access_token })
    // An expired token is a normal answer for check_token, with status 200, whereas a route that
    // needs a member replies 401 to the same token.
    expect([status, body]).toEqual([200, { active: false }])
    expect((await ask('GET /api-pro/school/member/getMyCourse', {}, { token: login.access_token })).status).toBe(401)

    const renewed = await refresh(login.refresh_token)
    expect(renewed.user_id).toBe(login.user_id)
    expect(await isActive(renewed.access_token)).toBe(true)
  })

  it('are exchanged once; for a minute the old refresh token brings the same pair, whose answer may have been lost', async () => {
    const login = await logIn('learner')
    const { access_token, refresh_token } = await refresh(login.refresh_token)
    // The renewal ends the old access token at once; only the old refresh token has its minute of
    // grace.
    expect(await isActive(login.access_token)).toBe(false)
    // 54 seconds after the exchange the old refresh token still brings the same pair; 12 seconds
    // later the minute is over and it is refused. The pair itself isn't harmed by that late
    // attempt.
    later(0.9)
    expect(await refresh(login.refresh_token)).toMatchObject({ access_token, refresh_token })
    later(0.2)
    expect(await refresh(login.refresh_token)).toEqual({ code: 500, msg: expect.any(String) })
    expect(await isActive(access_token)).toBe(true)
  })

  it('end with the logout, the refresh token too', async () => {
    const login = await logIn('learner')
    await ask('DELETE /auth/token/logout', {}, { token: login.access_token })
    expect(await isActive(login.access_token)).toBe(false)
    expect(await refresh(login.refresh_token)).not.toHaveProperty('access_token')
  })

  // The refresh token used last is the one already exchanged. It is still within its minute and
  // would bring the pair again, so the logout has to end that repeat too.
  it('end with the logout also for who still has the refresh token before', async () => {
    const login = await logIn('learner')
    const { access_token: token } = await refresh(login.refresh_token)
    await ask('DELETE /auth/token/logout', {}, { token })
    expect(await refresh(login.refresh_token)).not.toHaveProperty('access_token')
  })

  const password = { grant_type: 'password', userName: people.learner.account, password: PASSWORD }
  // The last column is the code in the body. The wrong client secret comes with a correct password
  // and still gives 401, since the client is checked before the grant; too many phones has a code
  // of its own, apart from the plain 500.
  it.each([
    ['wrong password', { ...password, password: 'Falsch123' }, 500],
    ['no password', { ...password, password: '' }, 500],
    ['unknown account', { ...password, userName: 'nobody' }, 500],
    ['account of another school', { ...password, userName: people.otherSchool.account }, 500],
    ['too many phones', { ...password, userName: people.phonesUsedUp.account }, 10406],
    ['wrong client secret', { ...password, client_secret: '1' }, 401],
    ['unknown grant', { ...password, grant_type: 'implicit' }, 400],
  ])('are refused: %s', async (_case, data, code) => {
    const answer = await askToken(data)
    // An exact match, so a refusal that also carried a token would fail here.
    expect(answer).toEqual({ code, msg: expect.any(String) })
  })
})

describe('SMS codes', () => {
  const enter = (phone: string, code: string) => askToken({ grant_type: 'sms', phone, code })

  it('sign up an unknown phone and sign the same member in the next time', async () => {
    const first = await signUp('13700000001')
    const second = await signUp('13700000001')
    expect(first.access_token).toBeTruthy()
    expect(second.user_id).toBe(first.user_id)
  })

  it('work once', async () => {
    const code = await receiveCode('13700000002')
    expect(await enter('13700000002', code)).toHaveProperty('access_token')
    expect(await enter('13700000002', code)).not.toHaveProperty('access_token')
  })

  it('belong to their phone', async () => {
    const code = await receiveCode('13700000003')
    expect(await enter('13700000004', code)).not.toHaveProperty('access_token')
  })

  // The key comes from the link on the demo page. The first phone takes the WeChat, the second is
  // refused, and the first may come back with the same key.
  it('sign in by a link that binds a WeChat, for one account alone: whom it refuses becomes no member', async () => {
    const [, key] = /key=(\w+)/.exec((await ask('GET /demo')).body)!
    const bind = async (phone: string) => askToken({ grant_type: 'sms', phone, code: await receiveCode(phone), key })
    const { user_id } = await bind('13700000021')
    expect(await bind('13700000022')).toEqual({ code: 500, msg: '此链接的微信已绑定其他账号' })
    expect((await bind('13700000021')).user_id).toBe(user_id)
    // A new code is needed because the refused login has already spent the previous one. The reset
    // uses up its code before it reports an unknown phone, so this message shows both that the
    // code was good and that no member was added.
    const reset = { phone: '13700000022', pwd: 'Stark1234', code: await receiveCode('13700000022'), orgId: 1184 }
    expect((await ask('POST /api-pro/school/member/resetPwd', reset)).body.msg).toBe('该手机号尚未注册')
  })

  it('expire after five minutes', async () => {
    const code = await receiveCode('13700000005')
    later(6)
    expect(await enter('13700000005', code)).not.toHaveProperty('access_token')
  })

  it('set a new password, if it is a strong one; others who are signed in have to enter it', async () => {
    const phone = '13700000007'
    // Two logins of one member: the first sets the password and the second stands for another
    // device.
    const [{ access_token: token }, other] = [await signUp(phone), await signUp(phone)]
    const reset = async (pwd: string) =>
      (await ask('POST /api-pro/school/member/resetPwd', { phone, pwd, code: await receiveCode(phone), orgId: 1184 }, { token })).body.code
    // Eight characters with small letters and a digit, but no capital, so it is refused and the
    // other login lives on.
    expect(await reset('schwach1')).toBe(500)
    expect(await isActive(other.access_token)).toBe(true)
    expect(await reset('Stark1234')).toBe(200)
    // The session that sends the reset is spared; the member's other ones end, along with their
    // refresh tokens.
    expect([await isActive(token), await isActive(other.access_token)]).toEqual([true, false])
    expect(await refresh(other.refresh_token)).not.toHaveProperty('access_token')
    expect(await askToken({ grant_type: 'password', userName: phone, password: 'Stark1234' })).toHaveProperty('access_token')
  })
})

describe('an account of two branches', () => {
  const { account } = people.branches
  const lookUp = async (orgId: number) => {
    const { body } = await ask('GET /api-pro/school/org/getOrgInfoByMemberAccount', { account, orgId })
    return body.data.map((school: { deptId: number }) => school.deptId)
  }

  // 900 is the head of 901 and 902, so it sees both memberships. 1184 is outside this family and
  // gets an empty list, not an error.
  it('is found by the head school, not by a stranger', async () => {
    expect(await lookUp(900)).toEqual([901, 902])
    expect(await lookUp(1184)).toEqual([])
  })

  it('signs in at the chosen one only', async () => {
    // At the head school two memberships fit and neither is its own, so the login is refused until
    // a branch is named.
    expect(await logIn('branches', { orgId: 900 })).not.toHaveProperty('access_token')
    const east = await logIn('branches', { orgId: 901 })
    const north = await logIn('branches', { orgId: 902 })
    expect([east.org_dept_id, north.org_dept_id]).toEqual([901, 902])
    expect(east.user_id).not.toBe(north.user_id)
  })

  const { phone } = people.branches
  // Three ways to use a code that share one rule. The SMS and password routes call the value code,
  // the shop calls it captcha, and each row hides that behind the same two arguments.
  it.each<[string, (code: string, orgId: number) => Promise<{ code?: number; msg?: string }>]>([
    ['signs in', (code, orgId) => askToken({ grant_type: 'sms', phone, code }, { orgId })],
    ['signs in at the shop', async (captcha, orgId) => (await ask('POST /api-shop/front/binding/login', { phone, captcha }, { orgId })).body],
    ['gets a new password', async (code, orgId) => (await ask('POST /api-pro/school/member/resetPwd', { phone, code, orgId, pwd: PASSWORD })).body],
  ])('%s by an SMS whose code is spent only once the branch is chosen', async (_, enter) => {
    // One code serves all three attempts. At 900 the choice of branch fails before the code is
    // used, so it is still good at 901; there it is spent, and the second try at 901 is told so.
    const code = await receiveCode(phone)
    expect(await enter(code, 900)).toEqual({ code: 500, msg: '请选择分校' })
    // A token answer has no code field, hence undefined; the other two routes answer 200.
    expect([undefined, 200]).toContain((await enter(code, 901)).code)
    expect((await enter(code, 901)).msg).toMatch('验证码已失效')
  })
})
