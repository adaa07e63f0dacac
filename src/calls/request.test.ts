/*
 * Drives the calls to the school and shop services against a stubbed `fetch`, from the attempts
 * and headers down to the refusal that a caller gets. A test first fills `answers`, then makes its
 * call through `settled()`, which runs the fake clock and turns the end into data or a refusal;
 * `sent` holds what went out. The tests of lapsed tokens put a stub of their own in place, which
 * answers by address and token instead of by turn.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installPages, log, messages, navigation, storage, type PageDefinition } from '@/runtime'
import { coverFirstLoad, isCovered, isLoading } from '@/store/loading'
import { useScreen } from '@/store/screen'
import { change } from './change'
import { callGate } from './gate'
import { outcomeOf, tellUnheard, type Kind, type Outcome } from './refusals'
import { endpoint, request, type Flags } from './request'
import { requestShop } from './request-shop'
import { NO_ANSWER } from './server'

/** What the service answers, in turn; the last answer goes on. null: no answer. */
type Answer = [status: number, body?: unknown] | null
let answers: Answer[] = []
const sent: { url: URL; headers: Headers; method: string; body: string }[] = []

// Everything here outlives a test: the clock, the stored values, the stores, the pages, the toast
// and the list of sent calls. `sent` is emptied in place since the stub closes over it.
beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  messages.toast = null
  sent.length = 0
  vi.stubGlobal('fetch', (url: string, { headers, method, body }: RequestInit) => {
    sent.push({ url: new URL(url), headers: headers as Headers, method: method!, body: String(body) })
    // The last answer is never taken out, so `[null]` fails all five attempts, while four times
    // 503 and then a good one let the fifth succeed.
    const answer = answers.length > 1 ? answers.shift()! : answers[0]
    if (!answer) return Promise.reject(new TypeError('offline'))
    const [status, answered = {}] = answer
    // A body given as a string is encoded once more, so '{"code":2' arrives as a JSON text. That
    // is no record, and readReply() finds no code in it.
    return Promise.resolve(new Response(JSON.stringify(answered), { status }))
  })
})
afterEach(() => vi.useRealTimers())

/** At once: a message that has been shown is still there. */
function settled<Result>(call: Promise<Result>): Promise<Outcome<Result>> {
  // Not awaited, because outcomeOf() has to attach its handlers first: a call that rejected while
  // the clock ran would otherwise count as unhandled.
  void vi.runAllTimersAsync()
  return outcomeOf(call)
}

const good: Answer = [200, { code: 200, data: 1 }]

// Without `kind` the call succeeds, and without `told` no toast comes. A 404 as the code is the
// service's own word: one call, "gone". A 404 as the HTTP status is no answer of the service, so
// it is tried five times and ends as "unanswered".
test.each<[string, Answer[], { calls: number; kind?: Kind; told?: string; flags?: Flags; panel?: boolean }]>([
  ['a good answer', [good], { calls: 1 }],
  ['a good answer whose code is 0', [[200, { code: '0' }]], { calls: 1 }],
  ['a refusal', [[200, { code: 500, msg: '余额不足' }]], { calls: 1, kind: 'refused', told: '余额不足' }],
  ['a refusal without words', [[200, { code: 500 }]], { calls: 1, kind: 'refused', told: '接口异常' }],
  ['a refusal without words to who has some', [[200, { code: 500 }]], { calls: 1, kind: 'refused', told: '提交失败', flags: { wordless: '提交失败' } }],
  ['nothing of that kind', [[200, { code: '404', msg: '考试不存在' }]], { calls: 1, kind: 'gone', told: '考试不存在' }],
  ['something that is no answer', [[200, {}]], { calls: 1, kind: 'unanswered', told: '接口异常' }],
  ['a server that recovers', [[503], [503], [503], [503], good], { calls: 5 }],
  ['a server that doesn’t', [[500]], { calls: 5, kind: 'unanswered', told: '服务器内部错误：500|' }],
  ['a missing address', [[404]], { calls: 5, kind: 'unanswered', told: '请求状态码：404' }],
  ['no answer', [null], { calls: 5, kind: 'unanswered', told: NO_ANSWER }],
  ['no answer that makes the page', [null], { flags: { covers: true }, calls: 5, kind: 'unanswered', panel: true }],
  ['no answer that nobody waits for', [null], { flags: { quiet: true }, calls: 5, kind: 'unanswered' }],
])('the school service shows no refusal by itself; one that nobody hears is told: %s', async (_, given, { calls, kind, told, flags, panel = false }) => {
  answers = given
  coverFirstLoad(0)
  const { refusal } = await settled(request('/api-pro/a', {}, flags))
  // Looked at before tellUnheard(), since that is what brings the toast.
  expect([refusal?.kind, messages.toast]).toEqual([kind, null])
  if (refusal) tellUnheard(refusal)
  expect(messages.toast?.text).toBe(told)
  expect(sent).toHaveLength(calls)
  expect(useScreen().timeoutShow).toBe(panel)
  // A quiet call never asks for the loading display, so it has nothing to take away at its end and
  // the cover of the first load stays.
  expect([isLoading(0), isCovered(0)]).toEqual([false, Boolean(flags?.quiet)])
})

