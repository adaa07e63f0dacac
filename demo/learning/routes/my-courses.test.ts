/*
 * Asks the demo over HTTP for a learner's courses, lives, study records and agreements, and checks
 * the answers. A test makes its own person with memberLike() and works through the `send` and
 * `rows` it returns, so that one test can study or order without changing what another expects.
 * The ids and counts rest on the demo's data for the person that was copied; whoever changes that
 * data has to look here too.
 */
import { describe, expect, it } from 'vitest'
import type { LearningInfo, LectureRecord, MyCourse, MyMajors } from '../../../src/services/learning/my-courses'
import { PASSWORD, people, type Who } from '../../data/members'
import { dayText, monthDayText } from '../../dates'
import { ask, askToken } from '../../testing'

const COURSES = 'GET /api-pro/school/member/getMyCourse'
const LIVES = 'GET /api-pro/school/member/getMyLiveCourse'
const RECORDS = 'GET /api-pro/school/member/videoLog/queryVideoLog'

/** Somebody like that person: what they do is seen by no other test. */
async function memberLike(who: Who) {
  const { account } = (await ask('POST /demo/people', { like: who })).body
  const school = { orgId: people[who].schools[0] }
  const { access_token: token, user_id: userId } = await askToken({ grant_type: 'password', userName: account, password: PASSWORD }, school)
  // `data` comes last and can replace the page size; 100 rows otherwise spare the tests from
  // paging. Only the body comes back, so refusals are seen by its `code`.
  const send = async (route: string, data: object = {}) => (await ask(route, { userId, pageSize: 100, ...data }, { ...school, token })).body
  const rows = async <Row = MyCourse>(route: string, data?: object): Promise<Row[]> => (await send(route, data)).rows
  return { userId, send, rows }
}

const idsOf = (rows: { courseId: unknown }[]) => rows.map(({ courseId }) => courseId)

describe('the courses of a learner', () => {
  it('are in every state that a list can show', async () => {
    const { rows } = await memberLike('daily')
    const all = await rows(COURSES, { specialtyId: 1401 })
    expect(all.length).toBeGreaterThan(10)
    const states = { isValid: [0, 1], completeStatus: [0, 1, 2], agreementStatus: [0, 1] }
    // The sets must be equal, so a state that no course shows fails as much as one that isn't
    // listed.
    for (const [name, values] of Object.entries(states)) {
      expect(new Set(all.map((row) => row[name as keyof MyCourse])), name).toEqual(new Set(values))
    }
    expect(new Set(all.map(({ courseType }) => courseType))).toEqual(new Set([1, 5]))
  })

  it.each([['course', COURSES], ['live', LIVES]])('can be filtered by what the answer about each %s offers', async (kind, list) => {
    const { send, rows } = await memberLike('daily')
    const { majors, year }: MyMajors = (await send(`GET /api-pro/school/member/course/major/${kind}`)).data
    const all = idsOf(await rows(list)).sort()
    const byMajor = await Promise.all(majors.map(({ specialtyId }) => rows(list, { majorId: specialtyId })))
    const byYear = await Promise.all(year.map((relateYear) => rows(list, { relateYear })))
    expect(majors.length).toBe(2)
    // Put together, the parts must give the whole list again: a course that no filter finds, or
    // that two find, breaks the comparison. Both sides are sorted because the joined parts can
    // come in another order.
    for (const parts of [byMajor, byYear]) {
      expect(parts.every((part) => part.length)).toBe(true)
      expect(idsOf(parts.flat()).sort()).toEqual(all)
    }
  })

  // The empty list for another exam shows that a filter without a match doesn't fall back to
  // everything.
  it.each([
    ['a subject', { subjectId: 11044 }, [110406, 110430]],
    ['a subject that comes with a package', { subjectId: 11013 }, [110101]],
    ['another exam', { majorId: 1401 }, []],
  ])('are those of %s when the learner wants that', async (_, filter, ids) => {
    const { rows } = await memberLike('daily')
    expect(idsOf(await rows(COURSES, filter))).toEqual(ids)
  })

  it('of a year of the public course are found by it', async () => {
    const { send, rows } = await memberLike('otherSchool')
    const year = new Date().getFullYear()
    // Built from the clock, so that it holds in other years: 2024 gives 202403.
    const courseId = year * 100 + 3
    expect((await send('POST /api-pro/school/member/addFreeOrder', { courseId })).data).toEqual({ status: 1 })
    expect(idsOf(await rows(COURSES, { majorId: year }))).toEqual([courseId])
  })
})

it('lives are those that were booked or came with a package, from the one on the air to the oldest replay', async () => {
  const { rows } = await memberLike('daily')
  const lives = await rows(LIVES)
  expect(lives).toEqual(await rows(COURSES, { courseType: 2 }))
  expect(idsOf(lives)).toEqual(expect.arrayContaining([110109, 110411, 110141]))
  const marks = lives.map(({ liveStatus }) => liveStatus)
  // Rebuilds the expected order from the marks themselves: one 1, then the 3s, then the 2s. [1, 3,
  // 2, 3] would fail against [1, 3, 3, 2], and so would a second 1.
  expect(marks).toEqual([1, ...marks.filter((mark) => mark === 3), ...marks.filter((mark) => mark === 2)])
  expect(new Set(marks).size).toBe(3)
  expect(lives[0]!.liveDateDay).toBe(monthDayText(new Date()))
  // One that isn't over goes on.
  expect(lives.map(({ completeStatus }) => completeStatus)).toEqual(marks.map((mark) => (mark === 2 ? 1 : 0)))
})

