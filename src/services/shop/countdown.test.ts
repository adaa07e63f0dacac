import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { openPage } from '@/testing'
import { useTimeLeft } from './countdown'

test('the page asks again once what it counts down to is over', () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const renew = vi.fn()
  openPage(() => useTimeLeft(() => 1005, renew))
  vi.advanceTimersByTime(5000)
  expect(renew).not.toHaveBeenCalled()
  vi.advanceTimersByTime(60_000)
  expect(renew).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a countdown goes down with the clock, follows another end, and stops with its page', async () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const end = ref<number>()
  const { page, result: left } = openPage(() => useTimeLeft(() => end.value))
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
