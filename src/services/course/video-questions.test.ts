/*
 * Checks when questions come up while a video plays, and when chosen options count as right. The
 * mocked service hands out the same rows each time, under a code that a test can change midway.
 * `reach` stands for playback arriving at a second, `jump` for the learner moving elsewhere.
 */
import { expect, test, vi } from 'vitest'
import { heard } from '@/services/learning/testing'
import { createVideoQuestions, isRight, type VideoQuestion } from './video-questions'

const { rows } = vi.hoisted(() => {
  const answers = JSON.stringify([{ content: '对', isright: 1 }, { content: '错', isright: 0 }])
  // Out of order on purpose, and the one at 20 has answers that aren't JSON.
  return { rows: [30, 10, 11].map((showtime) => ({ showtime, answers })).concat({ showtime: 20, answers: 'none' }) }
})

const service = vi.hoisted(() => ({ code: 200 as number | string, calls: 0 }))

vi.mock('@/calls/request', () => ({
  endpoint: () => async () => {
    service.calls++
    return heard({ code: service.code, data: rows })
  },
}))

/** Plays through the seconds; a text is a jump. Returns when something was asked. */
async function askedAt(...seconds: (number | string)[]): Promise<number[]> {
  const questions = createVideoQuestions()
  await questions.load(1)
  return seconds.flatMap((second) => {
    if (typeof second === 'number') return questions.reach(second)?.showtime ?? []
    questions.jump(Number(second))
    return []
  })
}

// `reach` gives one question at a time, so 10 and 11, both passed by 12.2, take two calls. A jump
// from 9.8 to 25 skips them, while one that ends exactly at 30 still brings up 30.
test.each([
  ['at its second', [9.8, 10.1, 10.3], [10]],
  ['when its second was never told', [9.8, 12.2, 12.4, 12.6], [10, 11]],
  ['not when it is jumped past', [9.8, '25', 25.2, 30.1], [30]],
  ['when a jump ends at its second', [1, '30', 30.2], [30]],
  ['again after a jump back', [10.2, '8', 8.1, 10], [10, 10]],
  ['not when nobody can read its answers', ['19', 19.5, 21], []],
])('a question is asked %s', async (_, seconds, asked) => {
  expect(await askedAt(...seconds)).toEqual(asked)
})

// Unlike a question that was merely shown, a settled one stays away after a jump back.
test('a question passed before the questions were there is still asked, and once settled no more', async () => {
  const questions = createVideoQuestions()
  const loading = questions.load(1)
  expect(questions.reach(10.5)).toBeUndefined()
  await loading
  const question = questions.reach(10.7)!
  expect(question.showtime).toBe(10)
  questions.settle(question)
  questions.jump(9)
  expect(questions.reach(10.2)).toBeUndefined()
})

test.each(['fail', 500])('while a lesson plays, questions that couldn’t be had (%s) are asked for again, and none is left out', async (code) => {
  vi.useFakeTimers()
  Object.assign(service, { code, calls: 0 })
  const questions = createVideoQuestions()
  await questions.load(1)
  // Steps of 0.25 are exact in binary, so the comparisons with 8, 10 and 11 do hit. The service
  // recovers at 8, which leaves two seconds for a new attempt before the first question is due.
  // The 48 moments may cause fewer than six calls, the first load included.
  for (let second = 0; second < 12; second += 0.25) {
    if (second === 8) service.code = 200
    expect(questions.reach(second)?.showtime, String(second)).toBe(second === 10 ? 10 : second === 11 ? 11 : undefined)
    await vi.advanceTimersByTimeAsync(250)
  }
  // Neither at each moment, nor once they are there.
  expect(service.calls).toBeLessThan(6)
  vi.useRealTimers()
})

// The choice has to match exactly: leaving out a right option fails just as adding a wrong one
// does.
test.each([
  [[0, 2], true],
  [[0], false],
  [[0, 1, 2], false],
])('of three options, the first and last right, choosing %j is right: %s', (chosen, right) => {
  const options = [true, false, true].map((isright) => ({ content: '', isright }))
  expect(isRight({ options } as VideoQuestion, new Set(chosen))).toBe(right)
})
