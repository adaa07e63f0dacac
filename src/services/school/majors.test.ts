/*
 * Checks how intended majors are filtered, shown and saved, and how a change of the current major
 * loads its subjects. The two request builders are replaced by fakes: a call through them is noted
 * in `sent` under the last part of its path, and `answer.by` supplies its reply. The stores are
 * real and made anew for each test, so the assertions read what the code has left in them.
 * `answer.by` carries over from test to test, so one that reaches the service sets it first.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useLearner } from '@/store/learner'
import type { FavorMajor, MajorCategory } from '@/store/records'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { filterFavorMajors, intentionsIn, keepIntentions } from './intentions'
import { changeMajor } from './majors'
import { editIntentions, pickIntention } from './picked-intentions'

type Params = Record<string, unknown>

/**
 * `vi.mock` is lifted above the imports, so what its factory uses has to be lifted as well.
 */
const { answer, sent } = vi.hoisted(() => ({
  answer: { by: (_path: string, _params: Params): unknown => null },
  sent: [] as [path: string, params: Params][],
}))

vi.mock('@/calls/request', () => ({
  endpoint: (_method: string, path: string) => async (params: Params) => {
    sent.push([path.split('/').at(-1)!, params])
    return answer.by(path, params)
  },
  wholeCall: (_method: string, path: string) => async (params: Params) => {
    sent.push([path.split('/').at(-1)!, params])
    return { data: await answer.by(path, params) }
  },
}))

beforeEach(() => {
  localStorage.clear()
  // Emptied in place, because the fakes hold this very array.
  sent.length = 0
  setActivePinia(createPinia())
})

const major = (value: number): FavorMajor => ({ value, label: `专业${value}` })
/**
 * A specialty goes by two ids: `specialty(51)` has the value 51, but the specialtyId 8051, which
 * is how the self-study tree and `curMajorId` know it.
 */
const specialty = (majorId: number, province = 43): FavorMajor => {
  const majorName = `自考${majorId}`
  return { value: majorId, label: majorName, majorId, majorName, specialtyId: 8000 + majorId, ancestors: `0,1,${province},431,4311` }
}

const ordinary: MajorCategory = { code: 'jzgc', value: 11, label: '建筑工程', children: [major(1), major(2)] }
const selfStudy: MajorCategory = { code: 'zk', value: 19, label: '学历提升', children: [major(8051), major(8052)] }

// In the third case `major(51)` has the same value as `specialty(51)`, so 51 comes out once. In
// the last one 8051 is an id of the tree, not the value of a specialty, and is dropped.
test.each<[string, MajorCategory[], FavorMajor[], number[]]>([
  ['keeps all while the tree is unknown', [], [major(1), specialty(51)], [1, 51]],
  ['drops specialties where self-study isn’t taught', [ordinary], [specialty(51), major(1)], [1]],
  ['keeps each once, however many self-study categories there are', [selfStudy, ordinary, selfStudy], [specialty(51), major(1), major(51)], [51, 1]],
  ['drops a specialty that goes by its id in the tree', [selfStudy], [major(8051), specialty(52)], [52]],
])('%s', (_, tree, intentions, kept) => {
  expect(keepIntentions(intentions, tree).map(({ value }) => value)).toEqual(kept)
})

test('an empty major tree leaves the stored intentions alone', () => {
  const learner = useLearner()
  learner.setFavorMajors([specialty(51)])
  filterFavorMajors()
  expect(learner.favorMajors).toHaveLength(1)
  learner.setMajorDicts([ordinary])
  filterFavorMajors()
  expect(learner.favorMajors).toEqual([])
})

