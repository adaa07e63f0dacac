/*
 * Counts how often an open page is told to ask again after changes, checks and a return of the
 * network. `asked` clears the count, runs one step and lets fake time pass; a timer still pending
 * then falls into the next call, so the order of the calls matters.
 */
import { UNANSWERED } from '@/calls'
import { afterEach, expect, test, vi } from 'vitest'
import { usePage } from '@/runtime'
import { openPage } from '@/testing'
import { changing, checking, SHOP_CHANGED } from './changes'

afterEach(() => void vi.useRealTimers())

test('a page asks again after each change, once more after a lost answer, and when the network returns', async () => {
  vi.useFakeTimers()
  const renew = vi.fn()
  openPage(() => usePage().on(SHOP_CHANGED, renew))
  const asked = async (during: () => unknown, ms = 0): Promise<number> => {
    renew.mockClear()
    await during()
    await vi.advanceTimersByTimeAsync(ms)
    return renew.mock.calls.length
  }
  expect(await asked(() => changing(Promise.resolve()), 60_000)).toBe(1)
  expect(await asked(() => changing(Promise.reject('商品库存不足')).catch(() => undefined), 60_000)).toBe(1)
  expect(await asked(() => checking(Promise.reject('商品库存不足')).catch(() => undefined), 60_000)).toBe(1)
  expect(await asked(() => checking(Promise.resolve()), 60_000)).toBe(0)
  const lose = () => changing(Promise.reject(UNANSWERED)).catch(() => undefined)
  // A lost answer tells the page twice: at once, within these 100 ms, and after 5000 ms, which the
  // following call waits for.
  expect(await asked(lose, 100)).toBe(1)
  expect(await asked(() => undefined, 10_000)).toBe(1)
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  expect(await asked(() => dispatchEvent(new Event('offline')))).toBe(0)
  online.mockReturnValue(true)
  expect(await asked(() => dispatchEvent(new Event('online')))).toBe(1)
})
