import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { installPages } from '@/runtime'
import { keepPicked } from '@/services/school/majors'
import type { Id } from '@/utils/ids'
import { useLearner } from './learner'
import type { MajorCategory, UserInfo } from './records'
import { useSession } from './session'

const category = (code: string, ...majors: number[]): MajorCategory => ({
  code,
  value: code,
  label: code,
  children: majors.map((value) => ({ value, label: `专业${value}` })),
})
const ordinary = category('1', 12, 13)
const years = category('gx', 2026, 2027)
const selfStudy = category('zk', 77)

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
})

test.each<[string, { tree: MajorCategory[]; current: number | string; after: number | null; isZk?: boolean; needsMajor?: boolean }]>([
  ['a major of the school stays, given as text', { tree: [ordinary, selfStudy], current: '13', after: 13 }],
  ['a specialty of the self-study exam stays', { tree: [ordinary, selfStudy], current: 77, after: 77, isZk: true }],
  ['an unknown one gives way to the first', { tree: [ordinary], current: 5, after: 12 }],
  ['years are no majors', { tree: [years, ordinary], current: '', after: 12 }],
  ['nothing but years: the learner chooses', { tree: [years], current: 5, after: null, needsMajor: true }],
  ['self-study first: the learner chooses', { tree: [selfStudy, ordinary], current: '', after: null, needsMajor: true }],
])('the school’s majors arrive: %s', (_, { tree, current, after, isZk = false, needsMajor = false }) => {
  const learner = useLearner()
  learner.setCurMajorId(current)
  learner.setMajorDicts(tree)
  expect(Number(learner.curMajorId) || null).toBe(after)
  expect(learner.isZk).toBe(isZk)
  if (!isZk) expect(learner.needsMajor).toBe(needsMajor)
})

test.each<[string, { link: string; specialty?: number; after: string | number; isZk?: boolean; needsMajor?: boolean }]>([
  ['a major of the school', { link: '13', after: '13' }],
  ['a major that isn’t taught here', { link: '5', after: 12 }],
  ['a year of public courses', { link: '2026', after: 12 }],
  ['the learner’s own specialty', { link: '77', specialty: 77, after: '77', isZk: true }],
  ['a specialty of which nothing else is known', { link: '77', specialty: 78, after: '77', isZk: true, needsMajor: true }],
])('a link brings %s', (_, { link, specialty, after, isZk = false, needsMajor = false }) => {
  const learner = useLearner()
  learner.setMajorDicts([ordinary, years, selfStudy])
  if (specialty) learner.setZkMajorData({ specialtyId: specialty, majorId: 7 })
  learner.followLink(link)
  expect(learner.curMajorId).toBe(after)
  expect(learner.isZk).toBe(isZk)
  expect(learner.needsMajor).toBe(needsMajor)
})

test('without majors nothing is decided', () => {
  const learner = useLearner()
  learner.setCurMajorId(5)
  learner.setMajorDicts([category('zk')])
  expect(learner.curMajorId).toBe(5)
})

test.each<[string, UserInfo, number | null, boolean]>([
  ['their major', { userId: 1, majorId: 13 }, 13, false],
  ['their specialty, over the major beside it', { userId: 1, majorId: 13, majorObject: { specialtyId: 77 } }, 77, true],
  ['the first, when theirs isn’t taught here', { userId: 1, majorId: 5 }, 12, false],
])('a member signs in, and current becomes %s', (_, member, majorId, isZk) => {
  const learner = useLearner()
  learner.setMajorDicts([ordinary, selfStudy])
  useSession().setUserInfo(member)
  expect(learner.curMajorId).toBe(majorId)
  expect(learner.isZk).toBe(isZk)
  expect(JSON.parse(localStorage.curMajorId)).toBe(majorId)
})

test('another member starts with their own intentions; what a guest has picked becomes theirs', () => {
  const learner = useLearner()
  const session = useSession()
  const picked = (): Id[] => learner.favorMajors.map(({ value }) => value)
  keepPicked([{ value: 12, label: '专业12' }])
  session.setUserInfo({ userId: 1 })
  expect(picked()).toEqual([12])
  session.clearUserInfo()
  session.setUserInfo({ userId: 1 })
  expect(picked()).toEqual([12])
  session.clearUserInfo()
  keepPicked([{ value: 13, label: '专业13' }, ...learner.favorMajors])
  expect(picked()).toEqual([13, 12])
  session.setUserInfo({ userId: 2 })
  expect(picked()).toEqual([13])
  session.clearUserInfo()
  session.setUserInfo({ userId: 3 })
  expect(picked()).toEqual([])
})

test('nothing of another member stays, but the same member’s record is completed', () => {
  const session = useSession()
  session.setUserInfo({ userId: 1, phonenumber: '13900000000', nickname: '林' })
  session.setUserInfo({ userId: '1', nickname: '林小满' })
  expect(session.userInfo).toMatchObject({ phonenumber: '13900000000', nickname: '林小满', isBind: true })
  session.setUserInfo({ userId: 2 })
  expect(session.userInfo).toEqual({ userId: 2, uid: 2, isBind: false })
})

test('a restart brings back what was kept, and an empty list of shortcuts stays empty', () => {
  useLearner().setCurSubjectIdInfo({ curMajorId: 12, curSubjectId: 1 })
  useLearner().setCurSubjectIdInfo({ curMajorId: '12', curSubjectId: 2 })
  useLearner().setIconList([])
  setActivePinia(createPinia())
  expect(useLearner().curSubjectIdInfo).toEqual([{ curMajorId: '12', curSubjectId: 2 }])
  expect(useLearner().iconList).toEqual([])
  expect(useLearner().curMajorName).toBe('请选择专业')
})
