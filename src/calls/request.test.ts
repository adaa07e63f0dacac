import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installPages, log, messages, navigation, storage, type PageDefinition } from '@/runtime'
import { coverFirstLoad, isCovered, isLoading } from '@/store/loading'
import { useScreen } from '@/store/screen'
import { change } from './change'
import { callGate } from './gate'
import { endpoint, request, type Flags } from './request'
import { requestShop } from './request-shop'
import { NO_ANSWER } from './server'

/** What the service answers, in turn; the last answer goes on. null: no answer. */
type Answer = [status: number, body?: unknown] | null
let answers: Answer[] = []
const sent: { url: URL; headers: Headers; method: string; body: string }[] = []

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  sent.length = 0
  vi.stubGlobal('fetch', (url: string, { headers, method, body }: RequestInit) => {
    sent.push({ url: new URL(url), headers: headers as Headers, method: method!, body: String(body) })
    const answer = answers.length > 1 ? answers.shift()! : answers[0]
    if (!answer) return Promise.reject(new TypeError('offline'))
    const [status, answered = {}] = answer
    return Promise.resolve(new Response(JSON.stringify(answered), { status }))
  })
})
afterEach(() => vi.useRealTimers())

async function settled<Result>(call: Promise<Result>): Promise<Result> {
  await vi.runAllTimersAsync()
  return call
}

const good: Answer = [200, { code: 200, data: 1 }]

test.each<[string, Answer[], { calls: number; code: unknown; toast?: string; panel?: boolean }]>([
  ['a good answer', [good], { calls: 1, code: 200 }],
  ['a good answer whose code is 0', [[200, { code: '0' }]], { calls: 1, code: 200 }],
  ['a refusal', [[200, { code: 500, msg: '余额不足' }]], { calls: 1, code: 500, toast: '余额不足' }],
  ['a refusal without words', [[200, {}]], { calls: 1, code: undefined, toast: '接口异常' }],
  ['a server that recovers', [[503], [503], [503], [503], good], { calls: 5, code: 200 }],
  ['a server that doesn’t', [[500]], { calls: 5, code: 'fail', toast: '服务器内部错误：500|' }],
  ['a missing address', [[404]], { calls: 5, code: 'fail', toast: '请求状态码：404' }],
  ['no answer', [null], { calls: 5, code: 'fail', panel: true }],
])('the school service: %s', async (_, given, { calls, code, toast, panel = false }) => {
  answers = given
  let shown: string | undefined
  coverFirstLoad(0)
  const call = request('/api-pro/a').then((reply) => {
    shown = messages.toast?.text
    return reply
  })
  expect((await settled(call)).code).toBe(code)
  expect(sent).toHaveLength(calls)
  expect(shown).toBe(toast)
  expect(useScreen().timeoutShow).toBe(panel)
  expect([isLoading(0), isCovered(0)]).toEqual([false, false])
})

test.each<[string, Answer, unknown]>([
  ['a refusal', [200, { code: 500, msg: '您已经标记过了' }], '您已经标记过了'],
  ['a refusal without words', [200, { code: 500 }], '接口异常'],
  ['no answer', null, NO_ANSWER],
  ['an answer that was cut off', [200, '{"code":2'], NO_ANSWER],
  ['a server in trouble', [503], NO_ANSWER],
  ['a lapsed login', [200, { code: 406, msg: '请重新登录' }], { code: 401 }],
])('what changes something goes out once, shows nothing by itself and rejects: %s', async (_, answer, refusal) => {
  answers = [answer]
  const call = change('POST', '/api-pro/a')({ id: 1 })
  await expect(Promise.all([call, vi.runAllTimersAsync()])).rejects.toEqual(refusal)
  expect(sent).toHaveLength(1)
  expect([messages.toast, useScreen().timeoutShow, isLoading(0)]).toEqual([null, false, false])
})

test('every call carries the stored school, major and token, and no missing value', async () => {
  answers = [good]
  storage.set('orgDeptId', 1184)
  storage.set('curMajorId', 5)
  storage.set('token', 'T')
  await settled(request('/a?x=1', { data: { orgDeptId: 7, majorId: 12, none: null, empty: '', zero: 0 } }))
  expect(Object.fromEntries(sent[0]!.url.searchParams)).toEqual({
    x: '1', orgDeptId: '1184', specialtyId: '12', majorId: '12', empty: '', zero: '0',
  })
  expect([...sent[0]!.headers]).toEqual([['authorization', 'Bearer T']])

  await settled(request('/a', { method: 'post' }, { noCheckAuth: true }))
  expect(Object.fromEntries(sent[1]!.headers)).toEqual({
    'content-type': 'application/x-www-form-urlencoded', multiporttype: '1', sitetype: '0',
  })
  expect(sent[1]!.body).toBe('orgDeptId=1184&specialtyId=5')
})

test('calls wait until the last of several loads has ended', async () => {
  answers = [good]
  const ends: (() => void)[] = []
  for (let load = 0; load < 2; load++) void callGate.during(() => new Promise<void>((resolve) => ends.push(resolve)))
  const call = request('/a')
  ends[0]!()
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toHaveLength(0)
  ends[1]!()
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toHaveLength(1)
  await settled(call)
})

const LOGIN = '/packages/shop/pages/users/login/index'
const page = (path: string, tab = false): PageDefinition => ({
  path, tab, title: '', buttons: [], component: async () => ({ default: {} }),
})

