/*
 * Plays contests for teams of two through the routes: forming a team, starting the paper, and
 * reading places and prizes. `learnerLike` logs someone in and returns calls bound to that login.
 * They build on one another: an entry comes from the list, its paper from the entry, and an
 * attempt from the paper. The tests cover contests that are over, running and still to come.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { Who } from '../../data/members'
import { ask, logIn, logInLike, type Answer } from '../../testing'

type Data = Answer['body']

const [OVER, RUNNING, NEXT] = [2, 3, 4]

/**
 * The default login happens when no session is passed; a caller may hand over another login, even
 * one still pending.
 */
async function learnerLike(who: Who, session = logInLike(who)) {
  const { access_token: token } = await session
  const call = async (route: string, data: object = {}): Promise<Data> => {
    const [method, path] = route.split(' ')
    return (await ask(`${method} /api-pro/exam/${path}`, data, { token })).body
  }
  const entries = async (mockId: number): Promise<Data[]> => (await call('GET mock/getMockInfoList', { mockId, specialtyId: 1101 })).rows
  const paper = async ({ id: mockDetailId }: Data): Promise<Data> => (await call('GET mock/paperInfo', { mockDetailId })).data
  // `startAnswer` wants the paper's id, which differs from the entry's, so the paper is loaded
  // first.
  const start = async (entry: Data) => call('POST paper/startAnswer', { paperId: (await paper(entry)).id, paperType: 10, examType: 1 })
  const makeTeam = ({ id: mockDetailId }: Data) => call('GET mock/mockApplyGroup', { mockDetailId })
  const join = (groupId: string) => call('GET mock/mockAgreeGroup', { groupId })
  return { call, entries, paper, start, makeTeam, join }
}

// Runs even after a failed test, so a faked date doesn't reach the next one.
afterEach(() => void vi.useRealTimers())

it('a team takes one partner of its school, who needs no membership and may ask twice', async () => {
  const [captain, partner, third] = [await learnerLike('teammate'), await learnerLike('challenger'), await learnerLike('punctual')]
  const [entry] = await captain.entries(RUNNING)
  // Neither of the two may found a team without a membership, yet `partner` can join one below.
  expect((await partner.makeTeam(entry)).msg).toMatch('题库会员')
  expect((await third.makeTeam(entry)).msg).toMatch('题库会员')
  expect((await captain.start(entry)).msg).toBe('组队成功后才能参加')

  const { data: { id } } = await captain.makeTeam(entry)
  // Founding again returns the team that exists, with the same id.
  expect((await captain.makeTeam(entry)).data.id).toBe(id)
  const stranger = await learnerLike('otherSchool', logIn('otherSchool', { orgId: 900 }))
  // For a learner of another school the team doesn't exist, whether they join it or look at it.
  expect((await stranger.join(id)).code).toBe(404)
  expect((await stranger.call('GET mock/mockGroupInfo', { groupId: id })).code).toBe(404)
  // The second turn is the repeated request of someone who is already in; it must not count as a
  // full team.
  for (let turn = 0; turn < 2; turn++) expect((await partner.join(id)).code).toBe(200)
  expect((await third.join(id)).msg).toBe('该队伍已组队成功')
  expect((await partner.start(entry)).code).toBe(200)
  // Another login like the first captain founds a second team for the same entry, which `partner`,
  // already paired, can't join.
  const other = await learnerLike('teammate')
  expect((await partner.join((await other.makeTeam(entry)).data.id)).msg).toMatch('您已有队友')
})

it('outside of its time a contest has no new teams, and begins with nobody', async () => {
  const { entries, makeTeam, start } = await learnerLike('teammate')
  for (const [mockId, reason] of [[OVER, '活动已结束'], [NEXT, '活动暂未开始']] as const) expect((await makeTeam((await entries(mockId))[0])).msg).toBe(reason)
  expect((await start((await entries(NEXT))[0])).msg).toBe('活动暂未开始')
})

it('the one attempt goes on as long as its questions haven’t come, on the same clock', async () => {
  // Fakes the date alone, so real timers keep working while requests are awaited. Noon leaves
  // hours to midnight, and the five minutes added below stay within the same day.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setHours(12, 0) })
  const { call, entries, paper, start } = await learnerLike('teammate')
  const entry = (await entries(RUNNING))[2]
  const { data: answerId } = await start(entry)
  await call('GET paper/getAnswerCard', { answerId })
  vi.setSystemTime(Date.now() + 300_000)
  // Opening the answer card hasn't used up the attempt, so the paper names none yet.
  expect((await paper(entry)).answerId).toBeUndefined()
  // Starting again returns the same attempt, not a new one.
  expect((await start(entry)).data).toBe(answerId)
  // 300_000 ms on the clock are 300 seconds, counted from the first start and not from the second.
  expect((await call('GET paper/getAnswerCard', { answerId })).data.answerTime).toBe(300)
  // With the attempt's id this call fetches the questions. From here on the attempt counts, and a
  // further start is refused.
  await call('POST paper/startAnswer', { id: answerId })
  expect((await paper(entry)).answerId).toBe(answerId)
  expect((await start(entry)).msg).toBe('您已参加过本场考试')
})

it('places, figures and prizes follow from what was begun in time', async () => {
  const { call, entries, paper, start } = await learnerLike('teammate')
  const ranking = async ({ id: mockDetailId }: Data): Promise<Data[]> => (await call('GET mock/mockGroupUserTop', { mockDetailId })).rows
  const own = async ({ id: mockDetailId }: Data) => (await call('GET mock/mockMyGroupUserTop', { mockDetailId })).data
  const prizes = async (mockId: number) => (await call('GET mock/mockMyPrize', { mockId })).rows.length

  // Kept from before the late attempt, to compare `joinNum` afterwards.
  const former = await entries(OVER)
  const { suggestTime } = await paper(former[0])
  const { data: answerId } = await start(former[0])
  // A paper begun after the contest gets its full suggested time, since no end of the contest cuts
  // it short.
  expect((await call('GET paper/getAnswerCard', { answerId })).data.examTime).toBe(suggestTime)
  await call('POST paper/paperSubmit', { answerId })
  // Handed in too late for a place: the attempt is known by its `answerId`, but the number of
  // participants stays the same.
  expect(await own(former[0])).toBeNull()
  expect((await entries(OVER))[0]).toMatchObject({ answerId, joinNum: former[0].joinNum })

  for (const entry of former) {
    const rows = await ranking(entry)
    expect(entry).toMatchObject({ joinNum: rows.length, maxScore: rows[0].userScore })
  }
  // The sample learner solved this entry completely, so their score equals the full score of the
  // paper.
  expect(await own(former[3])).toMatchObject({ matchRank: 1, userScore: former[3].score })
  // There is a place in the running contest too, but prizes are given out once a contest is over.
  expect([await own((await entries(RUNNING))[3]), await prizes(OVER), await prizes(RUNNING)]).toEqual([expect.anything(), 1, 0])
})
