/*
 * Opens the knowledge tree on a test page, with a small made-up service in place of
 * `getKnowledge`. The service builds its rows from `answered` and `lastId` at each call, so a test
 * changes these, loads again and sees what the tree takes over. Covered are which levels are asked
 * again, the unfolding at the start, failed and overtaken calls, and the change of subject.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { openPage } from '@/testing'
import { pause } from '@/utils/time'
import type { KnowledgeNode } from './knowledge'
import { useKnowledgeTree, type KnowledgeTree } from './knowledge-tree'

/**
 * The mock's factory is moved above the imports, so the function it uses has to be hoisted as
 * well.
 */
const getKnowledge = vi.hoisted(() => vi.fn())
vi.mock('./knowledge', () => ({ getKnowledge }))

/** What the service holds: how much of each node is answered, and where the mark stands. */
let answered: Record<string, number>
let lastId = ''

/**
 * An id spells its own way: 211 lies below 21, which lies below 2. Three digits make a point with
 * nothing below it, and the counts of points add up in all nodes above them.
 */
const node = (id: string): KnowledgeNode => ({
  id,
  knowledgeName: id,
  knowLevel: id.length,
  child: id.length < 3 ? 1 : 0,
  questionNum: 9,
  answerNum: Object.entries(answered).reduce((sum, [point, count]) => sum + (point.startsWith(id) ? count : 0), 0),
  rightNum: 0,
  isLastAnswer: id === lastId,
})
const answer = async ({ knowledgeId = '' }: { knowledgeId?: string }) => ['1', '2'].map((digit) => node(knowledgeId + digit))

beforeEach(() => {
  answered = { 111: 3, 211: 1 }
  lastId = '111'
  getKnowledge.mockReset().mockImplementation(answer)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const subjectId = ref(7)
const openTree = (): KnowledgeTree => openPage(() => useKnowledgeTree(() => ({ subjectId: subjectId.value }))).result
/**
 * For a chapter the sliced id is empty and has to become undefined, which stands for the top
 * level.
 */
const find = (tree: KnowledgeTree, id: string): KnowledgeNode | undefined =>
  tree.levelBelow(id.slice(0, -1) || undefined)?.rows.find((row) => row.id === id)

async function openAll(tree: KnowledgeTree): Promise<void> {
  await vi.waitFor(() => expect(find(tree, '1')).toBeDefined())
  // Parents come first, since a row can be found only once the level that holds it has loaded.
  for (const id of ['1', '11', '2', '21', '22']) await tree.toggle(find(tree, id)!)
}

it('takes over what has been answered and moves the mark, without asking for all that is open', async () => {
  const tree = openTree()
  await openAll(tree)
  answered['211'] = 4
  lastId = '211'
  getKnowledge.mockClear()
  tree.load()
  await vi.waitFor(() => expect(find(tree, '211')).toMatchObject({ answerNum: 4, isLastAnswer: true }))
  expect([find(tree, '2')!.answerNum, find(tree, '21')!.answerNum, find(tree, '111')!.isLastAnswer]).toEqual([4, 4, false])
  // Only changed rows lead further down: 2 and 21 go from 1 to 4, while 22 stays the same. Level
  // 11 is asked because it held the old mark.
  expect(getKnowledge.mock.calls.map(([{ knowledgeId }]) => knowledgeId)).not.toContain('22')
  expect(['1', '11', '2', '21', '22'].every((id) => tree.isOpen(find(tree, id)!))).toBe(true)
})

// The patience of 1000 ms starts when the chapters are there. Two more levels take 400 ms in the
// first case and 1800 ms in the second.
it.each([
  [200, true],
  [900, false],
])('shows once the way to the last point is there, or stays folded: %i ms for each level', async (ms, isOpen) => {
  vi.useFakeTimers()
  getKnowledge.mockImplementation(async (asked) => {
    await pause(ms)
    // Marks the chapter and the section too, as the search for the last point goes down from one
    // marked row to the next.
    return (await answer(asked)).map((row) => ({ ...row, isLastAnswer: lastId.startsWith(String(row.id)) }))
  })
  const tree = openTree()
  await vi.waitFor(() => expect(tree.isSettled).toBe(true), 5000)
  expect(['1', '11'].map((id) => tree.isOpen(node(id)))).toEqual([isOpen, isOpen])
  await vi.advanceTimersByTimeAsync(5000)
  expect([tree.isOpen(node('1')), tree.lastId]).toEqual([isOpen, isOpen ? '111' : undefined])
})

it('keeps what is there when it is asked again in vain, and lets the newest answer win', async () => {
  const tree = openTree()
  await openAll(tree)
  // The chapters are the first that `load` asks for, so the single refusal falls to them.
  getKnowledge.mockRejectedValueOnce('系统繁忙')
  tree.load()
  await tree.levelBelow()!.settled()
  expect(find(tree, '1')!.answerNum).toBe(3)

  let answerLate!: (reply: unknown) => void
  const late = new Promise((resolve) => (answerLate = resolve))
  getKnowledge.mockReturnValueOnce(late)
  // Built before the count changes, so chapter 1 carries 3 here and would show if the late reply
  // won.
  const old = await answer({})
  tree.load()
  answered['111'] = 5
  tree.load()
  await vi.waitFor(() => expect(find(tree, '1')!.answerNum).toBe(5))
  answerLate(old)
  await late
  expect(find(tree, '1')!.answerNum).toBe(5)
})

it('says when a level has failed, asks again at the next tap, and begins anew for another subject', async () => {
  const tree = openTree()
  await vi.waitFor(() => expect(find(tree, '1')).toBeDefined())
  getKnowledge.mockRejectedValueOnce('系统繁忙')
  const chapter = find(tree, '1')!
  await tree.toggle(chapter)
  expect(tree.levelBelow('1')!.state).toBe('failed')
  // This tap folds the node and still loads its level, as that isn't done; the third tap unfolds
  // it again.
  await tree.toggle(chapter)
  expect(tree.levelBelow('1')!.state).toBe('done')
  await tree.toggle(chapter)
  expect(tree.isOpen(chapter)).toBe(true)

  subjectId.value = 8
  await vi.waitFor(() => expect(getKnowledge).toHaveBeenLastCalledWith({ subjectId: 8 }, expect.anything()))
  expect(tree.isOpen(chapter)).toBe(false)
})
