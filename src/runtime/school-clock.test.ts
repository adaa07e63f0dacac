/*
 * Checks, with fake timers and a stubbed `fetch`, that `schoolNow` follows the `Date` header of
 * answers. Each start loads the modules anew, so what they held in memory is gone. localStorage
 * lasts through a test and carries the learnt difference over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const DAY = 86_400_000
const NOON = Date.UTC(2027, 0, 5, 4, 0, 0, 700)

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** The app starts. `call` asks the school, which answers after so many ms, and tells the time that `told` gives. */
async function start() {
  vi.resetModules()
  const { httpRequest, schoolNow } = await import('@/runtime')
  async function call(ms: number, told?: () => number): Promise<void> {
    const answer = (): Response => new Response('{}', { headers: told && { date: new Date(told()).toUTCString() } })
    vi.stubGlobal('fetch', () => new Promise((resolve) => setTimeout(() => resolve(answer()), ms)))
    const answered = httpRequest({ url: '/time' })
    // Moves the clock before awaiting, since the faked timer behind the answer wouldn't fire by
    // itself.
    await vi.advanceTimersByTimeAsync(ms)
    await answered
  }
  return { call, schoolNow }
}

test.each([-2 * DAY, 10 * 60_000])('on a phone that is %i ms ahead it is as late as at the school, also without a network', async (wrong) => {
  vi.setSystemTime(NOON + wrong)
  const schoolTime = (): number => Date.now() - wrong
  const online = await start()
  await online.call(100, schoolTime)
  expect(Math.abs(online.schoolNow() - schoolTime())).toBeLessThan(1100)
  const restarted = await start()
  // No `Date` header this time: the stored difference alone has to do.
  await restarted.call(100)
  expect(Math.abs(restarted.schoolNow() - schoolTime())).toBeLessThan(1100)
})

test('a phone that is right stays so, however slow its line, and whatever was kept on the way', async () => {
  vi.setSystemTime(NOON)
  const { call, schoolNow } = await start()
  // This answer allows differences from -700 to 12300 ms; 0 lies within, so nothing is corrected.
  await call(12_000, Date.now)
  await call(10, Date.now)
  await call(10, () => NOON - DAY)
  expect(schoolNow()).toBe(Date.now())
})
