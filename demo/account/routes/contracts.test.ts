/*
 * Checks the signing of contracts on the web pages, where a browser is known by its cookie and not
 * by a login. The order matters throughout: open a contract with getSignInfo, have a code sent to
 * the signer's phone, enter it, then sign. The tests leave out, repeat or mix these steps between
 * browsers and signers, and expect 0 for a signature and 401 where no valid check of the phone
 * stands behind it. Contracts still to be signed are read through the app's own route with the
 * member's token.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { keys } from '../../../src/keys'
import { PASSWORD, people } from '../../data/members'
import { address, ask, askToken, memory, receiveCode, signUp, type Answer } from '../../testing'
import { members } from '../members'

interface Ids {
  contractId: string
  recordId: string
}

afterEach(() => void vi.useRealTimers())

/** A browser on the web pages beside the app, with a cookie of its own. */
function browser() {
  // Each call of browser() has its own cookie, so two of them are two visitors. Only the part
  // before the first semicolon is sent back, and an answer that sets no cookie leaves the old one
  // in place.
  let cookie = ''
  return async (route: string, form?: object, method = form ? 'POST' : 'GET'): Promise<Answer['body']> => {
    const body = form && new URLSearchParams(form as Record<string, string>)
    // The login routes lie at the root of the server, the others under the path of the web pages.
    const start = route.startsWith('/auth/') ? address : `${address}/apis/prod-api`
    const response = await fetch(start + route, { method, body, headers: { cookie } })
    cookie = response.headers.get('set-cookie')?.split(';')[0] ?? cookie
    return response.json()
  }
}

const signProof = `data:image/png;base64,${btoa('a name')}`

const waitingFor = async (token: string): Promise<Ids[]> => (await ask('GET /api-pro/school/member/getSignContract', {}, { token })).body.data

/**
 * Makes a new person for each call, so that a contract signed in one test is still open in the
 * next.
 */
async function signer() {
  const { body } = await ask('POST /demo/people', { like: 'unsigned' })
  const { access_token: token } = await askToken({ grant_type: 'password', userName: body.account, password: PASSWORD })
  return { phone: body.phone as string, token, waiting: () => waitingFor(token) }
}

/**
 * Returns an empty string if the newest message isn't about signing a contract, or if there is
 * none. A refused sending thus shows up in check as a wrong code, not as an exception.
 */
async function requestCode(send: ReturnType<typeof browser>, mobile: string): Promise<string> {
  await send(`/system/sms/sendCode/${mobile}`)
  const [sms] = (await ask('GET /demo/outbox', { phone: mobile })).body
  return /用于签署合同/.test(sms?.text) ? /\d{6}/.exec(sms.text)![0] : ''
}

const check = async (send: ReturnType<typeof browser>, mobile: string): Promise<number> =>
  (await send('/system/sms/checkCode', { mobile, code: await requestCode(send, mobile) })).code

it('takes one signature for each check of the signer’s phone, and answers again when that was lost', async () => {
  const { phone, waiting } = await signer()
  const [first, second] = (await waiting()) as [Ids, Ids]
  const send = browser()
  const sign = async (ids: Ids, by = send) => (await by('/crm/crmContract/sign', { ...ids, signProof })).code
  // Opening the contract comes before the code, because it tells the server whose phone this
  // browser may check.
  await send('/crm/crmContract/getSignInfo', first)
  expect(await sign(first)).toBe(401)
  expect(await check(send, phone)).toBe(200)
  // A signature that isn't a picture is refused without using up the check, which is why the next
  // attempt still works.
  expect((await send('/crm/crmContract/sign', { ...first, signProof: '"><script>' })).code).toBe(500)
  // In order: signed, the same answer again for a repeat, refused for the second contract because
  // one check covers one signature, and refused for another browser even though the contract is
  // signed.
  expect([await sign(first), await sign(first), await sign(second), await sign(first, browser())]).toEqual([0, 0, 401, 401])
  expect(await waiting()).toEqual([second])
  const { data } = await send('/crm/crmContract/getSignInfo', first)
  expect([data.signStatus, data.signContent.includes(signProof)]).toEqual([1, true])
})

