/*
 * Tests the yearly training and the counting of studied time through the routes, as a client would
 * use them. Each test logs in by itself and hands the resulting token to its requests, so what one
 * request changes is seen by the next. Covered are the filters of the exams, the certificates and
 * their pictures, the exam papers, the times of a week and the reports of watched videos.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { ask, logIn, logInLike, type Sender } from '../../testing'

const EXAMS = 'GET /api-pro/school/technical/getMyTechnicalExam'
const DETAILS = 'GET /api-pro/school/technical/selectYearCertificationDetails'
const PICTURE = 'GET /api-pro/school/technical/generateYearCertification'
const REPORT = 'POST /api-pro/school/member/videoLog/addVideoLog'
const WEEK = 'POST /api-pro/school/member/learn/record'
const PACKAGE_WEEK = 'POST /api-pro/school/member/meal/learn/record'

// The last test moves the clock; without this, a test added after it would run at the wrong time.
afterEach(() => void vi.useRealTimers())

const thisYear = new Date().getFullYear()

async function trainee(): Promise<Sender & { userId: number }> {
  const { access_token, user_id } = await logIn('trainee', { orgId: 900 })
  return { token: access_token, orgId: 900, userId: user_id }
}

// Range 1 ends at five hours and range 2 reaches from there to ten, so all three exams lie above
// five and none above ten.
it.each<[string, object, number]>([
  ['all', {}, 3],
  ['of a year', { year: thisYear }, 2],
  ['up to five hours', { houseRange: 1 }, 0],
  ['of more', { houseRange: 2 }, 3],
  ['by a part of the name', { courseName: '诚信' }, 1],
  ['still to be sat', { status: 1 }, 1],
])('tells the exams of the yearly training: %s', async (_, filter, count) => {
  expect((await ask(EXAMS, filter, await trainee())).body.rows).toHaveLength(count)
})

it('shows a certificate only to its member, and to who has been given its address', async () => {
  const own = await trainee()
  const year = thisYear - 1
  // Of this year's two courses no exam is passed.
  expect((await ask(DETAILS, { year: thisYear, courseType: 2 }, own)).body.data).toEqual([])
  // Without a finished course there is no address at all, while the list of details is merely
  // empty.
  expect((await ask(PICTURE, { year: thisYear, courseType: 2 }, own)).body.code).toBe(500)
  expect((await ask(DETAILS, { year, courseType: 2 }, own)).body.data).toHaveLength(1)
  // A plain user id does not open the details, even of a year that has some: the link needs a key
  // in its place.
  expect((await ask(DETAILS, { year, memberId: own.userId })).body).toMatchObject({ code: 404 })
  // The details for the proof of hours can be edited freely. The picture asked for afterwards must
  // still bear the member's own name.
  await ask('POST /api-pro/school/member/updateProofLearningMemberInfo', { name: '别人', phoneNumber: '', cardNumber: '' }, own)
  const picture: string = (await ask(PICTURE, { year, courseType: 2 }, own)).body.data
  expect(await (await fetch(picture)).text()).toContain('沐岚')
  // Three changed addresses: the user id in place of the key, the next year, in which nothing is
  // passed, and the key alone without saying which certificate.
  for (const other of [picture.replace(/[^/]+?-/, `${own.userId}-`), picture.replace(String(year), String(year + 1)), picture.replace(/-.*/, '.svg')]) {
    expect((await fetch(other)).status).toBe(404)
  }
})

it('keeps an exam passed, whatever is tried again, and tells nobody its questions before', async () => {
  const own = await trainee()
  const exams = async () => (await ask(EXAMS, {}, own)).body.rows as { status: number; paperId: number }[]
  const before = await exams()
  const start = async (paperId: number, examType: number) => (await ask('POST /api-pro/exam/paper/startAnswer', { paperId, paperType: 2, examType }, own)).body
  const passed = before.find(({ status }) => status === 2)!.paperId
  // The passed exam is sat again and handed in without an answer. The comparison at the end shows
  // that this leaves its status as it was.
  const answerId = (await start(passed, 1)).data
  await ask('GET /api-pro/exam/paper/getAnswerCard', { answerId }, own)
  expect((await ask('POST /api-pro/exam/paper/paperSubmit', { answerId }, own)).body.code).toBe(200)

  // An exam still to be sat does not start with exam type 0, nor does it show its card. Asking for
  // its questions is no error but yields an empty list.
  const paperKnowId = before.find(({ status }) => status === 1)!.paperId
  expect((await start(paperKnowId, 0)).code).toBe(403)
  expect((await ask('GET /api-pro/exam/paper/getAnswerCard', { paperKnowId }, own)).body.code).toBe(403)
  expect((await ask('GET /api-pro/exam/paper/getQuestions', { paperId: paperKnowId, ids: `${thisYear}10001` }, own)).body.data).toEqual([])
  expect(await exams()).toEqual(before)
})

it('counts for a package only what was studied in its courses', async () => {
  const sender = { token: (await logInLike('daily')).access_token }
  const today = new Date()
  // Month and day are padded to two digits: 5 March 2025 becomes 20250305.
  const date = [today.getFullYear(), today.getMonth() + 1, today.getDate()].map((part) => String(part).padStart(2, '0')).join('')
  const [all, own] = await Promise.all([ask(WEEK, { date }, sender), ask(PACKAGE_WEEK, { date, mealId: 110101 }, sender)])
  const times = ({ body }: typeof all): number[] => body.data.map(({ time }: { time: number }) => time)
  // Yesterday it was one of its courses, the day before another one, of another exam.
  expect(times(own).slice(4)).toEqual([0, times(all)[5], 0])
  // Some time must have been studied on that day, or the package's 0 for it would prove nothing.
  expect(times(all)[4]).toBeGreaterThan(0)
})

it('counts the hours of whoever has watched the lessons, not of who only reports their ends', async () => {
  const { access_token: token, user_id: memberId } = await logInLike('owner')
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body.data
  const { chapters } = await send('GET /api-pro/school/course/info', { courseId: 110131 })
  const lessons: { chapterId: number; videoId?: number }[] = chapters.flatMap(({ childrens }: { childrens: object[] }) => childrens)
  // Reports 480 seconds for every lesson, one after the other, then returns the courses that count
  // as finished.
  const report = async (): Promise<unknown[]> => {
    for (const { chapterId: moduleId } of lessons) await send(REPORT, { memberId, moduleId, playTime: 480, countTimePlay: 480 })
    return send(DETAILS)
  }
  expect(await report()).toEqual([])
  // Asking for the videos is not enough either, as no time has passed since.
  for (const { videoId } of lessons) await send('GET /api-pro/school/course/video/playUrls', { videoId })
  expect(await report()).toEqual([])
  // Only the date is moved, since no fake timers are on; requests go on as usual. After these four
  // minutes the same reports count.
  vi.setSystemTime(Date.now() + 4 * 60_000)
  expect(await report()).toMatchObject([{ courseName: expect.stringContaining('考前串讲班') }])
})
