/*
 * Drives the outbox of answers and hand-ins against a stubbed fetch, with fake timers so that
 * retries need no real waiting. Each test queues the replies it wants in `troubles`, keeps some
 * steps and sends them; what the stub takes in once the queue is empty lands in `arrived`. The
 * tests then look at that list, at what still waits, and at the modals or events that tell the
 * learner and the pages.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { events, messages, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { ANSWERS_SAVED, keepAnswer, keepHandIn, sendAnswers, waitingFor } from './kept-answers'

const ATTEMPT = { answerId: '123' }

/** What has arrived at the service: the ids of answered questions, and hand-ins. */
const arrived: string[] = []
/** What the service says next; then it works again. An empty text is no answer. */
let troubles: (object | '')[] = []

beforeEach(() => {
  vi.useFakeTimers()
  arrived.length = 0
  troubles = []
  openPage(() => undefined)
  signIn(7)
  vi.stubGlobal('fetch', async (url: string, { body = '{}' }: { body?: string }) => {
    const trouble = troubles.shift()
    // The empty text is checked by identity because it is falsy: the next check would let it
    // through as a call that works.
    if (trouble === '') throw new Error('no answer')
    if (trouble) return new Response(JSON.stringify(trouble))
    const { answers = [] } = JSON.parse(body) as { answers?: { questionId: number }[] }
    arrived.push(...(url.includes('paperSubmit') ? ['handed in'] : answers.map(({ questionId }) => String(questionId))))
    return new Response(JSON.stringify({ code: 200, data: { isClosed: 0, answers: [] } }))
  })
})

function signIn(userId: number): void {
  useSession().setUserInfo({ userId })
  storage.set('token', `token of ${userId}`)
}

const answer = (questionId: number): void => keepAnswer(ATTEMPT, { questionId, answer: ['A'] }, 10)

const lost = Array.from({ length: 5 }, () => '' as const)

test.each<[string, (object | '')[]]>([
  ['no answer comes', lost],
  ['it is in trouble', [{ code: 500, msg: '系统繁忙' }]],
  ['it answers nothing', [{ code: 200, data: null }]],
])('answers that wait because %s go before the hand-in, by themselves', async (_, trouble) => {
  troubles = trouble
  answer(1)
  void sendAnswers()
  await vi.advanceTimersByTimeAsync(trouble.length * 700)
  answer(2)
  keepHandIn(ATTEMPT, {}, 20)
  void sendAnswers()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(arrived).toEqual(['1', '2', 'handed in'])
  // Here `isHandedIn` tells of a hand-in still waiting, so false means that it has gone out.
  expect(waitingFor(ATTEMPT)).toMatchObject({ answers: [], isHandedIn: false })
})

// In the first case the service holds A for question 1 and nothing for question 2, so one of two
// is late. In the second no data comes back, so both are. One reply is enough for each: a closed
// attempt or a final refusal ends the sending before the hand-in is tried.
test.each([
  ['after the end of an exam', { code: 200, data: { isClosed: 1, answers: [{ questionId: 1, answer: ['A'] }, { questionId: 2, answer: [] }] } }, '有1题'],
  ['for nothing that it knows', { code: 404, msg: '答题记录不存在' }, '有2题'],
])('of answers that arrive %s the learner hears how many don’t count', async (_, reply, told) => {
  troubles = [reply]
  answer(1)
  answer(2)
  keepHandIn(ATTEMPT, {}, 20)
  await sendAnswers()
  expect(messages.modals.map(({ content }) => content)).toEqual([expect.stringContaining(told)])
  messages.modals[0]!.answer()
})

test('answers count although the hand-in behind them is refused for good, which ends the attempt', async () => {
  const told = vi.fn()
  events.on(ANSWERS_SAVED, told)
  // The first reply leaves the attempt open, so the hand-in is sent and meets the 403. As that is
  // below 500 it is final: the event carries no `saved`, yet no answer counts as late and no modal
  // opens.
  troubles = [{ code: 200, data: { isClosed: 0, answers: [{ questionId: 1, answer: ['A'] }] } }, { code: 403, msg: '不能交卷' }]
  answer(1)
  keepHandIn(ATTEMPT, {}, 20)
  await sendAnswers()
  expect(told).toHaveBeenCalledExactlyOnceWith({ source: ATTEMPT, saved: undefined, isHandedIn: false })
  expect([messages.modals, waitingFor(ATTEMPT)]).toEqual([[], expect.objectContaining({ answers: [], isHandedIn: false })])
})

test('what the service refuses for good waits no longer', async () => {
  // With a code of 500 or more the answer would stay and be tried again.
  troubles = [{ code: 404, msg: '答题记录不存在' }]
  answer(1)
  await sendAnswers()
  expect([arrived, waitingFor(ATTEMPT).answers]).toEqual([[], []])
})

test('an answer goes out for nobody but who gave it, also when somebody signs in while it is tried', async () => {
  troubles = ['']
  answer(1)
  void sendAnswers()
  await vi.advanceTimersByTimeAsync(500)
  // On another tab: this one hasn't heard of it yet.
  storage.set('userInfo', { userId: 8 })
  storage.set('token', 'token of 8')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(arrived).toEqual([])
  signIn(8)
  answer(1)
  // Both members answer question 1, so only the number of entries tells them apart: a second one
  // here would be the answer of member 7, which has to wait until they sign in again.
  await sendAnswers()
  expect(arrived).toEqual(['1'])
  signIn(7)
  await sendAnswers()
  expect(arrived).toEqual(['1', '1'])
})