it('what has been booked may be studied; what has expired may only be tried, and says so', async () => {
  const { send } = await memberLike('daily')
  const statusOf = async (courseId: number) => (await send('GET /api-pro/school/course/info', { courseId })).data.useStatus
  expect([await statusOf(110411), await statusOf(110405)]).toEqual([2, 0])
  // A video id is the course, two digits for the lesson and one more: lesson 3 of 110405 gives
  // 110405030. Lesson 1 can be tried; lesson 3 is refused in the body's `code`.
  const [trial, other] = await Promise.all(
    [1, 3].map((lesson) => send('GET /api-pro/school/course/video/playUrls', { videoId: (110405 * 100 + lesson) * 10 })),
  )
  expect([trial.code, other.code, other.msg]).toEqual([200, 500, '该课程已过期'])
})

describe('what somebody has studied', () => {
  const today = dayText(new Date())
  const digits = today.replaceAll('-', '')

  it('is listed once for each lesson, the last watched first, with a day that goes on over two pages', async () => {
    const { rows } = await memberLike('daily')
    const [first, second] = await Promise.all([1, 2].map((pageNum) => rows<LectureRecord>(RECORDS, { pageNum, pageSize: 10 })))
    const dayOf = ({ createTime }: LectureRecord) => createTime!.slice(0, 10)
    // Page one ends on the day that page two begins with, so the data must have an evening that
    // paging cuts in two.
    expect(dayOf(first!.at(-1)!)).toBe(dayOf(second![0]!))
    const all = await rows<LectureRecord>(RECORDS)
    expect(all.map(({ createTime }) => createTime)).toEqual(all.map(({ createTime }) => createTime).sort().reverse())
    expect(new Set(all.map(({ moduleId }) => moduleId)).size).toBe(all.length)
    expect(new Set(all.map(({ isValid }) => isValid))).toEqual(new Set([0, 1]))
    const ofSubject = await rows<LectureRecord>(RECORDS, { subjectId: 11011 })
    expect(new Set(idsOf(ofSubject))).toEqual(new Set([110103]))
  })

  it('grows with each report: record, minutes, marked day, progress and figures', async () => {
    const { userId, send, rows } = await memberLike('daily')
    // Taken before and after the report, so that the test compares growth instead of fixed
    // figures.
    const look = async () => ({
      figures: (await send('GET /api-pro/school/member/videoLog/statistics')).data as LearningInfo,
      week: (await send('POST /api-pro/school/member/learn/record', { date: digits })).data.map(({ time }: { time: number }) => time),
      days: (await send('POST /api-pro/school/member/learn/days', { date: digits.slice(0, 6) })).data,
      process: (await rows(COURSES)).find(({ courseId }) => courseId === 110404)!.learnProcess!,
    })
    const before = await look()
    expect(before.week).toHaveLength(7)
    // The seven days end today: the copied person studied yesterday and not yet today, which makes
    // the 60 seconds below stand out.
    expect([before.week[5] > 0, before.week[6], before.figures.todayTime]).toEqual([true, 0, 0])
    // The id is course 110404, lesson 10. Place (120) and time spent (60) differ, so that the
    // checks can tell them apart: the first moves the progress, the second the seconds of the day.
    const report = { memberId: userId, moduleId: 11040410, playTime: 120, countTimePlay: 60 }
    expect((await send('POST /api-pro/school/member/videoLog/addVideoLog', report)).code).toBe(200)

    const after = await look()
    expect(after.week).toEqual([...before.week.slice(0, 6), 60])
    expect(after.days).toEqual([...before.days, today])
    expect(after.process).toBeGreaterThan(before.process)
    // Second 120 is the film's end, so one more lesson counts as finished, and today is a new day
    // of study.
    expect(after.figures).toEqual({
      todayTime: 60,
      totalTime: before.figures.totalTime + 60,
      endCourse: before.figures.endCourse + 1,
      consecutiveDay: before.figures.consecutiveDay + 1,
    })
    const [newest] = await rows<LectureRecord>(RECORDS)
    expect(newest).toMatchObject({ moduleId: 11040410, playTime: 120, playEnd: 1, useStatus: 2 })
    expect(newest!.createTime!.slice(0, 10)).toBe(today)

    // Who watches it again is at another place, and has learnt no less.
    await send('POST /api-pro/school/member/videoLog/addVideoLog', { ...report, playTime: 6, countTimePlay: 0 })
    const [again] = await rows<LectureRecord>(RECORDS)
    // Going back to second 6 moves `playTime`, while `playProcess` keeps the furthest place, as
    // recordOf() takes the larger of the two.
    expect(again).toMatchObject({ moduleId: 11040410, playTime: 6, playProcess: 100 })
    expect((await look()).process).toBe(after.process)
  })

  // Three have the wrong length; '20241399' has the right one but names month 13.
  it.each(['', '2024', '20241399', 'today'])('isn’t told of the day “%s”', async (date) => {
    const { send } = await memberLike('learner')
    expect((await send('POST /api-pro/school/member/learn/record', { date })).code).toBe(400)
  })
})

it('an agreement and a contract wait for whom they bind, and close their course', async () => {
  const waiting = async (who: Who) => {
    const { send, rows } = await memberLike(who)
    const { agreementList, contractList } = (await send('GET /api-pro/school/member/agreement/getUnSignAgreementInfo')).data
    return [agreementList.length, contractList.length, (await rows(COURSES)).filter(({ agreementStatus }) => agreementStatus === 1).length]
  }
  // Agreements, contracts and closed courses of each: 'unsigned' has two contracts and two closed
  // courses, while 'owner' has nothing waiting and nothing closed.
  expect(await Promise.all((['daily', 'unsigned', 'owner'] as const).map(waiting))).toEqual([[1, 0, 1], [0, 2, 2], [0, 0, 0]])
})
