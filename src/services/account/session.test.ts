/*
 * Plays out what happens when answers from the service arrive after the member has changed. A
 * stubbed `fetch` parks each request in `calls`, and a test settles it with `answer` once it has
 * signed somebody out or in, or made a choice. What then stands in storage and in the stores shows
 * whether the late answer was dropped or used.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, storage, tabStorage } from '@/runtime'
import { useDownloads } from '@/store/downloads'
import { globalData } from '@/store/global-data'
import { useLearner } from '@/store/learner'
import type { DownloadItem } from '@/store/records'
import { useSession } from '@/store/session'
import { startSession } from './login'
import { tellPromoters } from './promoter'
import { checkToken, followPromoter, getUserInfo } from './session'

/** Answers a call when the test says so, by the start of its path. */
const calls: { path: string; answer: (body: unknown) => void }[] = []

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  calls.length = 0
  // Every reply goes out with HTTP status 200, so a refusal is told only by the `code` in its
  // body.
  vi.stubGlobal('fetch', (url: string) =>
    new Promise((resolve) => calls.push({ path: new URL(url).pathname, answer: (body) => resolve(new Response(JSON.stringify(body))) })),
  )
})

async function answer(path: string, body: unknown): Promise<void> {
  // The request may start only after some awaits, so this waits for it. Taking it off the list
  // lets a later call to the same path get its own answer.
  const call = await vi.waitUntil(() => calls.find((open) => open.path === path))
  calls.splice(calls.indexOf(call), 1)
  call.answer(body)
}

test.each([
  ['renewed', { access_token: 'late', refresh_token: 'late', expires_in: 43200 }],
  ['refused', { code: 500, msg: '登录已过期' }],
])('who has signed out or in meanwhile isn’t touched by a session %s late', async (_, late) => {
  storage.set('token', 'old')
  storage.set('refresh_token', 'old')
  // The check reads the token `old` before its first wait, so the new tokens below are stored
  // while the renewal is under way.
  const checked = checkToken()
  useSession().clearUserInfo()
  storage.set('token', 'new')
  storage.set('refresh_token', 'new')
  await answer('/auth/oauth/token', late)
  // After a renewal the check also waits for the member's record, so `checked` needs this answer
  // to settle.
  await answer('/api-shop/front/user', { code: 500 })
  await checked
  expect(storage.get('token')).toBe('new')
})

test('a member’s record that comes after they have signed out signs nobody in', async () => {
  storage.set('token', 'old')
  const loaded = getUserInfo()
  // `getUserInfo` compares the token from before its request with the one stored afterwards, and
  // drops the record when they differ.
  useSession().clearUserInfo()
  await answer('/api-shop/front/user', { code: 200, data: { userId: 1 } })
  await loaded
  expect(useSession().isLogin).toBe(false)
})

test.each([
  ['before the service has heard of their choice', true, 13],
  ['since then', false, 12],
])('a member’s record that names another exam and was asked for %s', async (_, isEarly, current) => {
  const learner = useLearner()
  const children = [12, 13].map((value) => ({ value, label: `专业${value}` }))
  learner.setMajorDicts([{ code: '1', value: 1, label: '', children }])
  useSession().setUserInfo({ userId: 1, majorId: 12 })
  storage.set('token', 'new')
  // Asked before the choice, the record loses its `majorId` 12 in `getMember`, because
  // `memberExam` has changed meanwhile, and 13 stays. Asked afterwards, its 12 counts.
  const early = isEarly && getUserInfo()
  learner.choose(children[1]!)
  learner.followTold(children[1]!)
  const asked = early || getUserInfo()
  await answer('/api-shop/front/user', { code: 200, data: { userId: 1, majorId: 12 } })
  await asked
  expect(learner.curMajorId).toBe(current)
})

