/*
 * Plays barrier contests through the routes, as a logged-in challenger would, and checks what a
 * try costs and when a barrier counts as won. challenger logs in and returns helpers that share
 * one token; the tests chain them in the order a client would: start, open, receive, hand in.
 * Tests that depend on elapsed time move a faked Date forward, and the real clock comes back after
 * each test.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { ask, logInLike, type Answer } from '../../testing'
import { findQuestion } from '../question-bank'

type Data = Answer['body']

const MINUTE = 60_000
/**
 * Card ids from a contest under way, one that has yet to begin and one that is over; the expected
 * refusals below rest on that.
 */
const [RUNNING, NEXT, OVER] = [10_011_011, 20_011_011, 40_011_011]

async function challenger() {
  const { access_token: token } = await logInLike('challenger')
  const call = async (route: string, data: object = {}): Promise<Data> => {
    const [method, path] = route.split(' ')
    return (await ask(`${method} /api-pro/exam/${path}`, data, { token })).body
  }
  const chain = async (arcadeDetailsId: number): Promise<Data> => (await call('GET arcade/getBarrierList', { arcadeDetailsId })).data
  const start = (barrier: Data) => call('POST paper/startAnswer', { paperId: barrier.paperId, paperType: 11, examType: 1, battierId: 1 })
  const open = (answerId: string) => call('GET paper/getAnswerCard', { answerId })
  const receive = (answerId: string) => call('POST paper/startAnswer', { id: answerId })
  const revive = (arcadeDetailsId: number) => call('GET arcade/useRevive', { arcadeDetailsId })
  // Opens the card first, which gives the question ids and makes the attempt fit for handing in.
  // The first rightNum questions get their right answer from the question bank and the rest stay
  // unanswered, so 2 means 2 of 5.
  const handIn = async (answerId: string, rightNum: number): Promise<Data> => {
    const { questions } = (await open(answerId)).data
    const answers = questions.slice(0, rightNum).map(({ id }: Data) => ({ questionId: id, answer: findQuestion(id)!.right, time: Date.now() }))
    await call('POST paper/saveAnswers', { answerId, answers })
    await call('POST paper/paperSubmit', { answerId, battierId: 1 })
    return (await call('GET arcade/getBarrierInfo', { answerId, battierId: 1 })).data
  }
  return { call, chain, start, open, receive, revive, handIn }
}

const pass = (minutes: number): void => void vi.setSystemTime(Date.now() + minutes * MINUTE)
afterEach(() => void vi.useRealTimers())

it('a revive card is spent by the questions alone, once, and buys one attempt', async () => {
  // Only Date is faked, so real timers still run. Noon keeps the few minutes that pass below
  // within one day, and with them the day's count of revive cards.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setHours(12, 0) })
  const { call, chain, start, open, receive, revive, handIn } = await challenger()
  const [first, second] = (await chain(RUNNING)).barrierList
  expect((await start(second)).msg).toBe('请先通过上一关')

  const { data: free } = await start(first)
  // Starting again before the questions have been opened gives the same attempt back, not a second
  // one.
  expect((await start(first)).data).toBe(free)
  const history = async () => (await call(`GET paper/getPaperInfo/${first.paperId}`)).data.history.length
  expect(await history()).toBe(0)
  expect(await handIn(free, 0)).toMatchObject({ barrierRecordStatus: 0, barrierOrder: 1, useNum: 3 })
  expect(await history()).toBe(1)

  // The first start comes once more, late.
  expect((await start(first)).msg).toBe('再次闯关需要使用复活卡')
  // Five requests put one card aside, not five: the count further down goes from 3 to 2.
  for (let turn = 0; turn < 5; turn++) await revive(RUNNING)
  const { data: paid } = await start(first)
  pass(1)
  await open(paid)

  // Its questions were lost on their way: the same attempt goes on, and so does its clock.
  expect((await start(first)).data).toBe(paid)
  // The minute between the start and the first opening doesn't count, as the clock runs from that
  // opening. After one more minute it stands at 60 seconds, although the barrier was started again
  // in between.
  expect((await open(paid)).data.answerTime).toBe(0)
  pass(1)
  expect((await open((await start(first)).data)).data.answerTime).toBe(60)
  expect([(await chain(RUNNING)).useNum, await history()]).toEqual([3, 1])
  // Until this receipt the card is unspent and the paper's history still holds one entry.
  // Afterwards 2 cards are left, the history has 2 entries, and a new start needs another card.
  await receive(paid)
  expect([(await chain(RUNNING)).useNum, await history()]).toEqual([2, 2])
  expect((await start(first)).msg).toBe('再次闯关需要使用复活卡')

  // Who leaves it and begins anew has given it up: it takes no more answers.
  await revive(RUNNING)
  const { data: again } = await start(first)
  pass(1)
  expect(await handIn(again, 5)).toMatchObject({ barrierRecordStatus: 1, useNum: 1 })
  // The abandoned attempt answers a late save with isClosed 1 instead of taking the answers.
  expect((await call('POST paper/saveAnswers', { answerId: paid, answers: [] })).data.isClosed).toBe(1)
  // One digit for each of the six barriers: the first is won (1), the second is open to play (2),
  // the other four are still locked (0).
  expect((await chain(RUNNING)).barrierList.map(({ status }: Data) => status).join('')).toBe('120000')
  expect((await call(`GET paper/getReport/${again}`)).data).toMatchObject({ rightNum: 5 })
})

