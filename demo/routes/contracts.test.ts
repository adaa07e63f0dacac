/*
 * Plays the contract pages over HTTP against the demo server. A fresh member with unsigned
 * contracts comes from `signer`, and `browser` carries the signing cookie from call to call.
 * Opening a contract with getSignInfo has to come first, since it sets the cookie and names the
 * member as a signer; then `check` fetches and enters the code that allows one signature.
 */
import { expect, it } from 'vitest'
import { address, ask, askToken, type Answer } from '../testing'
import { PASSWORD } from '../data/members'

interface Ids {
  contractId: string
  recordId: string
}

/** A browser on the web pages beside the app, with a cookie of its own. */
function browser() {
  // Stays empty until an answer sets a cookie; an answer without one leaves the last cookie in
  // use.
  let cookie = ''
  return async (route: string, form?: object): Promise<Answer['body']> => {
    const init = form ? { method: 'POST', body: new URLSearchParams(form as Record<string, string>) } : {}
    const response = await fetch(`${address}/apis/prod-api${route}`, { ...init, headers: { cookie } })
    cookie = response.headers.get('set-cookie')?.split(';')[0] ?? cookie
    return response.json()
  }
}

const signProof = `data:image/png;base64,${btoa('a name')}`

async function signer() {
  const { body } = await ask('POST /demo/people', { like: 'unsigned' })
  const { access_token: token } = await askToken({ grant_type: 'password', userName: body.account, password: PASSWORD })
  const waiting = async (): Promise<Ids[]> => (await ask('GET /api-pro/school/member/getSignContract', {}, { token })).body.data
  return { phone: body.phone as string, waiting }
}

/**
 * A refused sendCode doesn't throw here: the outbox then has no message, the code goes out as an
 * empty string, and the caller sees the code of checkCode's refusal.
 */
async function check(send: ReturnType<typeof browser>, mobile: string): Promise<number> {
  await send(`/system/sms/sendCode/${mobile}`)
  const [sms] = (await ask('GET /demo/outbox', { phone: mobile })).body
  return (await send('/system/sms/checkCode', { mobile, code: /\d{6}/.exec(sms?.text)?.[0] ?? '' })).code
}

it('takes one signature for each check of the signer’s phone, and answers again when that was lost', async () => {
  const { phone, waiting } = await signer()
  const [first, second] = (await waiting()) as [Ids, Ids]
  const send = browser()
  const sign = async (ids: Ids, by = send) => (await by('/crm/crmContract/sign', { ...ids, signProof })).code
  await send('/crm/crmContract/getSignInfo', first)
  expect(await sign(first)).toBe(401)
  expect(await check(send, phone)).toBe(200)
  // The bad picture is refused before the check is used up, so the next call can still sign.
  expect((await send('/crm/crmContract/sign', { ...first, signProof: '"><script>' })).code).toBe(500)
  // The first call spends the check. The repeat gets 0 because this browser has signed that
  // record, the second contract finds no check left, and a browser without the cookie has none
  // either.
  expect([await sign(first), await sign(first), await sign(second), await sign(first, browser())]).toEqual([0, 0, 401, 401])
  expect(await waiting()).toEqual([second])
  const { data } = await send('/crm/crmContract/getSignInfo', first)
  expect([data.signStatus, data.signContent.includes(signProof)]).toEqual([1, true])
})

it('sends no code to a phone that isn’t the signer’s, and takes no other signer’s check', async () => {
  const [one, other] = [await signer(), await signer()]
  const [[mine], [theirs]] = [await one.waiting(), await other.waiting()]
  const send = browser()
  expect((await send(`/system/sms/sendCode/${one.phone}`)).code).toBe(500)
  await send('/crm/crmContract/getSignInfo', mine)
  expect(await check(send, other.phone)).toBe(500)
  expect((await ask('GET /demo/outbox', { phone: other.phone })).body).toEqual([])
  expect(await check(send, one.phone)).toBe(200)
  // The browser now has both signers, but its one check still belongs to the first phone.
  await send('/crm/crmContract/getSignInfo', theirs)
  expect((await send('/crm/crmContract/sign', { ...theirs, signProof })).code).toBe(401)
})
