/*
 * Checks when an answer fit for a stranger is believed. A stubbed fetch plays both the token
 * service and the school: a course comes back as owned only under the renewed token. Each case
 * sets what is said of the old token and of its renewal, then compares the outcome.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, storage } from '@/runtime'
import { getCourseInfo } from '@/services/course/course-info'
import { outcomeOf } from './refusals'

const OWNED = { courseId: 1, useStatus: 2 }
const FOR_STRANGERS = { courseId: 1, useStatus: 0 }

/** What the token service says of the member's token, and of a renewal. */
let isActive: boolean | undefined
let renewal: object | null

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  storage.set('token', 'old')
  storage.set('refresh_token', 'old')
  vi.stubGlobal('fetch', async (url: string, { headers }: { headers: Headers }) => {
    // Undefined becomes a network error, so nothing is learnt of the token and the first answer
    // stands.
    if (url.includes('check_token')) return isActive === undefined ? Response.error() : Response.json({ active: isActive })
    if (url.includes('oauth/token')) return Response.json(renewal)
    return Response.json({ code: 200, data: headers.get('authorization') === 'Bearer new' ? OWNED : FOR_STRANGERS })
  })
})

test.each([
  ['renewed', false, { access_token: 'new', refresh_token: 'new' }, { data: { useStatus: 2 } }],
  ['ended', false, { code: 500, msg: '登录已过期' }, { refusal: { kind: 'login', isQuiet: true } }],
  ['neither renewed nor ended', false, null, { refusal: { kind: 'unanswered' } }],
  ['still good', true, {}, { data: { useStatus: 0 } }],
  ['not to be asked about', undefined, {}, { data: { useStatus: 0 } }],
])('that a course isn’t owned counts only for a session that is good: %s', async (_, active, answer, expected) => {
  isActive = active
  renewal = answer
  // The call is quiet, and the ended session must hand that on as isQuiet in its refusal.
  expect(await outcomeOf(getCourseInfo({ courseId: 1 }, { quiet: true }))).toMatchObject(expected)
})
