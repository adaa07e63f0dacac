/*
 * Checks which exam the learner store settles on when the school's majors, a member, a link and
 * the learner's own choices come in differing orders. A case is a list of named steps, run one
 * after the other without waiting; `told` takes the place of the service's confirmation. Steps
 * share state through Pinia and `localStorage`: a `restart` drops the first and keeps the second.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { installPages } from '@/runtime'
import type { Id } from '@/utils/ids'
import { useLearner } from './learner'
import type { FavorMajor, MajorCategory, UserInfo } from './records'
import { useSession } from './session'

const category = (code: string, ...majors: number[]): MajorCategory => ({
  code,
  value: code,
  label: code,
  children: majors.map((value) => ({ value, label: `专业${value}` })),
})
const ordinary = category('1', 12, 13)
/**
 * Years of public courses are in the tree but can't be an exam: with `years` before `ordinary`, a
 * guest still gets 12.
 */
const years = category('gx', 2026, 2027)
const selfStudy = category('zk', 8077, 8078)
const all = [ordinary, years, selfStudy]

/** In 湖南, and one in 湖北. */
const specialty = (majorId: number, province = 43): FavorMajor => ({
  value: majorId, label: `自考${majorId}`, majorId, majorName: `自考${majorId}`, specialtyId: 8000 + majorId, ancestors: `0,1,${province},5`,
})
/**
 * For `specialty(77)` the member's `majorId` is 77, though the store is expected to end at its
 * `specialtyId`, 8077. A bare number brings no `majorObject`, so 8077 alone can't be placed until
 * the intentions tell more.
 */
const member = (exam: FavorMajor | number | undefined, userId = 1): UserInfo =>
  typeof exam === 'object' ? { userId, majorId: exam.value, majorObject: exam } : { userId, majorId: exam }

/** Whatever can happen, in any order. */
const steps = {
  tree: (tree: MajorCategory[] = all) => useLearner().setMajorDicts(tree),
  member: (exam?: FavorMajor | number) => useSession().setUserInfo(member(exam)),
  link: (id: Id) => useLearner().followLink(id),
  choose: (exam: FavorMajor | number) => useLearner().choose(typeof exam === 'object' ? exam : { value: exam, label: '' }),
  /** The service has heard of the choice, if there was one to tell. */
  told: () => void (useLearner().untoldMajor && useLearner().followTold(useLearner().curMajor as FavorMajor)),
  intentions: (...majors: FavorMajor[]) => useLearner().setFavorMajors(majors),
  // Unlike `signOut`, it leaves a choice that the service hasn't heard of to the member's next
  // login.
  lapse: () => useSession().clearUserInfo({ hasLapsed: true }),
  signOut: () => useSession().clearUserInfo(),
  restart: () => setActivePinia(createPinia()),
}
/**
 * A union of tuples, one for each step with its own parameters, so a case with a wrong name or
 * argument fails the type check.
 */
type Step = { [Name in keyof typeof steps]: [Name, ...Parameters<(typeof steps)[Name]>] }[keyof typeof steps]

beforeEach(() => {
  // `restart` keeps the storage, so without this a case would begin with the exam of the one
  // before.
  localStorage.clear()
  installPages([])
  steps.restart()
})

