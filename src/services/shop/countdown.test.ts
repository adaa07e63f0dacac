/*
 * Checks the countdown against a fake clock that starts at 1 000 000 ms, which is second 1000 in
 * the shop's terms. A `ref` plays the end that the shop tells, so a test can move it while the
 * page is open.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { openPage } from '@/testing'
import { useTimeLeft } from './countdown'

test('once it is over the page asks what has become of it, until it hears of another end', async () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const end = ref(1005)
  const renew = vi.fn()
  openPage(() => useTimeLeft(() => end.value, renew))
  // The end is reached exactly here, but the page waits one more second of grace before it asks.
  await vi.advanceTimersByTimeAsync(5000)
  expect(renew).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(renew).toHaveBeenCalledOnce()
  renew.mockImplementation(() => void (end.value = 9000))
  await vi.advanceTimersByTimeAsync(600_000)
  // The second question comes 2 seconds after the end. It brings the end 9000, so the remaining
  // minutes pass without another.
  expect(renew).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('nobody is asked about what was over before the page knew of it', () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const renew = vi.fn()
  openPage(() => useTimeLeft(() => 900, renew))
  vi.advanceTimersByTime(600_000)
  expect(renew).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('a countdown goes down with the clock, follows another end, and stops with its page', async () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const end = ref<number>()
  const { page, result: left } = openPage(() => useTimeLeft(() => end.value))
  // A missing end counts as 0, long past.
  expect(left.value).toBeLessThan(0)
  end.value = 1000 + 90_000
  await nextTick()
  expect(left.value).toBe(90_000_000)
  vi.advanceTimersByTime(61_000)
  expect(left.value).toBe(89_939_000)
  page.scope.stop()
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})
