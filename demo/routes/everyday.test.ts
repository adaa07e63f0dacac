/*
 * Exercises the daily papers through the API, moving the clock to cross midnight or skip a week,
 * and compares the papers of neighbouring days directly. An attempt goes through a fixed order of
 * calls: ask for the paper's id, start an answer, fetch its card, hand it in. The marks are then
 * read back from the clock list or from getData.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { PAPER_TYPE } from '../../src/services/answering/paper-types'
import { ask, logIn, type Answer } from '../testing'
import { addDays, dayText } from '../dates'
import { papersOf } from '../papers'
import { categories } from '../data/majors'

type Data = Answer['body']

const SUBJECT = 14011
const about = { specialtyId: 1401, subjectId: SUBJECT }

/**
 * Only the first space is replaced, so 'GET everyday/getData' becomes 'GET
 * /api-pro/exam/everyday/getData'. Without a token the caller is a guest.
 */
const asker =
  (token?: string) =>
  async (route: string, data: object = {}): Promise<Data> =>
    (await ask(route.replace(' ', ' /api-pro/exam/'), data, { token })).body

// Only `Date` is faked: timers keep running, so requests that wait on them still finish.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
// Puts the real clock back, or a moved date would carry over into the next test.
afterEach(() => void vi.useRealTimers())

it('who begins before midnight clocks in for that day, whatever the phone takes for today', async () => {
  const member = asker((await logIn('subjectMember')).access_token)
  // Finds the entry by its day and not by its place, because the places shift once the clock
  // passes midnight.
  const marked = async (day: Date): Promise<Data> =>
    (await member(`GET everyday/getClockList/${SUBJECT}`)).data.find((each: Data) => each.day === dayText(day)).isClock
  const evening = new Date(new Date().setHours(23, 55, 0, 0))
  vi.setSystemTime(evening)
  const { data: paperId } = await member('POST everyday/getEveryDayQuestionList', { ...about, date: dayText(addDays(evening, 1)) })
  expect(paperId).toBe((await member('POST everyday/getEveryDayQuestionList', about)).data)
  const { data: answerId } = await member('POST paper/startAnswer', { paperId, paperType: PAPER_TYPE.daily })
  await member('GET paper/getAnswerCard', { answerId })
  // The paper is open but has no answers and wasn't handed in, so the day has no mark yet.
  expect(await marked(evening)).toBe(0)

  // Ten minutes after 23:55 is 00:05 on the next date, so the start and the handing in lie on two
  // days.
  const night = new Date(evening.getTime() + 10 * 60_000)
  vi.setSystemTime(night)
  await member('POST paper/paperSubmit', { answerId })
  expect([await marked(evening), await marked(night)]).toEqual([1, 0])
  expect((await member('POST everyday/getData', about)).data.isClock).toBe(-1)
})

it('a start that was never opened takes no day from the same weekday’s next one', async () => {
  async function begin(): Promise<{ member: ReturnType<typeof asker>; answerId: string }> {
    const member = asker((await logIn('reviewer')).access_token)
    const { data: paperId } = await member('POST everyday/getEveryDayQuestionList', about)
    return { member, answerId: (await member('POST paper/startAnswer', { paperId, paperType: PAPER_TYPE.daily })).data }
  }
  // Starts a paper and leaves it there, without fetching its card.
  await begin()
  // Papers go by weekday, so seven days later the same one comes up and is started a second time.
  vi.setSystemTime(addDays(new Date(), 7))
  const { member, answerId } = await begin()
  await member('GET paper/getAnswerCard', { answerId })
  await member('POST paper/paperSubmit', { answerId })
  expect((await member('POST everyday/getData', about)).data.isClock).toBe(1)
})

it('a guest sees days without marks and a ranking without a place of their own; a lapsed login is none', async () => {
  const guest = asker()
  expect((await guest('POST everyday/getData', about)).data).toMatchObject({ isClock: -1, clockDay: 0 })
  const { data: days } = await guest(`GET everyday/getClockList/${SUBJECT}`)
  expect(days.map(({ isClock }: Data) => isClock)).toEqual(Array(15).fill(0))
  const { data: places } = await guest(`GET everyday/getTopList/${SUBJECT}`)
  // The first entry is the asker's own place, which a guest lacks; the others follow it.
  expect(places[0]).toBeNull()
  expect(places.length).toBeGreaterThan(100)
  expect((await guest('POST everyday/getEveryDayQuestionList', about)).code).toBe(401)
  expect((await asker('lapsed')('POST everyday/getData', about)).code).toBe(401)
})

it('no subject asks the same on two days in a row', () => {
  // Runs over the subjects of every major in the data, so a newly added subject is checked too.
  const subjects = categories.flatMap(({ majors }) => majors.flatMap((major) => major.subjects.map(({ subjectId }) => subjectId)))
  for (const subjectId of subjects) {
    const papers = papersOf(subjectId).filter(({ paperType }) => paperType === PAPER_TYPE.daily)
    for (const [day, { questionIds }] of papers.entries()) {
      expect(questionIds).toHaveLength(5)
      // The index is the weekday, with Sunday as 0, and the remainder lets Saturday (6) meet
      // Sunday (0). Order counts in the comparison: the same five questions in another order pass
      // as different.
      expect(questionIds, String(subjectId)).not.toEqual(papers[(day + 1) % 7]!.questionIds)
    }
  }
})
