import { beforeEach, expect, test, vi } from 'vitest'
import type { KnowledgeNode } from './knowledge'
import { nextPoint } from './next-point'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/runtime', () => ({ toast }))
beforeEach(() => void toast.mockClear())

/** Each node with those below it; what has none can't be opened. */
const below: Record<string, string[]> = { '': ['1', '2', '3', '4'], 1: ['11', '12', '13'], 11: ['111', '112'], 12: ['121'], 2: ['21'], 21: ['211'], 4: ['41'] }
const nodes = (ids = ''): KnowledgeNode[] => (below[ids] ?? []).map((id) => ({ id }) as KnowledgeNode)
/**
 * Without an id, as when `nextPoint` asks for the chapters, the default '' picks the top row of
 * the table.
 */
const level = (id: unknown = ''): never => ({ rows: nodes(String(id)), settled: () => undefined }) as never
const tree = { levelBelow: level, toggle: async ({ id }: KnowledgeNode) => nodes(String(id)) }

// Two ids stand for a whole section, three for a point: "1 11" therefore stops at "1 12", while "1
// 11 112" goes down to "1 12 121".
test.each([
  ['the next point of its section', '1 11 111', '1 11 112'],
  ['into the next section', '1 11 112', '1 12 121'],
  ['a section without points', '1 12 121', '1 13'],
  ['a whole section after another', '1 11', '1 12'],
  ['into the next chapter', '1 13', '2 21 211'],
  ['no further than an empty chapter', '2 21 211', undefined],
])('%s', async (_, from, to) => {
  const path = from.split(' ').map((id) => ({ id }) as KnowledgeNode)
  expect((await nextPoint(tree, path))?.map(({ id }) => id).join(' ')).toBe(to)
})

test('the last one is told so', async () => {
  expect(await nextPoint(tree, [{ id: '4' }, { id: '41' }] as KnowledgeNode[])).toBeUndefined()
  expect(toast).toHaveBeenCalledWith('已经是最后章节')
})
