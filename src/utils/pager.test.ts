/*
 * Drives the pager through a service whose answers the tests release by hand. `setUp` notes each
 * page number asked for and holds its promise open, so a test can look at the state between
 * question and answer, or answer out of order. Pages have two rows, so a single row ends the list.
 */
import { expect, test, vi } from 'vitest'
import { createPager, rowsOf, type Pager } from './pager'
import { pause } from './time'

/** A service whose answers come when the test says so, in any order. */
function setUp(): { pager: Pager<string>; asked: number[]; answer: (rows?: string, which?: number) => Promise<void> } {
  const asked: number[] = []
  // One resolver for each call, in the order of the calls; they stay here once used, so an index
  // always means the same call.
  const waiting: ((rows: string[] | undefined) => void)[] = []
  const pager = createPager<string>({
    pageSize: 2,
    load: ({ pageNum }) => {
      asked.push(pageNum)
      return new Promise((resolve) => waiting.push(resolve))
    },
  })
  // Each letter is a row: "ab" gives two. Without `rows` the page fails; without `which` the
  // newest call is answered.
  const answer = async (rows?: string, which = waiting.length - 1): Promise<void> => {
    waiting[which]!(rows === undefined ? undefined : Array.from(rows))
    // The timer fires after the pending promise steps, so the pager has taken in the rows before
    // the test looks.
    await pause(0)
  }
  return { pager, asked, answer }
}

test('page after page, one at a time, until one isn’t full', async () => {
  const { pager, asked, answer } = setUp()
  pager.attach()
  void pager.next()
  expect(asked).toEqual([1])
  await answer('ab')
  expect(pager).toMatchObject({ rows: ['a', 'b'], state: 'idle' })
  void pager.next()
  // Dropped, since the state is already "loading".
  void pager.next()
  await answer('c')
  expect(pager).toMatchObject({ rows: ['a', 'b', 'c'], state: 'end' })
  void pager.next()
  expect(asked).toEqual([1, 2])
})

test('a failed page keeps the rows and is asked for again', async () => {
  const { pager, asked, answer } = setUp()
  pager.attach()
  await answer('ab')
  void pager.next()
  await answer()
  expect(pager).toMatchObject({ rows: ['a', 'b'], state: 'failed' })
  // The failure left the count of pages at 1, so this asks for page 2 again.
  void pager.next()
  await answer('cd')
  expect(asked).toEqual([1, 2, 2])
  expect(pager.rows).toEqual(['a', 'b', 'c', 'd'])
})

test('a reset keeps the old rows until the new ones are there; what was asked before it is dropped', async () => {
  const { pager, asked, answer } = setUp()
  pager.attach()
  await answer('ab')
  void pager.next()
  void pager.reset()
  expect(pager.rows).toEqual(['a', 'b'])
  // Call 2 is the reset; call 1, for page 2, was overtaken by it and is answered last.
  await answer('xy', 2)
  await answer('cd', 1)
  expect(pager).toMatchObject({ rows: ['x', 'y'], state: 'idle' })
  void pager.next()
  expect(asked).toEqual([1, 2, 1, 2])
})

test('each new list control asks for page 1, unless the page has just done so', async () => {
  const { pager, asked, answer } = setUp()
  void pager.reset()
  await answer('ab')
  pager.attach()
  expect(asked).toEqual([1])
  // Detaching clears the mark that page 1 has been asked for, so the next attach asks again.
  pager.detach()
  pager.attach()
  expect(asked).toEqual([1, 1])
})

test('a call that throws is a failed page', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const pager = createPager({ load: () => Promise.reject(new Error('broken')) })
  await pager.reset()
  expect(pager.state).toBe('failed')
  expect(error).toHaveBeenCalledOnce()
})

// An empty list is an answer, whereas undefined is what the pager takes for a failed page.
test.each([
  [{ code: 200, rows: ['a'] }, ['a']],
  [{ code: 200, rows: null }, []],
  [{ code: 500, rows: ['a'] }, undefined],
  [{}, undefined],
] as const)('of %o the rows are %o', (reply, rows) => {
  expect(rowsOf(reply as Parameters<typeof rowsOf>[0])).toEqual(rows)
})