// The texts differ from those of a call that may be repeated: a 503 or an answer cut off gives
// NO_ANSWER here, not the status or "接口异常", because the change may have been made all the same.
test.each<[string, Answer, unknown]>([
  ['a refusal', [200, { code: 500, msg: '您已经标记过了' }], { kind: 'refused', text: '您已经标记过了', isQuiet: false }],
  ['no answer', null, { kind: 'unanswered', text: NO_ANSWER, isQuiet: false }],
  ['an answer that was cut off', [200, '{"code":2'], { kind: 'unanswered', text: NO_ANSWER }],
  ['a server in trouble', [503], { kind: 'unanswered', text: NO_ANSWER }],
  ['a lapsed login', [200, { code: 406, msg: '请重新登录' }], { kind: 'login', isQuiet: true }],
])('what changes something goes out once, shows nothing by itself and rejects: %s', async (_, answer, refusal) => {
  answers = [answer]
  coverFirstLoad(0)
  expect(await settled(change('POST', '/api-pro/a')({ id: 1 }))).toMatchObject({ refusal })
  expect(sent).toHaveLength(1)
  expect([messages.toast, useScreen().timeoutShow, isLoading(0)]).toEqual([null, false, false])
})

test('every call carries the stored school, major and token, and no missing value', async () => {
  answers = [good]
  storage.set('orgDeptId', 1184)
  storage.set('curMajorId', 5)
  storage.set('token', 'T')
  // The stored school wins over the 7 given here, but the given `majorId` 12 wins over the stored
  // 5 and goes out under both names. Only null and undefined are dropped; an empty text and 0 are
  // values.
  await settled(request('/a?x=1', { data: { orgDeptId: 7, majorId: 12, none: null, empty: '', zero: 0 } }))
  expect(Object.fromEntries(sent[0]!.url.searchParams)).toEqual({
    x: '1', orgDeptId: '1184', specialtyId: '12', majorId: '12', empty: '', zero: '0',
  })
  expect([...sent[0]!.headers]).toEqual([['authorization', 'Bearer T']])

  // A token is still stored, so its absence below comes from `noCheckAuth` alone. With no
  // `majorId` given, `specialtyId` falls back to the stored 5.
  await settled(request('/a', { method: 'post' }, { noCheckAuth: true }))
  // Headers keeps names in lower case and values as text, hence `multiporttype` and '1' for
  // `multiportType: 1`.
  expect(Object.fromEntries(sent[1]!.headers)).toEqual({
    'content-type': 'application/x-www-form-urlencoded', multiporttype: '1', sitetype: '0',
  })
  expect(sent[1]!.body).toBe('orgDeptId=1184&specialtyId=5')
})

