/*
 * Checks over HTTP what guests, learners and owners are told of a course, where its lessons play
 * from, and what is recorded when they are watched. Most tests first read the course, because its
 * chapters give the video and chapter ids that the later requests need. Tests that write records
 * sign up a member of their own, so that they know which records to expect.
 */
import { describe, expect, it } from 'vitest'
import { ask, logIn, openAs, signUp, type Sender } from '../../testing'

interface Lesson {
  chapterId: number
  isAudition: number
  videoId?: number
  ccVideoId?: string
  liveStatus?: number
  liveStartTime: string
  liveEndTime: string
  childrens: Lesson[]
}

const INFO = 'GET /api-pro/school/course/info'
const URLS = 'GET /api-pro/school/course/video/playUrls'
const LOGS = 'GET /api-pro/school/member/videoLog/getLogByCourseId'
const REPORT = 'POST /api-pro/school/member/videoLog/addVideoLog'

const PACKAGE = 110101
/** The first course of that package. */
const CLASS = 110103

const infoOf = async (courseId: number, sender?: Sender) => (await ask(INFO, { courseId }, sender)).body.data
/**
 * Lessons lie one level below the sections. Flattened, they keep their order, and the tests below
 * pick them by index.
 */
const lessonsOf = async (courseId: number, sender?: Sender): Promise<Lesson[]> =>
  (await infoOf(courseId, sender)).chapters.flatMap((section: Lesson) => section.childrens)

it('opens the packages of the yearly training, which has no subjects', async () => {
  // The id moves with the calendar: in 2025 it is 2025 * 100 + 1 = 202501. A fixed id would name a
  // past year's package before long.
  const { courseName } = await infoOf(new Date().getFullYear() * 100 + 1, { orgId: 900 })
  expect(courseName).toContain('公需课')
})

it('opens every course of the lists with two trials that play, or in the year before', async () => {
  const seen = new Set<string>()
  const { body } = await ask('GET /api-pro/school/course/list', { majorId: 1101, pageSize: 500 })
  for (const { courseId, courseName } of body.rows) {
    const { rows: years } = (await ask('GET /api-pro/school/course/selectCourseRelevance', { courseId })).body
    const lessons = (await Promise.all(years.map((year: Lesson & { courseId: number }) => lessonsOf(year.courseId)))).flat()
    // The trials of all years are put together before two are taken, so a course whose own year
    // has none yet passes on those of another year.
    const films = lessons.filter(({ isAudition, videoId, ccVideoId }) => isAudition && (videoId || ccVideoId)).slice(0, 2)
    const urls = await Promise.all(films.map(async ({ videoId, ccVideoId }) => (await ask(URLS, { videoId: ccVideoId ?? videoId })).body.data[0].playURL))
    // Two trials that play the same address would leave one entry in the set, and fail.
    expect(new Set(urls).size, courseName).toBe(2)
    for (const url of urls) seen.add(url)
  }
  // Courses may share films, so the addresses are gathered first and each is fetched once. The
  // status is enough, hence the body is cancelled unread.
  for (const url of seen) {
    const { ok, body } = await fetch(url)
    expect(ok, url).toBe(true)
    await body?.cancel()
  }
})

describe('where a lesson plays from is told', () => {
  const [trial, locked] = [0, 2]

  // A row names just what differs from a guest who asks at school 1184 for a lesson of CLASS. With
  // a refusal it expects that message, without one an address.
  it.each<[string, { lesson: number; courseId?: number; who?: 'learner' | 'owner' | 'otherSchool'; orgId?: number; refusal?: string }]>([
    ['a guest, of a trial', { lesson: trial }],
    ['no guest, of any other', { lesson: locked, refusal: '购买课程后，才能学习哦' }],
    ['no member either who hasn’t bought it', { lesson: locked, who: 'learner', refusal: '购买课程后，才能学习哦' }],
    ['who owns the course', { lesson: locked, who: 'owner' }],
    ['who owns its package', { lesson: locked, courseId: 110104, who: 'owner' }],
    ['no guest at a school with trials for members', { lesson: trial, courseId: 160102, orgId: 900, refusal: '登录后才能试听哦' }],
    ['its members', { lesson: trial, courseId: 160102, orgId: 900, who: 'otherSchool' }],
    ['nobody at a school without trials', { lesson: trial, courseId: 43110102, orgId: 300, refusal: '购买课程后，才能学习哦' }],
    ['nobody who names another school than the course’s', { lesson: trial, courseId: 160102, refusal: '课程不存在或已下架' }],
  ])('%s', async (_, { lesson, courseId = CLASS, who, orgId = 1184, refusal }) => {
    const token = who && (await logIn(who, { orgId })).access_token
    // The lessons of 160102 are read at school 900 even where the row asks for the address at
    // 1184. Otherwise reading the course would already fail, and the refusal of the address itself
    // would go untested.
    const school = courseId === 160102 ? 900 : orgId
    const { videoId } = (await lessonsOf(courseId, { orgId: school }))[lesson]!
    const { body } = await ask(URLS, { videoId }, { orgId, token })
    // The question mark in the pattern matters: a film's address has to carry a query, without
    // which it doesn't open, as the next test shows.
    expect(refusal ? body.msg : body.data[0].playURL).toMatch(refusal ?? /\.mp4\?/)
  })

  it('whoever has the address that the school has written, for playing alone', async () => {
    const { videoId } = (await lessonsOf(CLASS))[trial]!
    const { playURL } = (await ask(URLS, { videoId })).body.data[0]
    // Three changed addresses: one without its query, one in another folder and one for another
    // film. The last two keep the query, so they show that it holds for one path and not for
    // whatever it is put on.
    const others = [playURL.split('?')[0], playURL.replace('videos/', 'videos/whole/'), playURL.replace(/[\w-]+\.mp4/, 'methods-360.mp4')]
    expect(await Promise.all([playURL, ...others].map(async (address) => (await fetch(address)).ok))).toEqual([true, false, false, false])
  })

  it('who owns another year of the course', async () => {
    const { access_token: token } = await logIn('owner')
    const renewed = (await infoOf(PACKAGE)).courses.find(({ courseName }: { courseName: string }) => courseName.includes('新教材'))
    const { rows } = (await ask('GET /api-pro/school/course/selectCourseRelevance', { courseId: renewed.courseId })).body
    expect(await lessonsOf(renewed.courseId)).toEqual([])
    // The renewed course has no lessons of its own yet, so one is taken from another year. That it
    // is refused to a guest first shows that it is no trial, and that the token makes the
    // difference.
    const { videoId } = (await lessonsOf(rows[1].courseId))[locked]!
    expect((await ask(URLS, { videoId })).body.code).toBe(500)
    expect((await ask(URLS, { videoId }, { token })).body.code).toBe(200)
  })
})