test('specialties show only in their province, and majors only at a school that teaches them', () => {
  // With province 43 and the ordinary tree, 9 falls out as not taught and 61 as lying in 44.
  // Without a province no specialty is left, and an empty tree rules out no major, so 9 stays.
  const all = [major(1), major(9), specialty(51), specialty(61, 44)]
  const shown = (province?: Id, majorDicts = [ordinary]) => intentionsIn(province, majorDicts, all).map(({ value }) => value)
  expect(shown(43)).toEqual([1, 51])
  expect(shown()).toEqual([1])
  expect(shown(undefined, [])).toEqual([1, 9])
})

test('a specialty that was left at once neither returns nor reaches the service', async () => {
  const learner = useLearner()
  useSession().setUserInfo({ userId: 7 })
  const held: Record<string, () => void> = {}
  answer.by = (path, { regionCategoryId, majorId }) => {
    // Rows are named after the id they were asked by: 科目52 comes from the specialty's own list,
    // 科目8052 from the member's settings.
    const rows = [{ subjectId: 1, subjectName: `科目${regionCategoryId ?? majorId}` }]
    if (!path.endsWith('getZkSubject')) return rows
    return new Promise((resolve) => (held[String(regionCategoryId)] = () => resolve(rows)))
  }

  const first = changeMajor(specialty(51))
  expect(learner.curMajor.label).toBe('自考51')
  // Not awaited in between: the queued report to the service starts only after both choices, so it
  // reads 52 and 51 is never sent.
  const second = changeMajor(specialty(52))
  held['52']!()
  await second
  // The reply for 51 comes last, when `curMajorId` is already 8052, and `getSubject` then stores
  // nothing of it.
  held['51']!()
  await first

  expect(learner.curMajorId).toBe(8052)
  expect(learner.zkMajorData).toMatchObject({ majorId: 52, children: [{ value: 1, label: '科目52' }] })
  expect(learner.curSubjectList).toMatchObject([{ label: '科目8052' }])
  expect(sent.filter(([path]) => path === 'choseMajor')).toEqual([['choseMajor', { userId: 7, majorId: 52 }]])
})

test('a major without subjects becomes the current one all the same', async () => {
  useSession().setUserInfo({ userId: 7 })
  answer.by = () => null
  await changeMajor(specialty(51))
  expect(useLearner().curSubjectList).toEqual([])
  expect(sent.map(([path]) => path)).toContain('choseMajor')
})

test('a guest is offered all subjects of the specialty', async () => {
  answer.by = () => [{ subjectId: '5', subjectName: '古代汉语' }]
  await changeMajor(specialty(51))
  expect(useLearner().curSubjectList).toMatchObject([{ value: '5', label: '古代汉语', isShow: 0 }])
  // Without a login neither the member's settings nor `choseMajor` are called.
  expect(sent.map(([path]) => path)).toEqual(['getZkSubject', 'menu'])
})

test('what was picked here waits beside the member’s own list until the service takes it', async () => {
  const learner = useLearner()
  learner.setMajorDicts([ordinary])
  // Picked as a guest. The school's tree has no 9, so it is not among the picks that are sent, and
  // the list loses it.
  pickIntention(major(9))
  pickIntention(major(2))
  useSession().setUserInfo({ userId: 7 })
  let isOpen = false
  answer.by = (path) => {
    if (path.endsWith('major/list')) return [{ majorId: 1, majorName: '专业1' }]
    if (!isOpen) throw '系统繁忙'
    return null
  }
  const shown = () => learner.favorMajors.map(({ value, isUntold }) => [value, Boolean(isUntold)])
  // Reading the list succeeds and saving fails. The merged list is kept before the save, so 2
  // stays, still marked as untold, for the next run to send.
  await expect(editIntentions(undefined, { quiet: true })).rejects.toBe('系统繁忙')
  expect(shown()).toEqual([[2, true], [1, false]])
  isOpen = true
  await editIntentions(undefined, { quiet: true })
  expect(shown()).toEqual([[2, false], [1, false]])
  expect(sent.at(-1)).toEqual(['choseMultIntentionMajor', { userId: 7, majorIds: [2, 1] }])
})