test('calls wait until the last of several loads has ended', async () => {
  answers = [good]
  const ends: (() => void)[] = []
  // Each load hands over its own `resolve`, so that the test can end them one at a time.
  for (let load = 0; load < 2; load++) void callGate.during(() => new Promise<void>((resolve) => ends.push(resolve)))
  const call = request('/a')
  ends[0]!()
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toHaveLength(0)
  ends[1]!()
  // Moves the clock by nothing, but lets the promises behind the gate run on.
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toHaveLength(1)
  await settled(call)
})

const LOGIN = '/packages/shop/pages/users/login/index'
const page = (path: string, tab = false): PageDefinition => ({
  path, tab, title: '', buttons: [], component: async () => ({ default: {} }),
})

// Two ways lead here. `formJson` is no name that the log masks, so only `isPrivate` hides its
// content; the second row relies on `name`, `cardNumber` and `phonenumber` each matching the
// pattern of secret names.
test.each<[string, Record<string, unknown>, Flags]>([
  ['of one that is private', { formJson: '{"id":"宋沅 430104199203041236 19900000022"}' }, { isPrivate: true }],
  ['of any other', { name: '宋沅', cardNumber: '430104199203041236', phonenumber: '19900000022' }, {}],
])('the log of a refused call tells nothing about a person: %s', async (_, data, flags) => {
  answers = [[200, { code: 500, msg: '身份证号不正确' }]]
  // A spy left by an earlier case would bring its calls along and spoil the count.
  const logged = vi.spyOn(log, 'info').mockClear()
  await settled(request('/api-pro/a', { method: 'POST', data }, flags))
  // Without this an empty log would pass the next check too.
  expect(logged).toHaveBeenCalledOnce()
  expect(JSON.stringify(logged.mock.calls)).not.toMatch(/宋沅|430104|199000/)
})

/** What the token service says to a renewal, while every other call is refused until its token is the new one. */
function playTokenService(renewal: Answer): void {
  vi.stubGlobal('fetch', (address: string, { headers }: RequestInit) => {
    const url = new URL(address)
    const authorization = (headers as Headers).get('authorization')
    sent.push({ url, headers: headers as Headers, method: '', body: '' })
    const isRenewal = url.pathname === '/auth/oauth/token'
    // Judged by the token and not by turn, so a call is refused however the burst is ordered,
    // until it carries the new token.
    const answer = isRenewal ? renewal : authorization === 'Bearer new' ? good : ([401, { code: 401 }] as Answer)
    return answer ? Promise.resolve(new Response(JSON.stringify(answer[1] ?? null), { status: answer[0] })) : Promise.reject(new TypeError())
  })
  storage.set('token', 'old')
  storage.set('refresh_token', 'R')
}

// A clear no from the token service ends the session. Where its answer settles nothing, the
// verdict is "lost": the calls end as "unanswered" and the old token stays for a later try.
test.each<[string, Answer, { kind?: Kind; token: unknown; login: number }]>([
  ['renewed once for all, the calls go out again', [200, { access_token: 'new', refresh_token: 'R2', expires_in: 1 }], { token: 'new', login: 0 }],
  ['refused by the token service, the session ends and one login page opens', [200, { code: 500, msg: '已过期' }], { kind: 'login', token: null, login: 1 }],
  ['refused without a code, it ends as well', [400, { error: 'invalid_grant' }], { kind: 'login', token: null, login: 1 }],
  ['a token service in trouble ends no session', [503, { code: 500 }], { kind: 'unanswered', token: 'old', login: 0 }],
  ['nor does a gateway that answers for it', [200, '<h1>Hotel</h1>'], { kind: 'unanswered', token: 'old', login: 0 }],
  ['nor no answer', null, { kind: 'unanswered', token: 'old', login: 0 }],
])('a burst of calls with a lapsed token: %s', async (_, renewal, { kind, token, login }) => {
  playTokenService(renewal)
  // The address outlives a case, and an earlier one may have ended at the login.
  history.replaceState(null, '', '/')
  installPages([page('/home', true), page(LOGIN)])
  navigation.start()
  // Both calls start before either is awaited, so both are refused with the old token and have to
  // share one renewal.
  const outcomes = await Promise.all([settled(request('/a')), settled(request('/b'))])
  expect(outcomes.map(({ refusal }) => refusal?.kind)).toEqual([kind, kind])
  expect(sent.filter(({ url }) => url.pathname === '/auth/oauth/token')).toHaveLength(1)
  expect(storage.get('token')).toBe(token)
  expect(navigation.pages().filter(({ path }) => path === LOGIN)).toHaveLength(login)
})