it('says of an owner’s course that it is theirs, and where its handouts lie, which open to nobody else', async () => {
  const [{ access_token: token }, { access_token: stranger }] = [await logIn('owner'), await logIn('learner')]
  expect((await infoOf(CLASS)).useStatus).toBe(0)
  // A guest gets the bare file name, without a slash, and so can see which handouts there are but
  // not where they lie.
  expect((await infoOf(CLASS)).files.some(({ link }: { link: string }) => link.includes('/'))).toBe(false)
  const own = await infoOf(CLASS, { token })
  expect(own.useStatus).toBe(2)
  for (const { link } of own.files) {
    // The same link is opened by the owner, by another member and without a token: having the link
    // isn't enough.
    const opened = await Promise.all([token, stranger, undefined].map((viewer) => openAs(viewer, link)))
    expect(opened.map(({ status }) => status), link).toEqual([200, 403, 403])
  }
})

it('has a lesson that is live in the first half of each minute', async () => {
  const trialClass = (await infoOf(PACKAGE)).courses.find(({ courseName }: { courseName: string }) => courseName.includes('直播体验'))
  // Taken before the lesson is asked for, so a request that crosses second 30 or 0 could get the
  // other status. At second 12 status 1 is expected, at second 41 status 2; at 29 and 59 nothing
  // is compared.
  const second = new Date().getSeconds()
  const lesson = (await lessonsOf(trialClass.courseId)).find(({ liveStatus }) => liveStatus)!
  const [start, end] = [lesson.liveStartTime, lesson.liveEndTime].map((text) => new Date(text).getTime())
  expect(end! - start!).toBe(30_000)
  // Unless the half changes just now.
  if (second % 30 < 29) expect(lesson.liveStatus).toBe(second < 30 ? 1 : 2)
  // This holds at any second, as it compares the lesson with itself: status 2 means that the start
  // is still to come.
  expect(start! > Date.now()).toBe(lesson.liveStatus === 2)
})

describe('what a member studies', () => {
  const report = { courseId: CLASS, totalTime: 120 }
  const logs = async (token: string) => (await ask(LOGS, { courseId: CLASS }, { token })).body.data

  it('is one record for each lesson, the last watched first, which keeps what was told last', async () => {
    const { access_token: token, user_id: memberId } = await signUp('13600000021')
    const lessons = await lessonsOf(CLASS)
    const send = async (lesson: 0 | 1, playTime: number, countTimePlay: number) =>
      (await ask(REPORT, { ...report, memberId, moduleId: lessons[lesson]!.chapterId, playTime, countTimePlay }, { token })).body.data
    // The three reports must go one after another, as the order of the records and the sums depend
    // on it. This one lies far beyond the end of the film, which marks the lesson as played to its
    // end.
    await send(0, 99999, 60)
    await send(1, 50, 1e9)
    // Going back to 30 moves the position but keeps playEnd and maxPlayProcess. The counted time
    // adds up, 60 + 5 = 65, and the lesson returns to the top of the list.
    expect(await send(0, 30, 5)).toMatchObject({ playTime: 30, totalTime: 120 })
    expect(await logs(token)).toMatchObject([
      { moduleId: lessons[0]!.chapterId, playTime: 30, countTimePlay: 65, playEnd: 1, maxPlayProcess: 100 },
      { moduleId: lessons[1]!.chapterId, playTime: 50, countTimePlay: 86_400, playEnd: 0 },
    ])
    // A negative position becomes 0, and negative time takes nothing from the sum, which had been
    // held at 86,400 when 1e9 was reported.
    expect(await send(1, -5, -60)).toMatchObject({ playTime: 0, countTimePlay: 86_400 })
  })

  it('belongs to the token’s member, who may watch the lesson', async () => {
    const { access_token: token, user_id: memberId } = await signUp('13600000022')
    const [trial, , locked] = await lessonsOf(CLASS)
    // The data comes last, so a case can replace the member id; the sender is replaced as a whole.
    const send = (data: object, sender = { token }) => ask(REPORT, { ...report, playTime: 9, countTimePlay: 9, memberId, ...data }, sender)
    // Without a token the HTTP status itself is 401. The two refusals below are read from the code
    // in the body instead.
    expect((await send({ moduleId: trial!.chapterId }, { token: '' })).status).toBe(401)
    expect((await send({ moduleId: trial!.chapterId, memberId: memberId - 1 })).body.code).toBe(403)
    expect((await send({ moduleId: locked!.chapterId })).body.code).toBe(500)
    // None of the three refused reports may leave a record behind.
    expect(await logs(token)).toEqual([])
  })
})
