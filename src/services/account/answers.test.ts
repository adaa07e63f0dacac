/*
 * Checks that the services read loosely typed answers into what the app expects: digits in texts,
 * nulls, and records where lists belong. Each test stubs `fetch` with a raw answer or hands one to
 * `applySchool`, then looks at what a call returns or at the stores. These are shared, so storage
 * and Pinia start afresh before each case.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { storeTokenSet } from '@/calls'
import { installPages, storage } from '@/runtime'
import { getFavorMajors } from '@/services/school/picked-intentions'
import { applySchool, findSchool, type SchoolAnswer } from '@/services/school/school'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { findAccountSchools } from './account'
import { getAgreementInfo, listed } from './agreements'
import { getCourseOrders } from './course-orders'
import { loginByCode } from './login'
import { reStudyText } from './re-study'
import { getMember, getUserInfo } from './session'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
})

test.each<[string, unknown, () => Promise<unknown>, unknown]>([
  ['a phone number that is a number', { userId: 1, phone: 13800001111 }, async () => (await getMember()).phone, '13800001111'],
  ['a flag that is the text of none', { userId: 1, subscribe: '0', vip: '1' }, async () => [(await getMember()).subscribe, (await getMember()).vip], [0, 1]],
  [
    'an application’s state in digits, beside what is no agreement', { agreementList: [null, { isReSign: '0', agreement: { status: '2' } }], contractList: null },
    async () => listed(await getAgreementInfo()).map(reStudyText), ['审核失败'],
  ],
  ['no orders', { data: null }, () => getCourseOrders({}, {}), []],
  ['a record where schools are expected', {}, () => findAccountSchools('luxing'), []],
  ['a school', { orgDeptId: 900, orgConfig: {} }, () => findSchool(900), { orgDeptId: 900, orgConfig: {} }],
  ['an intention that is none', [null, { majorId: 1101 }], () => getFavorMajors(), [{ majorId: 1101 }]],
])('answered is %s', async (_, data, ask, read) => {
  // Even the code is a text here. Each call gets a new `Response`, as a body can be read only once
  // and the row on flags asks twice.
  vi.stubGlobal('fetch', async () => Response.json({ code: '200', data }))
  expect(await ask()).toEqual(read)
})

test('a record that is nobody’s makes nobody a member', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ code: 200, data: null }))
  await getUserInfo()
  expect(useSession().isLogin).toBe(false)
})

test('a login in digits is known for what it is, and renewed in time', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ code: '10406', expires_in: '43200' }))
  const login = await loginByCode({ key: '', phone: '13800001111', code: '1234' })
  storeTokenSet(login)
  expect(login.code).toBe(10406)
  // What is stored is a moment, not a span: 43200 s are 43,200,000 ms, and less than that may be
  // left by now.
  expect(Number(storage.get('refresh_token_expires_in')) - Date.now()).toBeLessThan(43_200_000)
})

test('a school may have neither exams nor years of public courses', () => {
  const school = { orgConfig: {}, orgDeptId: 900, majors: null, zjAllYears: null } as unknown as SchoolAnswer
  applySchool(school)
  expect(useLearner().majorDicts).toEqual([])
  // An exam without `children` gets an empty list, so that whoever goes through them needs no
  // check.
  applySchool({ ...school, majors: [{ code: 'gx', value: 20, label: '公需课' }] })
  expect(useLearner().majorDicts).toMatchObject([{ label: '公需课', children: [] }])
})

// Review mode needs both: `isOrgShow` as the text "0", and the version 100, be it text or number.
// The number 0 doesn't count, nor does version 99.
test.each([['0', '100', 1], ['0', 100, 1], ['0', 99, 0], [0, '100', 0], ['1', '100', 0]])(
  'a school that says %j of the version %j: review mode %i',
  (isOrgShow, version, isAuditHide) => {
    applySchool({ orgConfig: { isOrgShow, version }, orgDeptId: 900 } as SchoolAnswer)
    expect(useSchool().isAuditHide).toBe(isAuditHide)
  },
)
