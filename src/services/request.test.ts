/*
 * Runs `request` and `requestShop` over a stubbed `fetch`, so that retries, headers, overlay,
 * messages and signing out are checked together. Tests queue `answers`, fill `storage` and let
 * fake time pass, then look at `sent` and at the state of the screen. `beforeEach` clears storage,
 * stores and `sent` but not `answers`, so a test that makes calls has to set its own.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installPages, messages, navigation, storage } from '@/runtime'
import { useScreen } from '@/store/screen'
import { callGate, sessionGate } from './gate'
import { request } from './request'
import { requestShop } from './request-shop'

/** What the service answers, in turn; the last answer goes on. null: no answer. */
type Answer = [status: number, body?: unknown] | null
let answers: Answer[] = []
const sent: { url: URL; headers: Headers; method: string; body: string }[] = []

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  vi.spyOn(navigation, 'open').mockResolvedValue(true)
  sent.length = 0
  vi.stubGlobal('fetch', (url: string, { headers, method, body }: RequestInit) => {
    sent.push({ url: new URL(url), headers: headers as Headers, method: method!, body: String(body) })
    // The last answer is never taken off, so one entry serves any number of attempts.
    const answer = answers.length > 1 ? answers.shift()! : answers[0]
    if (!answer) return Promise.reject(new TypeError('offline'))
    const [status, answered = {}] = answer
    return Promise.resolve(new Response(JSON.stringify(answered), { status }))
  })
})
afterEach(() => vi.useRealTimers())

/**
 * The pauses between attempts stand still under fake timers; awaiting the call without running
 * them first would hang.
 */
async function settled<Result>(call: Promise<Result>): Promise<Result> {
  await vi.runAllTimersAsync()
  return call
}

const good: Answer = [200, { code: 200, data: 1 }]

// The counts follow from the limit of five attempts: four 503s leave the fifth for the good
// answer, while a lone 500 or 404 is met five times. Status 200 ends the loop at once, whatever
// the `code`. No answer at all raises the panel instead of a message.
test.each<[string, Answer[], { calls: number; code: unknown; toast?: string; panel?: boolean }]>([
  ['a good answer', [good], { calls: 1, code: 200 }],
  ['a refusal', [[200, { code: 500, msg: '余额不足' }]], { calls: 1, code: 500, toast: '余额不足' }],
  ['a refusal without words', [[200, {}]], { calls: 1, code: undefined, toast: '接口异常' }],
  ['a server that recovers', [[503], [503], [503], [503], good], { calls: 5, code: 200 }],
  ['a server that doesn’t', [[500]], { calls: 5, code: 'fail', toast: '服务器内部错误：500|' }],
  ['a missing address', [[404]], { calls: 5, code: 'fail', toast: '请求状态码：404' }],
  ['no answer', [null], { calls: 5, code: 'fail', panel: true }],
])('the school service: %s', async (_, given, { calls, code, toast, panel = false }) => {
  answers = given
  let shown: string | undefined
  const call = request('/api-pro/a').then((reply) => {
    // Noted as the call resolves, before `settled` runs further timers that could take the message
    // away.
    shown = messages.toast?.text
    return reply
  })
  expect((await settled(call)).code).toBe(code)
  expect(sent).toHaveLength(calls)
  expect(shown).toBe(toast)
  expect(useScreen().timeoutShow).toBe(panel)
  expect(useScreen().loadding).toMatchObject({ isLoadding: false, isLoaddingBg: false })
})

test('every call carries the stored school, major and token, and no missing value', async () => {
  answers = [good]
  storage.set('orgDeptId', 1184)
  storage.set('curMajorId', 5)
  storage.set('token', 'T')
  // The stored school 1184 replaces the given 7, but the given major 12 goes before the stored 5
  // as `specialtyId`. Null is dropped, while an empty text and 0 are sent.
  await settled(request('/a?x=1', { data: { orgDeptId: 7, majorId: 12, none: null, empty: '', zero: 0 } }))
  expect(Object.fromEntries(sent[0]!.url.searchParams)).toEqual({
    x: '1', orgDeptId: '1184', specialtyId: '12', majorId: '12', empty: '', zero: '0',
  })
  expect([...sent[0]!.headers]).toEqual([['authorization', 'Bearer T']])

  // Without a major of its own the call falls back to the stored 5. `noCheckAuth` swaps the token
  // for the default form headers.
  await settled(request('/a', { method: 'post' }, { noCheckAuth: true }))
  expect(Object.fromEntries(sent[1]!.headers)).toEqual({
    'content-type': 'application/x-www-form-urlencoded', multiporttype: '1', sitetype: '0',
  })
  expect(sent[1]!.body).toBe('orgDeptId=1184&specialtyId=5')
})

