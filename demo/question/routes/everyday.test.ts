/*
 * Checks the paper of the day and the clock-in it earns: when a day is marked, which day that is,
 * what a guest may see and whose ranking is shown. asker binds a token to a request function,
 * begin starts today's paper and answer opens its card and saves a number of answers. Date is
 * faked throughout, so tests can cross midnight or a week without waiting; the token is fetched
 * again where the clock has jumped far.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { categories } from '../../data/majors'
import { people } from '../../data/members'
import { addDays, dayText } from '../../dates'
import { ask, askToken, logInLike, type Answer } from '../../testing'
import { papersOf } from '../papers'

type Data = Answer['body']

const SUBJECT = 14011
/**
 * The id of a second school, to compare with school 1184.
 */
const OTHER = 900
const about = { specialtyId: 1401, subjectId: SUBJECT }

/**
 * Puts the common path in at the first space, so 'POST everyday/getData' becomes 'POST
 * /api-pro/exam/everyday/getData'. Without a token the requests are those of a guest.
 */
const asker =
  (token?: string) =>
  async (route: string, data: object = {}): Promise<Data> =>
    (await ask(route.replace(' ', ' /api-pro/exam/'), data, { token })).body

type Asker = ReturnType<typeof asker>

/** Begins the paper of the day. */
async function begin(member: Asker): Promise<string> {
  const { data: paperId } = await member('POST everyday/getEveryDayQuestionList', about)
  return (await member('POST paper/startAnswer', { paperId, paperType: PAPER_TYPE.daily })).data
}

/**
 * Reading the card supplies the question ids and opens the attempt, without which a hand-in would
 * be refused. Each answer is A whether right or wrong, since clocking in depends on the number
 * answered.
 */
