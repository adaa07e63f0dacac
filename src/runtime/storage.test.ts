/*
 * Checks on a fake clock that an expired entry is gone through either reader, and that a plain
 * write ends a lifetime.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { cache, storage } from './storage'

afterEach(() => void vi.useRealTimers())

test('what was kept for a while is gone after that, whoever asks for it, and what is written anew stays', () => {
  vi.useFakeTimers()
  for (const key of ['task', 'renewed']) cache.set(key, 3, 60)
  vi.advanceTimersByTime(59_000)
  expect(storage.get('task')).toBe(3)
  storage.set('renewed', 4)
  vi.advanceTimersByTime(1000)
  expect([storage.get('task'), cache.get('task'), storage.get('renewed')]).toEqual(['', '', 4])
  // `keys` doesn't look at lifetimes: `task` is missing because the reads above removed it.
  expect(storage.keys('')).toEqual(['renewed'])
})