test('calls wait until the last of several loads has ended, and then raise no overlay', async () => {
  answers = [good]
  const ends: (() => void)[] = []
  // Both loads hold the gate at the same time; ending the first must not open it for the waiting
  // call.
  for (let load = 0; load < 2; load++) void callGate.during(() => new Promise<void>((resolve) => ends.push(resolve)))
  useScreen().setIsLoadding(false)
  const call = request('/a')
  ends[0]!()
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toHaveLength(0)
  ends[1]!()
  // Advancing by 0 ms lets the pending promises run without any pause passing.
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toHaveLength(1)
  expect(useScreen().loadding.isLoadding).toBe(false)
  await settled(call)
})

test('a burst of refused sessions signs out and opens the login page once', async () => {
  // Both calls meet this same 401, so each asks for the login page, yet it may open just once.
  answers = [[401, { code: 401 }]]
  storage.set('token', 'T')
  await settled(Promise.all([request('/a'), request('/b')]))
  expect(navigation.open).toHaveBeenCalledTimes(1)
  expect(storage.get('token')).toBeNull()
})

test('a chain of calls shows that it loads until its last answer; the cover of a first load goes with the first', async () => {
  const screen = useScreen()
  screen.showLoadingCustom()
  screen.hideLoadingCustom()
  // Raised again with no time in between, as by the next call of a chain: the lowering before it
  // must not take the overlay away.
  screen.showLoadingCustom()
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.loadding).toMatchObject({ isLoadding: true, isLoaddingBg: false })
  screen.hideLoadingCustom()
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.loadding.isLoadding).toBe(false)
})

test('a token refused while it is being renewed signs nobody out: the call goes out again', async () => {
  answers = [[401], good]
  storage.set('token', 'old')
  let renewed = (): void => {}
  void sessionGate.during(() => new Promise<void>((resolve) => (renewed = resolve)))
  const call = request('/a')
  // Time enough for the first attempt to be refused and to wait at `sessionGate`.
  await vi.advanceTimersByTimeAsync(2000)
  // Stored before the gate opens, since the repeated attempt reads the token as soon as it goes
  // on.
  storage.set('token', 'new')
  renewed()
  expect((await settled(call)).code).toBe(200)
  expect(sent.map(({ headers }) => headers.get('authorization'))).toEqual(['Bearer old', 'Bearer new'])
  expect(navigation.open).not.toHaveBeenCalled()
})

test.each<[string, Answer, unknown]>([
  ['its own words', [200, { code: 404, msg: '商品已下架' }], '商品已下架'],
  ['ours', [200, { code: 403 }], '没有相关权限'],
  ['ours for anything else', [200, 'no json'], '系统错误'],
  ['no answer', null, '请求失败'],
  ['the whole answer, when the login has lapsed', [200, { code: 410001 }], { code: 410001 }],
])('the shop service rejects with %s', async (_, answer, rejection) => {
  answers = [answer]
  // Caught at once, so the rejection isn't reported as unhandled while the timers run; wrapped, a
  // text and an object compare alike.
  await expect(settled(requestShop.get('user').catch((refusal: unknown) => ({ refusal })))).resolves.toEqual({ refusal: rejection })
})

test('the shop service looks at the code alone, and takes forms', async () => {
  // HTTP status 500 with `code` 200 still counts as success here, unlike in `request`.
  answers = [[500, { code: 200 }]]
  // Any fourth argument but null or undefined makes the call a form; its value isn't sent.
  await settled(requestShop.post('order', { a: 1 }, {}, 1))
  expect(sent[0]).toMatchObject({ method: 'POST', body: 'a=1' })
})
