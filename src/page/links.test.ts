import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, navigation } from '@/runtime'
import { useSession } from '@/store/session'
import { toPage } from './links'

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

test.each<[string, Learner, DOMStringMap, { open?: string; follow?: string; asksForVip?: boolean }]>([
  ['a guest has to sign in', {}, { page: DAILY }, { open: LOGIN }],
  ['a guest may follow some links', {}, { page: DAILY, allow: '1' }, { follow: DAILY }],
  ['a member follows any', { userId: 1 }, { page: DAILY }, { follow: DAILY }],
  ['a member without the benefit is offered the membership', { userId: 1, benefits: ['A100'] }, { page: DAILY, auth: 'B106' }, { asksForVip: true }],
  ['a member with the benefit comes in', { userId: 1, benefits: ['B106'] }, { page: DAILY, auth: 'B106' }, { follow: DAILY }],
  ['a link can be switched off', { userId: 1 }, { page: DAILY, nobind: '1' }, {}],
])('a tap on a link: %s', (_, { userId, benefits = [] }, dataset, { open, follow, asksForVip = false }) => {
  const moves = { open: vi.spyOn(navigation, 'open'), follow: vi.spyOn(navigation, 'follow') }
  for (const move of Object.values(moves)) move.mockResolvedValue(true)
  const session = useSession()
  if (userId) session.setUserInfo({ userId })
  session.setExamAuthInfo({ benefits: benefits.map((code) => ({ code })), finishTime: null, openVip: false })

  toPage({ currentTarget: { dataset } } as unknown as Event)
  expect(moves.open.mock.calls.map(([to]) => to)).toEqual(open ? [open] : [])
  expect(moves.follow.mock.calls.map(([to]) => to)).toEqual(follow ? [follow] : [])
  expect(session.isShowVip).toBe(asksForVip)
})