// Each row ends with the expected id, null where no exam is chosen. Whether the service was told
// decides much: after `choose` 13, a login that brings 12 leaves 13 in place, but with `told` in
// between it leads to 12.
test.each<[string, Step[], Id | null]>([
  ['a guest begins with the first', [['tree']], 12],
  ['years are no majors', [['tree', [years, ordinary]]], 12],
  ['nothing but years: the learner chooses', [['tree', [years]]], null],
  ['self-study first: the learner chooses', [['tree', [selfStudy, ordinary]]], null],
  ['without majors nothing is decided', [['choose', 5], ['tree', []]], 5],
  ['an exam that isn’t taught at another school gives way', [['tree'], ['choose', 13], ['told'], ['tree', [category('1', 20, 21)]]], 20],
  ['and comes back where it is', [['tree'], ['choose', 13], ['intentions', { value: 13, label: '' }], ['tree', [category('1', 20, 21)]], ['tree']], 13],

  ['a member brings theirs', [['tree'], ['member', 13]], 13],
  ['theirs comes before the school’s majors', [['member', specialty(77)], ['tree']], 8077],
  ['and before a restart', [['member', specialty(77)], ['restart'], ['tree']], 8077],
  ['theirs isn’t taught here', [['tree'], ['member', 5]], 12],
  ['a specialty of theirs is known by its id alone', [['tree'], ['member', 8077]], 12],
  ['until their intentions tell more', [['tree'], ['member', 8077], ['intentions', specialty(77)]], 8077],
  ['they have chosen another one elsewhere', [['tree'], ['member', 12], ['member', specialty(77)]], 8077],
  ['they have gone back to the former one elsewhere', [['tree'], ['member', 12], ['choose', 13], ['told'], ['member', 12]], 12],
  ['nor does a newer one before the service has heard of it', [['tree'], ['member', 12], ['choose', 13], ['member', specialty(77)]], 13],
  ['also after a restart and another login', [['tree'], ['member', 12], ['choose', 13], ['restart'], ['lapse'], ['member', 12]], 13],

  ['a guest’s choice becomes the member’s', [['tree'], ['choose', 13], ['member']], 13],
  ['also over an older one of theirs', [['tree'], ['choose', 13], ['member', 12]], 13],
  ['unless there was none, and the school wouldn’t show them anything', [['tree', [selfStudy]], ['choose', specialty(78)], ['member', specialty(77)]], 8077],
  ['nor does the service hear of that before their own is known', [['tree', [selfStudy]], ['choose', specialty(78)], ['member', 8077], ['told'], ['intentions', specialty(77)]], 8077],
  ['but who has none of their own keeps it', [['tree', [selfStudy]], ['choose', specialty(78)], ['member']], 8078],
  ['a former member’s choice doesn’t', [['tree'], ['member', 12], ['choose', 13], ['signOut'], ['member', specialty(77)]], 8077],

  ['a link brings an exam', [['tree'], ['link', '13']], 13],
  ['before the school’s majors', [['link', '13'], ['tree']], 13],
  ['also when the app starts again meanwhile', [['link', '13'], ['restart'], ['tree']], 13],
  ['over what the member prepares for', [['member', specialty(77)], ['link', '13'], ['tree']], 13],
  ['until the next start', [['member', 12], ['tree'], ['link', '13'], ['restart'], ['member', specialty(77)]], 8077],
  ['until they choose', [['tree'], ['link', '13'], ['choose', 12], ['tree']], 12],
  ['it isn’t taught here', [['tree'], ['choose', 13], ['link', '5']], 13],
  ['it is a year of public courses', [['tree'], ['choose', 13], ['link', '2026']], 13],
  ['it is somebody else’s specialty', [['tree'], ['choose', 13], ['link', '8077'], ['tree']], 13],
  ['it is somebody else’s, and the member’s own is still to come', [['link', '8078'], ['member', specialty(77)], ['tree']], 8077],
  ['it is one of their own', [['tree'], ['intentions', specialty(77)], ['link', '8077']], 8077],
])('%s', (_, happening, current) => {
  for (const [name, ...given] of happening) (steps[name] as (...given: unknown[]) => void)(...given)
  const learner = useLearner()
  const isZk = Number(current) > 8000
  // `Number` makes a link's '13' equal to 13, and `|| null` covers an empty id. Specialties here
  // have ids above 8000, so the expected id also settles `isZk` and `specialtyId`.
  expect([Number(learner.curMajorId) || null, learner.isZk, learner.zkMajorData.specialtyId]).toEqual([current, isZk, isZk ? current : undefined])
  // Nothing is awaited after the last step, so the storage has to match the store at once.
  for (const key of ['curMajorId', 'isZk', 'zkMajorData'] as const) expect(JSON.parse(localStorage[key])).toEqual(learner[key])
})

test('one specialty in two provinces is two exams', () => {
  // Both have `specialtyId` 8077; they differ in `majorId` and in the third part of `ancestors`,
  // 43 or 42.
  const [hunan, hubei] = [specialty(77), { ...specialty(78, 42), specialtyId: 8077 }]
  steps.tree()
  steps.choose(hunan)
  // Untold, this choice would win over the exam that `member` brings below.
  steps.told()
  expect(useLearner().province).toBe('43')
  useLearner().describe({ ...hunan, children: [] })
  steps.tree()
  expect(useLearner().zkMajorData.children).toEqual([])
  steps.member(hubei)
  expect(useLearner().province).toBe('42')
  // A description of the former exam that comes late: the id is the same, but it mustn't bring
  // province 43 back.
  useLearner().describe({ ...hunan, children: [] })
  expect(useLearner().province).toBe('42')
})

test('a specialty that the service names by its id and name alone stays what the phone knows of it', () => {
  steps.tree()
  steps.member(specialty(77))
  const named = (value: number): FavorMajor => ({ value, label: `自考${value}`, majorId: value, majorName: `自考${value}`, memberId: 1 })
  // 77 matches the member's own exam, so `specialtyId` and `ancestors` stay and `memberId` is
  // added. The phone knows nothing more of 78, which is kept as it came.
  steps.intentions(named(77), named(78))
  expect(useLearner().favorMajors).toEqual([{ ...specialty(77), memberId: 1 }, named(78)])
})