test('the failure panel goes when calls work again', async () => {
  answers = [null]
  coverFirstLoad(0)
  await settled(request('/a', {}, { covers: true }))
  expect(useScreen().timeoutShow).toBe(true)
  answers = [good]
  // Even a quiet call takes the panel away: request() does so at any accepted answer with status
  // 200, before it looks at the code.
  await settled(request('/a', {}, { quiet: true }))
  expect(useScreen().timeoutShow).toBe(false)
})

test('a phone without a network says so at once, and takes it back when a later try works', async () => {
  // Offline for a single reading; later ones get the real value.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  answers = [null, good]
  coverFirstLoad(0)
  const call = request('/a', {}, { covers: true })
  // The pause before the second attempt is 800 ms, so after 10 ms the panel can only come from the
  // first.
  await vi.advanceTimersByTimeAsync(10)
  expect(useScreen().timeoutShow).toBe(true)
  expect((await settled(call)).refusal).toBeUndefined()
  expect(useScreen().timeoutShow).toBe(false)
})

// Null counts as an empty list because `reads` calls `items` a list. A missing field is undefined,
// which stands for nothing, so the call rejects although its code is 200.
test.each([
  ['its list', { items: [] }, { data: { items: [] } }],
  ['null for an empty one', { items: null }, { data: { items: [] } }],
  ['nothing in its place', {}, { refusal: { kind: 'unanswered', isQuiet: false } }],
  ['no record', null, { refusal: { kind: 'unanswered', isQuiet: false } }],
])('an answer that nobody can do without its list, with %s; its path holds a parameter', async (_, data, outcome) => {
  answers = [[200, { code: 200, msg: '操作成功', data }]]
  const getCard = endpoint<{ items: string[] } | null>('GET', '/card/:id', { needed: 'items', reads: { items: 'list' } })
  expect(await settled(getCard({ id: '1/2' }))).toMatchObject(outcome)
  // The slash within the id is encoded, or it would split the path into one more segment.
  expect(sent[0]!.url.pathname).toBe('/card/1%2F2')
})

// Unlike the school service, the shop has no "gone": its code 404 is a plain refusal. A code 500
// refuses only if it comes with words other than "系统异常".
test.each<[string, Answer, unknown]>([
  ['its own words', [200, { code: 500, msg: '余额不足' }], { kind: 'refused', text: '余额不足', isQuiet: false }],
  ['what it doesn’t have', [200, { code: 404, msg: '商品已下架' }], { kind: 'refused', text: '商品已下架' }],
  ['ours', [200, { code: 403 }], { kind: 'refused', text: '没有相关权限' }],
  ['its trouble, which refuses nothing', [200, { code: 500, msg: '系统异常' }], { kind: 'unanswered', text: '系统异常' }],
  ['ours for anything else', [200, 'no json'], { kind: 'unanswered', text: '系统错误' }],
  ['no answer', null, { kind: 'unanswered', text: '请求失败', isQuiet: false }],
  ['the login, when that has lapsed', [200, { code: 410001 }], { kind: 'login', isQuiet: true }],
])('the shop service rejects with %s', async (_, answer, refusal) => {
  answers = [answer]
  expect(await settled(requestShop.get('user'))).toMatchObject({ refusal })
})

test('the shop service looks at the code alone', async () => {
  // request() would take status 500 for trouble and try again; here code 200 is enough.
  answers = [[500, { code: 200, data: 7 }]]
  expect(await settled(requestShop.post('order', { a: 1 }))).toEqual({ data: 7 })
  expect(sent[0]).toMatchObject({ method: 'POST', body: '{"a":1}' })
})
