/*
 * Follows links through `arrive`: who is signed in afterwards, at which school, and what is left
 * of the link. The app starts at school 1184, and the stubbed `fetch` tells whose the link's token
 * is. Where a question is expected, the test waits for the modal, reads it and answers it, since
 * `arrive` can't go on before that.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, messages, storage } from '@/runtime'
import { keepAnswer } from '@/services/question/kept-answers'
import type { Found } from '@/services/school/school'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { arrive } from './arrival'

/**
 * What `arrive` hands back once the token is used up or worthless; `link` itself comes back while
 * nobody could tell whose it is.
 */
const rest = { curMajorId: '5', spread: '7' }
const link = { token: 'link', ...rest }
const other: Found = { orgDeptId: 900, orgConfig: { school_name: '远航' } }

/** What the shop says to the link's token. */
let member: object | undefined

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  messages.modals = []
  const school = useSchool()
  school.setOrgDeptId(1184)
  school.setLockOrgId(1184)
  // Only the question whose token it is gets an answer. Other calls stay pending, so nothing they
  // would bring can change a case. Without a `member` the answer is a network error.
  vi.stubGlobal('fetch', async (url: string, { headers }: { headers: Headers }) => {
    if (!url.endsWith('/front/user') || headers.get('authorization') !== 'Bearer link') return new Promise(() => undefined)
    return member ? Response.json(member) : Response.error()
  })
})

const ofMember = (userId: number, orgDeptId = 1184) => ({ code: '200', data: { userId, orgDeptId, nickname: `学员${userId}` } })

interface Outcome {
  /** Of the link. */
  left: object
  /**
   * Empty: nobody is signed in, which is also so after a login has lapsed.
   */
  uid: number | ''
  school?: number
  /** What the question names. */
  asked?: string[]
}

/** Of 900, which it names beside itself. */
const branch = (childOrgId: number): Found => ({ orgDeptId: 900, childOrgId, orgConfig: { school_name: `分校${childOrgId}` } })

// School 901 is served, under its head 900. The link of 902 differs from it, so the member is
// asked, signed out, and 901 is kept as the former school. The link of 901 matches by
// `childOrgId`, although both name 900, so nobody is asked and the login stays.
test.each([['another branch of theirs', 902, '分校902'], ['their own', 901, undefined]])('a member follows the link of %s', async (_, id, asked) => {
  const school = useSchool()
  school.setOrgDeptId(900)
  school.setChildOrgId(901)
  useSession().setUserInfo({ userId: 1 })
  useSchool().setSettingsOf(901)
  school.setOrgInfo({ school_name: '分校901' })
  const arrived = arrive({ orgDeptId: String(id) }, branch(id))
  if (asked) {
    const question = await vi.waitUntil(() => messages.modals[0])
    expect(question.content).toContain(asked)
    question.answer(true)
  }
  await arrived
  expect([school.served, useSession().isLogin, school.formerSchool]).toEqual([id, !asked, asked && { id: 901, name: '分校901' }])
})

// The codes decide what becomes of a token: 410000 says that it is over, so it is dropped and
// `rest` is left; 500 says nothing about it, so the whole `link` waits. A school that is `refused`
// is a text and not a record, so it is passed over and the token still counts.
test.each<[string, { signedIn?: number; hasLapsed?: true; answered?: true; brings?: Found; says?: object; agrees?: boolean } & Outcome]>([
  ['a guest is signed in', { says: ofMember(2), left: rest, uid: 2 }],
  ['a guest goes to its school, and is signed in there', { brings: other, says: ofMember(2, 900), left: rest, uid: 2, school: 900 }],
  ['of a school that nobody has waited for nothing is left', { brings: undefined, says: ofMember(2), left: {}, uid: '' }],
  ['a school that doesn’t exist is forgotten', { brings: 'refused', says: ofMember(2), left: rest, uid: 2 }],
  ['without an answer its token waits, at its school', { brings: other, left: link, uid: '', school: 900 }],
  ['a shop in trouble says nothing of a token', { says: { code: 500 }, left: link, uid: '' }],
  ['a token that has ended signs nobody out', { signedIn: 1, says: { code: 410000 }, left: rest, uid: 1 }],
  ['a member of another school isn’t signed in', { signedIn: 1, says: ofMember(2, 900), left: rest, uid: 1 }],
  ['who is signed in already isn’t asked', { signedIn: 1, says: ofMember(1), left: rest, uid: 1 }],
  ['who agrees gives way', { signedIn: 1, says: ofMember(2), agrees: true, left: rest, uid: 2, asked: ['学员2', '学员1'] }],
  ['who declines takes nothing of it', { signedIn: 1, says: ofMember(2), left: {}, uid: 1, asked: ['学员2', '学员1'] }],
  ['who has answers on the phone hears of them first', { signedIn: 1, answered: true, says: ofMember(2), left: {}, uid: 1, asked: ['学员1', '还有1题答案没有提交'] }],
  ['who agrees after their login has lapsed gives way', { signedIn: 1, hasLapsed: true, says: ofMember(2), agrees: true, left: rest, uid: 2, asked: ['学员2', '已过期'] }],
  ['whose login has lapsed is asked and may decline', { signedIn: 1, hasLapsed: true, says: ofMember(2), left: {}, uid: '', asked: ['学员2', '已过期'] }],
  ['whose login has lapsed is asked before they leave their school', { signedIn: 1, hasLapsed: true, brings: other, says: ofMember(2, 900), left: {}, uid: '', asked: ['远航'] }],
  ['a lapsed login is renewed by its own member’s link', { signedIn: 1, hasLapsed: true, says: ofMember(1), left: rest, uid: 1 }],
  ['who is at that school already stays signed in', { signedIn: 1, brings: { ...other, orgDeptId: 1184 }, says: ofMember(1), left: rest, uid: 1 }],
  ['one question is enough for a school and a member', { signedIn: 1, brings: other, says: ofMember(2, 900), agrees: true, left: rest, uid: 2, school: 900, asked: ['远航'] }],
])('a link: %s', async (_, given) => {
  const { signedIn, hasLapsed, answered, says, agrees = false, left, uid, school = 1184, asked } = given
  member = says
  if (signedIn) useSession().setUserInfo({ userId: signedIn, nickname: `学员${signedIn}` })
  // It takes the `uid` but leaves the `studentId`, by which `arrive` still asks before it replaces
  // this member.
  if (hasLapsed) useSession().clearUserInfo({ hasLapsed })
  useSchool().setSettingsOf(1184)
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(!answered)
  if (answered) keepAnswer({ answerId: 5 }, { questionId: 6, answer: ['A'] }, 7)
  // The key counts, not its value: `brings: undefined` still names school 900 in the link, as one
  // that didn't come in time. Rows without the key have a link with a token only.
  const arrived = arrive({ ...('brings' in given && { orgDeptId: '900' }), ...link }, given.brings)
  if (asked) {
    // The question comes only after the member and any unsent answers have been looked up.
    const question = await vi.waitUntil(() => messages.modals[0])
    for (const name of asked) expect(question.content).toContain(name)
    question.answer(agrees)
  }
  expect(await arrived).toEqual(left)
  // No second question has followed: agreeing to the school signs the former member out, and a
  // guest is replaced without being asked.
  expect(messages.modals).toEqual([])
  // The link's token is stored only where it signed somebody in: 2 in place of 1, or 1 anew after
  // a lapse. Where 1 simply stays signed in, no token was stored at all.
  expect([useSession().uid, Number(useSchool().orgDeptId), storage.get('token') || '']).toEqual([uid, school, uid && (hasLapsed || uid !== signedIn) ? 'link' : ''])
})