// 2 of 5 is 40 percent and loses, 3 of 5 is 60 percent and wins. The report has to agree, with a
// pass score above the first result but not above the second.
it.each([2, 3])('with %i of 5 right answers a barrier ends as its accuracy says, in its report too', async (rightNum) => {
  const { call, chain, start, handIn } = await challenger()
  const { data: answerId } = await start((await chain(RUNNING)).barrierList[0])
  const isWon = rightNum === 3
  expect(await handIn(answerId, rightNum)).toMatchObject({ barrierRecordStatus: Number(isWon) })
  const { answerScore, passScore, totalNum } = (await call(`GET paper/getReport/${answerId}`)).data
  expect([answerScore >= passScore, totalNum]).toEqual([isWon, 5])
})

it('who has left a barrier with enough right answers has won it, and pays for no other try', async () => {
  const { call, chain, start, open, revive } = await challenger()
  const [first] = (await chain(RUNNING)).barrierList
  const { data: answerId } = await start(first)
  const { questions } = (await open(answerId)).data
  const answers = questions.map(({ id }: Data) => ({ questionId: id, answer: findQuestion(id)!.right, time: Date.now() }))
  // The answers are saved but never handed in. The next start has to count them as a win, and the
  // card asked for in between stays unspent, so useNum is still 3.
  await call('POST paper/saveAnswers', { answerId, answers })
  await revive(RUNNING)
  expect((await start(first)).msg).toBe('本关已通过')
  expect(await chain(RUNNING)).toMatchObject({ useNum: 3, barrierList: [{ status: '1', answerId }, { status: '2' }, {}, {}, {}, {}] })
})

it('outside of its time a contest gives out neither questions nor cards', async () => {
  const { chain, start, revive } = await challenger()
  // Starting a barrier and asking for a card must be refused for the same reason, so neither route
  // can get around the contest's period.
  for (const [card, reason] of [[NEXT, '活动暂未开始'], [OVER, '活动已结束']] as const) {
    expect((await start((await chain(card)).barrierList[0])).msg).toBe(reason)
    expect((await revive(card)).msg).toBe(reason)
  }
})

it('the listed learner stands where the account says', async () => {
  const { call } = await challenger()
  const { rows } = await call('GET arcade/getArcadeInfoList', { arcadeId: 1, specialtyId: 1101 })
  // The first row is left out; the other three are compared in the order of the list.
  expect(rows.map(({ useNum }: Data) => useNum).slice(1)).toEqual([2, 0, 3])
  const { rows: places } = await call('GET arcade/getTopList', { arcadeDetailsId: 10_011_012 })
  // The route cuts the ranking at 50, so this also needs at least 50 schoolmates in the standings.
  expect(places).toHaveLength(50)
  const { data: own } = await call('GET arcade/getMyTopList', { arcadeDetailsId: 10_011_012 })
  expect(own.barrierNum).toBe(3)
})