it('keeps what was signed, and binds nobody by their nickname', async () => {
  const { phone, token, waiting } = await signer()
  const [contract] = (await waiting()) as [Ids]
  const send = browser()
  const textOf = async (ids: Ids): Promise<string> => (await send('/crm/crmContract/getSignInfo', ids)).data.signContent
  const callThem = (nickname: string) => ask('POST /api-shop/front/user/edit', { nickname }, { token })
  await callThem('小青')
  // The contract names the person as 何青 although the nickname has just been changed.
  expect(await textOf(contract)).toContain('何青')
  await check(send, phone)
  await send('/crm/crmContract/sign', { ...contract, signProof })
  const signed = await textOf(contract)
  // The phone is changed directly in the server's memory. The text must stay exactly as it was
  // when signed, so it can't be built anew from the member's current data.
  members({ memory }).get((await ask('GET /api-shop/front/user', {}, { token })).body.data.userId)!.phone = '13600000031'
  expect(await textOf(contract)).toBe(signed)

  const { access_token, user_id } = await signUp('13600000032')
  // Adding the course in memory stands in for buying it and gives the new member a contract to
  // sign. They have given no name, so the text refers to the handwritten signature and must not
  // fall back on the nickname made from the phone, 学员0032.
  members({ memory }).get(user_id)!.courses.push({ courseId: 130102, boughtAt: Date.now() })
  const [first] = (await waitingFor(access_token)) as [Ids]
  expect(await textOf(first)).toContain('以本人手写签名为准')
  expect(await textOf(first)).not.toContain('学员0032')
})

it('sends no code to a phone that isn’t the signer’s, and takes no other signer’s check', async () => {
  const [one, other] = [await signer(), await signer()]
  const [[mine], [theirs]] = [await one.waiting(), await other.waiting()]
  const send = browser()
  // Even the right phone gets no code while this browser hasn't opened a contract.
  expect((await send(`/system/sms/sendCode/${one.phone}`)).code).toBe(500)
  await send('/crm/crmContract/getSignInfo', mine)
  expect(await check(send, other.phone)).toBe(500)
  // The empty outbox shows that nothing was sent, which the 500 alone wouldn't prove.
  expect((await ask('GET /demo/outbox', { phone: other.phone })).body).toEqual([])
  expect(await check(send, one.phone)).toBe(200)
  // The check was made for the first signer, so opening another signer's contract in the same
  // browser doesn't carry it over.
  await send('/crm/crmContract/getSignInfo', theirs)
  expect((await send('/crm/crmContract/sign', { ...theirs, signProof })).code).toBe(401)
})

it('takes the same code again from its own browser alone, and none that was sent for a login', async () => {
  const { phone: mobile, waiting } = await signer()
  const [contract] = await waiting()
  const [send, other] = [browser(), browser()]
  // Both browsers open the contract, so the refusal of the second one further down is due to the
  // code and not to this step.
  for (const by of [send, other]) await by('/crm/crmContract/getSignInfo', contract)
  const enter = async (code: string, by = send) => (await by('/system/sms/checkCode', { mobile, code })).code
  expect(await enter(await receiveCode(mobile))).toBe(500)
  const code = await requestCode(send, mobile)
  // A repeat in the same browser succeeds, in case the answer was lost; the same code from another
  // browser doesn't. Once the contract is signed, the code is refused even in its own browser.
  expect([await enter(code), await enter(code), await enter(code, other)]).toEqual([200, 200, 500])
  expect((await send('/crm/crmContract/sign', { ...contract, signProof })).code).toBe(0)
  expect(await enter(code)).toBe(500)
})

/**
 * Sent as a query, since a form would turn the request into a POST. The school goes in lockOrgId
 * because this browser sends no orgid header.
 */
const login = new URLSearchParams({
  client_id: keys.clientId,
  client_secret: keys.clientSecret,
  grant_type: 'password',
  lockOrgId: '1184',
  userName: people.owner.account,
  password: PASSWORD,
})

// Each event happens in the browser that passed the check, with the same cookie. A login and a
// logout both end the checks at once; otherwise 16 minutes are enough. The contract is unchanged
// in all three cases, so the 401 comes from the lost check alone.
it.each([
  [
    'somebody else signs in there',
    async (send: ReturnType<typeof browser>) => expect((await send(`/auth/oauth/token?${login}`)).access_token).toBeTruthy(),
  ],
  ['its member signs out there', (send: ReturnType<typeof browser>) => send('/auth/token/logout', undefined, 'DELETE')],
  ['a while has passed', () => void vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 })],
])('a check of the phone no longer counts once %s', async (_, happen) => {
  const { phone, waiting } = await signer()
  const [contract] = await waiting()
  const send = browser()
  await send('/crm/crmContract/getSignInfo', contract)
  expect(await check(send, phone)).toBe(200)
  await happen(send)
  expect((await send('/crm/crmContract/sign', { ...contract, signProof })).code).toBe(401)
})