async function answer(member: Asker, answerId: string, count: number): Promise<void> {
  const { questions } = (await member('GET paper/getAnswerCard', { answerId })).data
  const answers = questions.slice(0, count).map(({ id }: Data) => ({ questionId: id, answer: ['A'], time: Date.now() }))
  await member('POST paper/saveAnswers', { answerId, answers })
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

// With a hand-in one answer is enough, but none is too few. Without a hand-in all 5 have to be
// answered, as the rows with 5 and 4 show. Answers 23 hours after the start still count for its
// day, those after 25 hours no longer do.
it.each([
  { answers: 1, hours: 0, isHandedIn: true, clocks: true },
  { answers: 0, hours: 0, isHandedIn: true, clocks: false },
  { answers: 5, hours: 23, isHandedIn: true, clocks: true },
  { answers: 5, hours: 25, isHandedIn: true, clocks: false },
  { answers: 5, hours: 0, isHandedIn: false, clocks: true },
  { answers: 4, hours: 0, isHandedIn: false, clocks: false },
])('$answers of 5 answers arriving after $hours hours, handed in: $isHandedIn, clock in: $clocks', async ({ answers, hours, isHandedIn, clocks }) => {
  // Starting at noon puts the answers of the 23-hour row at 11:00 the next day, so a mark on the
  // day of the start shows that the start decides.
  const begun = new Date(new Date().setHours(12, 0))
  vi.setSystemTime(begun)
  const login = await logInLike('reviewer')
  const answerId = await begin(asker(login.access_token))
  vi.setSystemTime(begun.getTime() + hours * 3_600_000)
  // The clock may have moved by a day, so the member goes on with a fresh token from the refresh
  // token instead of the first one.
  const member = asker((await askToken({ grant_type: 'refresh_token', refresh_token: login.refresh_token })).access_token)
  await answer(member, answerId, answers)
  if (isHandedIn) await member('POST paper/paperSubmit', { answerId })
  const { data: days } = await member(`GET everyday/getClockList/${SUBJECT}`)
  // Compares the whole list of marked days, so a mark on a wrong day fails too.
  expect(days.filter(({ isClock }: Data) => isClock).map(({ day }: Data) => day)).toEqual(clocks ? [dayText(begun)] : [])
})

it('who begins before midnight clocks in for that day, whatever the phone takes for today', async () => {
  const evening = new Date(new Date().setHours(23, 55, 0, 0))
  vi.setSystemTime(evening)
  const member = asker((await logInLike('subjectMember')).access_token)
  const marked = async (day: Date): Promise<Data> =>
    (await member(`GET everyday/getClockList/${SUBJECT}`)).data.find((each: Data) => each.day === dayText(day)).isClock
  // The phone sends tomorrow as its date, yet must get the same paper as a request without a date.
  const { data: paperId } = await member('POST everyday/getEveryDayQuestionList', { ...about, date: dayText(addDays(evening, 1)) })
  expect(paperId).toBe((await member('POST everyday/getEveryDayQuestionList', about)).data)
  const { data: answerId } = await member('POST paper/startAnswer', { paperId, paperType: PAPER_TYPE.daily })
  // Four of five answers without a hand-in leave the day unmarked, so the mark found later can
  // come only from the hand-in after midnight.
  await answer(member, answerId, 4)
  expect(await marked(evening)).toBe(0)

  // Ten minutes after 23:55 is 00:05 on the next day.
  const night = new Date(evening.getTime() + 10 * 60_000)
  vi.setSystemTime(night)
  await member('POST paper/paperSubmit', { answerId })
  expect([await marked(evening), await marked(night)]).toEqual([1, 0])
  // The hand-in counted for the evening before, so the new day still reads as not clocked in.
  expect((await member('POST everyday/getData', about)).data.isClock).toBe(-1)
})

it('tells how today went, as the report does, whatever the days before', async () => {
  const member = asker((await logInLike('subjectMember')).access_token)
  const answerId = await begin(member)
  await answer(member, answerId, 2)
  await member('POST paper/paperSubmit', { answerId })
  const { rightNum, totalNum } = (await member(`GET paper/getReport/${answerId}`)).data
  // Takes the expected figure from the report itself: 1 right of 5 would give 20.
  expect((await member('POST everyday/getData', about)).data.accuracy).toBe(Math.round((rightNum / totalNum) * 100))
})

it('a start that was never opened takes no day from the same weekday’s next one', async () => {
  await begin(asker((await logInLike('reviewer')).access_token))
  // Seven days on it is the same weekday, and the papers of the day repeat by the week. The start
  // left unopened must not be picked up again, or the new answers would count for the old day.
  vi.setSystemTime(addDays(new Date(), 7))
  const member = asker((await logInLike('reviewer')).access_token)
  await answer(member, await begin(member), 5)
  expect((await member('POST everyday/getData', about)).data.isClock).toBe(1)
})

it('a guest sees days without marks and a ranking without a place of their own; a lapsed login is none', async () => {
  const guest = asker()
  expect((await guest('POST everyday/getData', about)).data).toMatchObject({ isClock: -1, clockDay: 0 })
  const { data: days } = await guest(`GET everyday/getClockList/${SUBJECT}`)
  // Fifteen days are listed for a guest as well, with 0 for each.
  expect(days.map(({ isClock }: Data) => isClock)).toEqual(Array(15).fill(0))
  const { data: places } = await guest(`GET everyday/getTopList/${SUBJECT}`)
  // The first entry is the caller's own place, which a guest doesn't have; the ranking proper
  // follows it.
  expect(places[0]).toBeNull()
  expect(places.length).toBeGreaterThan(100)
  expect((await guest('POST everyday/getEveryDayQuestionList', about)).code).toBe(401)
  // The same request succeeds without a token. A token that no longer holds is refused instead of
  // being treated as a guest's.
  expect((await asker('lapsed')('POST everyday/getData', about)).code).toBe(401)
})

it('the ranking and the number of learners are those of one school', async () => {
  const namesAt = async (orgId: number): Promise<string[]> =>
    (await ask('GET /api-pro/exam/everyday/getTopList/11011', {}, { orgId })).body.data.slice(1).map(({ nickName }: Data) => nickName)
  const peopleAt = async (orgId: number): Promise<number> =>
    (await ask('POST /api-pro/exam/everyday/getData', { specialtyId: 1401, subjectId: SUBJECT }, { orgId })).body.data.memberNum
  const { nickname } = people.punctual
  expect([(await namesAt(1184)).includes(nickname), (await namesAt(OTHER)).includes(nickname)]).toEqual([true, false])
  const before = [await peopleAt(1184), await peopleAt(OTHER)]
  const member = asker((await logInLike('reviewer')).access_token)
  await answer(member, await begin(member), 5)
  // One more learner in school 1184 and no change in the other, so the count follows the member's
  // school.
  expect([await peopleAt(1184), await peopleAt(OTHER)]).toEqual([before[0]! + 1, before[1]])
})

it('no subject asks the same on two days in a row', () => {
  const subjects = categories.flatMap(({ majors }) => majors.flatMap((major) => major.subjects.map(({ subjectId }) => subjectId)))
  for (const subjectId of subjects) {
    const papers = papersOf(subjectId).filter(({ paperType }) => paperType === PAPER_TYPE.daily)
    for (const [day, { questionIds }] of papers.entries()) {
      expect(questionIds).toHaveLength(5)
      // The remainder wraps the week around: the paper at index 6 is compared with the one at
      // index 0, so the step from one week into the next is covered too.
      expect(questionIds, String(subjectId)).not.toEqual(papers[(day + 1) % 7]!.questionIds)
    }
  }
})
