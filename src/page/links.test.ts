/*
 * Follows one link as different learners and checks which end it reaches: the login, the address
 * itself or the offer of membership. Both ways of navigating are replaced by spies, so the
 * addresses asked for are compared and no page opens. Each case starts with a new store and an
 * emptied localStorage, so no member is carried over.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, navigation } from '@/runtime'
import { useSession } from '@/store/session'
import { followLink, type Gates } from './links'

const LOGIN = '/packages/shop/pages/users/login/index'
const DAILY = '/packages/exam/everyDay/everyDay'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
})

interface Learner {
  userId?: number
  benefits?: string[]
}

test.each<[string, Learner, Gates, { open?: string; follow?: string; asksForVip?: boolean }]>([
  ['a guest has to sign in', {}, {}, { open: LOGIN }],
  ['a guest may follow some links', {}, { allow: true }, { follow: DAILY }],
  ['a member follows any', { userId: 1 }, {}, { follow: DAILY }],
  ['a member without the benefit is offered the membership', { userId: 1, benefits: ['A100'] }, { auth: 'B106' }, { asksForVip: true }],
  ['a member with the benefit comes in', { userId: 1, benefits: ['B106'] }, { auth: 'B106' }, { follow: DAILY }],
])('a tap on a link: %s', (_, { userId, benefits = [] }, gates, { open, follow, asksForVip = false }) => {
  const moves = { open: vi.spyOn(navigation, 'open'), follow: vi.spyOn(navigation, 'follow') }
  for (const move of Object.values(moves)) move.mockResolvedValue(true)
  const session = useSession()
  if (userId) session.setUserInfo({ userId })
  // With ['A100'] the session holds [{ code: 'A100' }]; no code equals 'B106', so `isShowVip` is
  // set and neither spy is called.
  session.setExamAuthInfo({ benefits: benefits.map((code) => ({ code })), finishTime: null, openVip: false })

  // Needs no waiting: followLink awaits nothing itself, so its choice is made by the time it
  // returns.
  void followLink(DAILY, gates)
  expect(moves.open.mock.calls.map(([to]) => to)).toEqual(open ? [open] : [])
  expect(moves.follow.mock.calls.map(([to]) => to)).toEqual(follow ? [follow] : [])
  expect(session.isShowVip).toBe(asksForVip)
})
