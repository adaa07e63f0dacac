/*
 * Runs the pager against a service played by the test, which decides when a page comes and what is
 * in it. `setUp` notes the page numbers asked for and holds each call open; `answer` settles one
 * of them and gives the pager time to take it in. So a test can look at rows and state while a
 * call is under way, let it fail, or let answers overtake each other. Two tests bring a `load` of
 * their own.
 */
import { expect, test, vi } from 'vitest'
import { pause } from '@/utils/time'
import { createPager, type Pager } from './pager'

/** A service whose answers come when the test says so, in any order. */
function setUp(): { pager: Pager<string>; asked: number[]; answer: (rows?: string, which?: number) => Promise<void> } {
  const asked: number[] = []
  const waiting: ((rows: string[] | undefined) => void)[] = []
  const pager = createPager<string>({
    pageSize: 2,
    load: ({ pageNum }) => {
      asked.push(pageNum)
      return new Promise((resolve) => waiting.push(resolve))
    },
  })
  // Each letter is a row, so 'ab' fills a page of two and 'c' doesn't. Without rows the call has
  // failed; without `which` the newest call is answered.
  const answer = async (rows?: string, which = waiting.length - 1): Promise<void> => {
    waiting[which]!(rows === undefined ? undefined : Array.from(rows))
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
  // The state is "loading" by now, so this asks for nothing: page 2 appears once in `asked`.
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
  // The failure left `pages` at 1, so page 1 + 1 is asked for again.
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
  await answer('xy', 2)
  // This late page 2 belongs to a call that is no longer the newest, so its rows are dropped.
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

test('refreshed, it asks for as many pages as are there, swaps them at once, and goes on after them', async () => {
  const { pager, asked, answer } = setUp()
  pager.attach()
  await answer('ab')
  void pager.next()
  await answer('cd')
  void pager.refresh()
  expect(pager.rows).toEqual(['a', 'b', 'c', 'd'])
  // This answers page 2, the newest call. Page 1 is still open, so nothing is swapped yet.
  await answer('CD')
  expect(pager.rows).toEqual(['a', 'b', 'c', 'd'])
  await answer('AB', 2)
  expect(pager).toMatchObject({ rows: ['A', 'B', 'C', 'D'], state: 'idle' })
  void pager.next()
  await answer('E')
  expect(pager).toMatchObject({ rows: ['A', 'B', 'C', 'D', 'E'], state: 'end' })
  expect(asked).toEqual([1, 2, 1, 2, 3])
})

test('about something else, no old row stays; the same asked for twice is one call', async () => {
  let subject = 'a'
  const load = vi.fn(async () => [subject])
  const pager = createPager({ load, isNew: vi.fn().mockReturnValueOnce(true).mockReturnValueOnce(false).mockReturnValueOnce(true) })
  await Promise.all([pager.refresh(), pager.refresh()])
  expect([load.mock.calls.length, pager.rows]).toEqual([1, ['a']])
  subject = 'b'
  const loaded = pager.refresh()
  // The rows go as soon as `isNew` says true, before any new one has come.
  expect(pager.rows).toEqual([])
  await loaded
  expect(pager.rows).toEqual(['b'])
})

test('a refresh that has failed is asked for again before any further page', async () => {
  const { pager, asked, answer } = setUp()
  pager.attach()
  await answer('ab')
  void pager.refresh()
  await answer()
  expect(pager).toMatchObject({ rows: ['a', 'b'], state: 'failed' })
  // The failed refresh still owes one page, so this asks for page 1 anew and not for page 2.
  void pager.next()
  await answer('bc')
  void pager.next()
  await answer('d')
  expect(pager).toMatchObject({ rows: ['b', 'c', 'd'], state: 'end' })
  expect(asked).toEqual([1, 1, 1, 2])
})
