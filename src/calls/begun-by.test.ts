/*
 * Checks what becomes of a member's call when the session changes before its answer arrives. Each
 * case starts a call as member 1, waits until it has reached the stubbed fetch, makes the change,
 * and only then lets the held answer through. The result and the tokens sent are compared, so that
 * a dropped answer and a repeated call can be told apart.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, messages, navigation, storage, type PageDefinition } from '@/runtime'
import { useSession } from '@/store/session'
import { isRefusal } from './refusals'
import { request } from './request'
import { requestShop } from './request-shop'
import { storeTokenSet } from './tokens'

const LOGIN = '/packages/shop/pages/users/login/index'
const page = (path: string, tab = false): PageDefinition => ({
  path, tab, title: '', buttons: [], component: async () => ({ default: {} }),
})

/** With which token the calls arrive; the first one is answered when the test says so. */
let tokens: (string | null)[]
let answer: (response: Response) => void

/**
 * The token defaults to the id; another one marks a second login of the same member.
 */
function signIn(userId: number, token = String(userId)): void {
  storeTokenSet({ access_token: token, refresh_token: token })
  useSession().setUserInfo({ userId })
}

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  history.replaceState(null, '', '/')
  installPages([page('/home', true), page(LOGIN)])
  navigation.start()
  messages.toast = null
  tokens = []
  const first = new Promise<Response>((resolve) => (answer = resolve))
  // A renewal is answered at once and not recorded. Of the calls to the services, the first hangs
  // on the promise and later ones get "again".
  vi.stubGlobal('fetch', (url: string, { headers }: RequestInit = {}) => {
    if (url.includes('oauth/token')) return Promise.resolve(Response.json({ access_token: 'renewed', refresh_token: 'renewed' }))
    if (!url.includes('/api-')) return Promise.reject(new TypeError())
    tokens.push((headers as Headers).get('authorization'))
    return tokens.length > 1 ? Promise.resolve(Response.json({ code: 200, data: 'again' })) : first
  })
  signIn(1)
})

const services: Record<string, () => Promise<unknown>> = {
  school: () => request('/api-pro/a', { method: 'POST' }).then(({ data }) => data),
  shop: () => requestShop.post('a'),
}

const changes: Record<string, () => void> = {
  'they are still there': () => undefined,
  'they have signed in anew': () => {
    // The member stays 1 while the token becomes "1 anew", so a repeat has to carry that one
    // instead of "renewed".
    useSession().leave()
    signIn(1, '1 anew')
  },
  'they have signed out': () => useSession().clearUserInfo(),
  'somebody else has signed in': () => {
    useSession().clearUserInfo()
    signIn(2)
  },
  'somebody else has signed in in another window': () => {
    // Written to the storage alone: this window's session still holds member 1, and the call has
    // to notice the difference.
    storage.set('token', '2')
    storage.set('userInfo', { userId: 2 })
  },
}

const answers = {
  good: () => Response.json({ code: 200, data: 'done' }),
  'that the token has ended': () => Response.json({ code: 401, msg: '请先登录' }, { status: 401 }),
}

test.each(
  Object.keys(services).flatMap((service) => [
    [service, 'good', 'they have signed in anew', 'done', ['1']],
    [service, 'good', 'they have signed out', 'dropped', ['1']],
    [service, 'good', 'somebody else has signed in', 'dropped', ['1']],
    [service, 'good', 'somebody else has signed in in another window', 'dropped', ['1']],
    [service, 'that the token has ended', 'they are still there', 'again', ['1', 'renewed']],
    [service, 'that the token has ended', 'they have signed in anew', 'again', ['1', '1 anew']],
    [service, 'that the token has ended', 'they have signed out', 'dropped', ['1']],
    [service, 'that the token has ended', 'somebody else has signed in', 'dropped', ['1']],
    [service, 'that the token has ended', 'somebody else has signed in in another window', 'dropped', ['1']],
  ] as const),
)('a member’s call to the %s hears %s when %s', async (service, heard, change, outcome, sent) => {
  // A refusal turns into its kind, such as "dropped"; any other error turns into false, which
  // matches no expected outcome.
  const reply = services[service]!().catch((reason: unknown) => isRefusal(reason) && reason.kind)
  // The call has to be out with token 1 first, or the change would come before it had begun.
  await vi.waitUntil(() => tokens.length)
  changes[change]!()
  answer(answers[heard]())
  expect(await reply).toBe(outcome)
  expect(tokens).toEqual(sent.map((token) => `Bearer ${token}`))
  // Whatever happened, the learner sees no toast and isn't sent to the login.
  expect([messages.toast, navigation.pages().some(({ path }) => path === LOGIN)]).toEqual([null, false])
})