test('a member of a self-study specialty brings it along', async () => {
  const learner = useLearner()
  learner.setMajorDicts([{ code: 'zk', value: 19, label: '学历提升', children: [{ value: 8051, label: '法学' }] }])
  storage.set('token', 'new')
  void getUserInfo()
  // The dictionary lists this choice under 8051, the `specialtyId`, not under the `majorId` 51.
  const majorObject = { specialtyId: 8051, majorId: 51, majorName: '法学', ancestors: '0,1,43,431' }
  await answer('/api-shop/front/user', { code: 200, data: { userId: 1, majorObject } })
  await vi.waitFor(() => expect(learner.curMajor).toMatchObject({ specialtyId: 8051, label: '法学' }))
})

test.each([
  ['a sign-out', false, ''],
  ['a login that has lapsed', true, '何窈 430104199203041236'],
])('what a member has typed, after %s; a link that isn’t settled stays', (_, hasLapsed, left) => {
  useSession().setUserInfo({ userId: 5 })
  // The key carries the member's id, while `link` belongs to no member and outlives both ways of
  // leaving.
  tabStorage.set('draft:5:form', '何窈 430104199203041236')
  tabStorage.set('link', 'theirs')
  useSession().clearUserInfo({ hasLapsed })
  expect([tabStorage.get('draft:5:form'), tabStorage.get('link')]).toEqual([left, 'theirs'])
})

test.each([
  ['the same member', 5, 1],
  ['somebody else', 6, 0],
])('the queue of whose login has lapsed, once %s signs in', async (_, userId, left) => {
  const session = useSession()
  session.setUserInfo({ userId: 5 })
  useDownloads().setDownloadingArr([{ videoId: 1, downloadStatus: 0 } as DownloadItem])
  session.clearUserInfo({ hasLapsed: true })
  const started = startSession({ access_token: 'new', user_id: userId })
  // `startSession` waits for this record before it lets other calls through.
  await answer('/api-shop/front/user', { code: 200, data: { userId } })
  await started
  expect([session.uid, useDownloads().downloadingArr.length]).toEqual([userId, left])
})

test('the shop hears of a member’s promoter until it has answered, and of nobody else’s', async () => {
  useSession().setUserInfo({ userId: 1 })
  followPromoter('7')
  await answer('/api-shop/front/binding/spread', { code: 500 })
  expect([globalData.spread, storage.keys('promoters:')]).toEqual(['0', ['promoters:1:7']])
  // No answer is given between these two calls, so the first can only wait out the round that met
  // the 500; the second sends again.
  await tellPromoters()
  void tellPromoters()
  await answer('/api-shop/front/binding/spread', { code: 200 })
  await vi.waitFor(() => expect(storage.keys('promoters:')).toEqual([]))
})

test('who signs in in another window costs no promoter their member', async () => {
  useSession().setUserInfo({ userId: 1 })
  // `followPromoter` remembers the last pair of member and promoter beyond `beforeEach`, so a
  // repeated 7 for member 1 would send nothing.
  followPromoter('8')
  await vi.waitUntil(() => calls.length)
  // The 200 now arrives while member 2 is stored, so the entry kept for member 1 has to stay.
  storage.set('userInfo', { userId: 2 })
  await answer('/api-shop/front/binding/spread', { code: 200 })
  await tellPromoters()
  expect(storage.keys('promoters:')).toEqual(['promoters:1:8'])
})

test('what came with a member’s login or link isn’t the next one’s', async () => {
  const known = (): unknown[] => [storage.get('openId'), storage.get('unionId'), globalData.spread]
  // Nobody is signed in, so this only sets the spread, which the first login puts back to 0.
  followPromoter('7')
  // `startSession` stores only ids that a login names. The second names none, so the first
  // member's would show here if the switch didn't drop them.
  for (const [login, left] of [
    [{ user_id: 1, openId: 'one', data: { unionId: 'first' } }, ['one', 'first', '0']],
    [{ user_id: 2 }, ['', '', '0']],
  ] as const) {
    const started = startSession({ access_token: 'new', ...login })
    await answer('/api-shop/front/user', { code: 200, data: { userId: login.user_id } })
    await started
    expect(known()).toEqual(left)
  }
})
