/*
 * Checks through `getKnowledge` which address a subject's call goes to and whether it carries the
 * specialty's version id; the mocked `endpoint` records calls instead of sending them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useLearner } from '@/store/learner'
import type { ZkSpecialty } from '@/store/records'
import { getKnowledge } from './knowledge'

/**
 * `vi.mock` is moved above the imports, so the list its factory writes to has to be hoisted, too.
 */
const sent = vi.hoisted(() => [] as [path: string, params: object][])

vi.mock('@/calls/request', () => ({
  endpoint: (_method: string, path: string) => async (params: object) => sent.push([path.replace('/api-pro/exam/know/', ''), params]),
}))

const children = [{ value: 5, label: '写作', subjectVersionId: 905 }]
const specialty: ZkSpecialty = { value: 51, label: '法学', majorId: 51, majorName: '法学', specialtyId: 8051, ancestors: '0,1,43', children }

test.each([
  ['a subject of the learner’s specialty', true, '5', 'zk/getKnowList', { subjectVersionId: 905, subjectId: '5' }],
  ['a subject of a package for another exam', true, '11011', 'getKnowList', { subjectId: '11011' }],
  ['a subject beside a specialty that is no longer theirs', false, '5', 'getKnowList', { subjectId: '5' }],
])('%s', async (_, isZk, subjectId, path, params) => {
  setActivePinia(createPinia())
  // Without `isZk` the second exam is chosen last: subject 5 would match the first one's child,
  // yet no version may be sent.
  for (const exam of [specialty, { value: 12, label: '初级会计' }].slice(0, isZk ? 1 : 2)) useLearner().choose(exam)
  await getKnowledge({ subjectId })
  expect(sent.at(-1)).toEqual([path, params])
})