test.each<[string, Record<string, unknown>, Flags]>([
  ['of one that is private', { formJson: '{"id":"宋沅 430104199203041236 19900000022"}' }, { isPrivate: true }],
  ['of any other', { name: '宋沅', cardNumber: '430104199203041236', phonenumber: '19900000022' }, {}],
])('the log of a refused call tells nothing about a person: %s', async (_, data, flags) => {
  answers = [[200, { code: 500, msg: '身份证号不正确' }]]
  const logged = vi.spyOn(log, 'info').mockClear()
  await settled(request('/api-pro/a', { method: 'POST', data }, flags))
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
    const answer = isRenewal ? renewal : authorization === 'Bearer new' ? good : ([401, { code: 401 }] as Answer)
    return answer ? Promise.resolve(new Response(JSON.stringify(answer[1] ?? null), { status: answer[0] })) : Promise.reject(new TypeError())
  })
  storage.set('token', 'old')
  storage.set('refresh_token', 'R')
}

test.each<[string, Answer, { codes: unknown[]; token: unknown; login: number }]>([
  ['renewed once for all, the calls go out again', [200, { access_token: 'new', refresh_token: 'R2', expires_in: 1 }], { codes: [200, 200], token: 'new', login: 0 }],
  ['refused by the token service, the session ends and one login page opens', [200, { code: 500, msg: '已过期' }], { codes: [401, 401], token: null, login: 1 }],
  ['refused without a code, it ends as well', [400, { error: 'invalid_grant' }], { codes: [401, 401], token: null, login: 1 }],
  ['a token service in trouble ends no session', [503, { code: 500 }], { codes: ['fail', 'fail'], token: 'old', login: 0 }],
  ['nor does a gateway that answers for it', [200, '<h1>Hotel</h1>'], { codes: ['fail', 'fail'], token: 'old', login: 0 }],
  ['nor no answer', null, { codes: ['fail', 'fail'], token: 'old', login: 0 }],
])('a burst of calls with a lapsed token: %s', async (_, renewal, { codes, token, login }) => {
  playTokenService(renewal)
  history.replaceState(null, '', '/')
  installPages([page('/home', true), page(LOGIN)])
  navigation.start()
  const replies = await settled(Promise.all([request('/a'), request('/b')]))
  expect(replies.map(({ code }) => code)).toEqual(codes)
  expect(sent.filter(({ url }) => url.pathname === '/auth/oauth/token')).toHaveLength(1)
  expect(storage.get('token')).toBe(token)
  expect(navigation.pages().filter(({ path }) => path === LOGIN)).toHaveLength(login)
})

test('what nobody waits for fails quietly, and the failure panel goes when calls work again', async () => {
  answers = [null]
  await settled(request('/a', {}, { quiet: true }))
  expect(useScreen().timeoutShow).toBe(false)
  coverFirstLoad(0)
  await settled(request('/a'))
  expect(useScreen().timeoutShow).toBe(true)
  answers = [good]
  await settled(request('/a', {}, { quiet: true }))
  expect(useScreen().timeoutShow).toBe(false)
})

test('a phone without a network says so at once, and takes it back when a later try works', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  answers = [null, good]
  coverFirstLoad(0)
  const call = request('/a')
  await vi.advanceTimersByTimeAsync(10)
  expect(useScreen().timeoutShow).toBe(true)
  expect((await settled(call)).code).toBe(200)
  expect(useScreen().timeoutShow).toBe(false)
})

test.each([
  ['its list', { items: [] }, 200],
  ['null for an empty one', { items: null }, 200],
  ['nothing in its place', {}, 'fail'],
  ['no record', null, 'fail'],
])('an answer that nobody can do without its list, with %s; its path holds a parameter', async (_, data, code) => {
  answers = [[200, { code: 200, msg: '操作成功', data }]]
  const getCard = endpoint<{ items: string[] } | null>('GET', '/card/:id', { needed: 'items', reads: { items: 'list' } })
  expect((await settled(getCard({ id: '1/2' }))).code).toBe(code)
  expect(sent[0]!.url.pathname).toBe('/card/1%2F2')
})

test('what does something each time goes out once', async () => {
  answers = [null]
  expect((await settled(request('/sms', { method: 'POST' }, { once: true }))).code).toBe('fail')
  expect(sent).toHaveLength(1)
})

test.each<[string, Answer, unknown]>([
  ['its own words', [200, { code: 404, msg: '商品已下架' }], '商品已下架'],
  ['ours', [200, { code: 403 }], '没有相关权限'],
  ['ours for anything else', [200, 'no json'], '系统错误'],
  ['no answer', null, '请求失败'],
  ['the whole answer, when the login has lapsed', [200, { code: 410001 }], { code: 410001 }],
])('the shop service rejects with %s', async (_, answer, rejection) => {
  answers = [answer]
  await expect(settled(requestShop.get('user').catch((refusal: unknown) => ({ refusal })))).resolves.toEqual({ refusal: rejection })
})

test('the shop service looks at the code alone', async () => {
  answers = [[500, { code: 200 }]]
  await expect(settled(requestShop.post('order', { a: 1 }))).resolves.toMatchObject({ code: 200 })
  expect(sent[0]).toMatchObject({ method: 'POST', body: '{"a":1}' })
})
