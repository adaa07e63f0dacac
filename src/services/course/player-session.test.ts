/*
 * Checks how often a player session is asked for and when that stops. Requests are answered from a
 * queue, and fake timers let the pauses between tries pass at once while `Date.now()` still
 * measures them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { heard } from '@/services/learning/testing'
import { getSidWithRetry } from './player-session'

/**
 * Hoisted, since the mock's factory runs before the module's own constants exist. An empty queue
 * answers with a failure.
 */
const { answers } = vi.hoisted(() => ({ answers: [] as object[] }))
vi.mock('@/calls/request', () => ({ request: async () => ({ data: heard(answers.shift() ?? { code: 'fail' }) }) }))

beforeEach(() => vi.useFakeTimers())

const good = { code: 200, data: { sdkSid: 's1', expire: 60 } }

// Six tries have five pauses of a second between them. A session without an id is an answer all
// the same: it ends the asking, and the good one behind it is never fetched.
test.each<[string, object[], string | undefined, number]>([
  ['at once', [good], 's1', 0],
  ['after some tries', [{ code: 'fail' }, { code: 500, data: null }, good], 's1', 2],
  ['never, after six', [], undefined, 5],
  ['never, when a session has no id', [{ code: 200, data: { sdkSid: '' } }, good], undefined, 0],
])('a session comes %s', async (_, given, sid, seconds) => {
  // Changed in place, because the mock holds this very array.
  answers.splice(0, answers.length, ...given)
  const begun = Date.now()
  const session = getSidWithRetry('account', new AbortController().signal)
  await vi.runAllTimersAsync()
  expect((await session)?.sdkSid).toBe(sid)
  expect(Date.now() - begun).toBe(seconds * 1000)
})

test('nobody asks on for a film that has gone', async () => {
  const life = new AbortController()
  // Caught at once, so that the rejection has a handler before the timers run.
  const session = getSidWithRetry('account', life.signal).catch((reason) => reason)
  life.abort('gone')
  await vi.runAllTimersAsync()
  expect(await session).toBe('gone')
})
