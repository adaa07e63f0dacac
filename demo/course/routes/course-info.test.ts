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
const lessonsOf = async (courseId: number, sender?: Sender): Promise<Lesson[]> =>
  (await infoOf(courseId, sender)).chapters.flatMap((section: Lesson) => section.childrens)

it('opens the packages of the yearly training, which has no subjects', async () => {
  const { courseName } = await infoOf(new Date().getFullYear() * 100 + 1, { orgId: 900 })
  expect(courseName).toContain('公需课')
})

it('opens every course of the lists with two trials that play, or in the year before', async () => {
  const seen = new Set<string>()
  const { body } = await ask('GET /api-pro/school/course/list', { majorId: 1101, pageSize: 500 })
  for (const { courseId, courseName } of body.rows) {
    const { rows: years } = (await ask('GET /api-pro/school/course/selectCourseRelevance', { courseId })).body
    const lessons = (await Promise.all(years.map((year: Lesson & { courseId: number }) => lessonsOf(year.courseId)))).flat()
    const films = lessons.filter(({ isAudition, videoId, ccVideoId }) => isAudition && (videoId || ccVideoId)).slice(0, 2)
    const urls = await Promise.all(films.map(async ({ videoId, ccVideoId }) => (await ask(URLS, { videoId: ccVideoId ?? videoId })).body.data[0].playURL))
    expect(new Set(urls).size, courseName).toBe(2)
    for (const url of urls) seen.add(url)
  }
  for (const url of seen) {
    const { ok, body } = await fetch(url)
    expect(ok, url).toBe(true)
    await body?.cancel()
  }
})

describe('where a lesson plays from is told', () => {
  const [trial, locked] = [0, 2]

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
    const school = courseId === 160102 ? 900 : orgId
    const { videoId } = (await lessonsOf(courseId, { orgId: school }))[lesson]!
    const { body } = await ask(URLS, { videoId }, { orgId, token })
    expect(refusal ? body.msg : body.data[0].playURL).toMatch(refusal ?? /\.mp4$/)
  })

  it('who owns another year of the course', async () => {
    const { access_token: token } = await logIn('owner')
    const renewed = (await infoOf(PACKAGE)).courses.find(({ courseName }: { courseName: string }) => courseName.includes('新教材'))
    const { rows } = (await ask('GET /api-pro/school/course/selectCourseRelevance', { courseId: renewed.courseId })).body
    expect(await lessonsOf(renewed.courseId)).toEqual([])
    const { videoId } = (await lessonsOf(rows[1].courseId))[locked]!
    expect((await ask(URLS, { videoId })).body.code).toBe(500)
    expect((await ask(URLS, { videoId }, { token })).body.code).toBe(200)
  })
})

it('says of an owner’s course that it is theirs, and where its handouts lie, which open to nobody else', async () => {
  const [{ access_token: token }, { access_token: stranger }] = [await logIn('owner'), await logIn('learner')]
  expect((await infoOf(CLASS)).useStatus).toBe(0)
  expect((await infoOf(CLASS)).files.some(({ link }: { link: string }) => link.includes('/'))).toBe(false)
  const own = await infoOf(CLASS, { token })
  expect(own.useStatus).toBe(2)
  for (const { link } of own.files) {
    const opened = await Promise.all([token, stranger, undefined].map((viewer) => openAs(viewer, link)))
    expect(opened.map(({ status }) => status), link).toEqual([200, 403, 403])
  }
})

it('has a lesson that is live in the first half of each minute', async () => {
  const trialClass = (await infoOf(PACKAGE)).courses.find(({ courseName }: { courseName: string }) => courseName.includes('直播体验'))
  const second = new Date().getSeconds()
  const lesson = (await lessonsOf(trialClass.courseId)).find(({ liveStatus }) => liveStatus)!
  const [start, end] = [lesson.liveStartTime, lesson.liveEndTime].map((text) => new Date(text).getTime())
  expect(end! - start!).toBe(30_000)
  // Unless the half changes just now.
  if (second % 30 < 29) expect(lesson.liveStatus).toBe(second < 30 ? 1 : 2)
  expect(start! > Date.now()).toBe(lesson.liveStatus === 2)
})

describe('what a member studies', () => {
  const report = { courseId: CLASS, totalTime: 120 }
  const logs = async (token: string) => (await ask(LOGS, { courseId: CLASS }, { token })).body.data

  /** Reports of a new member's first two lessons, made so many seconds after one another. */
  async function study(phone: string) {
    const { access_token: token, user_id: memberId } = await signUp(phone)
    const lessons = await lessonsOf(CLASS)
    const start = Date.now() - 3_600_000
    const send = async (lesson: 0 | 1, reportId: string, second: number, playTime?: number, more = {}) => {
      const own = { memberId, moduleId: lessons[lesson]!.chapterId, reportId, studiedAt: start + second * 1000, playTime, countTimePlay: 60 }
      return (await ask(REPORT, { ...report, ...own, ...more }, { token })).body.data
    }
    return { send, records: () => logs(token), ids: lessons.map(({ chapterId }) => chapterId) }
  }

  it('is one record for each lesson, the last watched first, and each report counts once', async () => {
    const { send, records, ids } = await study('13600000021')
    await send(0, 'a', 60, 60)
    await send(1, 'b', 120, 50)
    const { id } = await send(0, 'c', 180, 120)
    await send(0, 'c', 180, 120, { id })
    await send(0, 'd', 185, 30, { id, countTimePlay: 5 })
    expect(await records()).toMatchObject([
      { moduleId: ids[0], playTime: 30, countTimePlay: 125, playEnd: 1, maxPlayProcess: 100 },
      { moduleId: ids[1], playTime: 50, countTimePlay: 60, playEnd: 0 },
    ])
  })

  it('goes on at the newest place, whatever arrives last', async () => {
    const { send, records, ids } = await study('13600000023')
    await send(0, 'tunnel', 60, 4)
    await send(0, 'other phone', 600, 99)
    await send(0, 'tunnel', 60, 4)
    await send(1, 'later', 700, 20)
    await send(0, 'another tunnel', 300, 50)
    await send(0, 'a phone on which the film stands still', 800)
    expect(await records()).toMatchObject([
      { moduleId: ids[1], playTime: 20 },
      { moduleId: ids[0], playTime: 99, countTimePlay: 240 },
    ])
  })

  it('goes on where it was left after a lesson that began without knowing that', async () => {
    const { send, records, ids } = await study('13600000024')
    await send(1, 'a', 60, 50)
    await send(1, 'b', 120, 10, { onlyForward: true })
    await send(0, 'c', 180, 10, { onlyForward: true })
    expect(await records()).toMatchObject([{ moduleId: ids[1], playTime: 50, countTimePlay: 120 }, { moduleId: ids[0], playTime: 10 }])
    await send(0, 'd', 240, 70, { onlyForward: true })
    expect((await records())[0]).toMatchObject({ moduleId: ids[0], playTime: 70 })
  })

  it('is no longer than the lesson, nor than the time since the report before', async () => {
    const { send } = await study('13600000025')
    expect(await send(0, 'a', 0, 99999, { countTimePlay: 1e9, totalTime: 1 })).toMatchObject({ playTime: 120, totalTime: 120, countTimePlay: 120 })
    expect(await send(0, 'b', 7, -5, { countTimePlay: 1e9 })).toMatchObject({ playTime: 0, countTimePlay: 127 })
    expect(await send(0, 'c', 20, 5, { countTimePlay: -60 })).toMatchObject({ playTime: 5, countTimePlay: 127 })
  })

  it('belongs to the token’s member, who may watch the lesson', async () => {
    const { access_token: token, user_id: memberId } = await signUp('13600000022')
    const [trial, , locked] = await lessonsOf(CLASS)
    const send = (data: object, sender = { token }) => ask(REPORT, { ...report, playTime: 9, countTimePlay: 9, memberId, ...data }, sender)
    expect((await send({ moduleId: trial!.chapterId }, { token: '' })).status).toBe(401)
    expect((await send({ moduleId: trial!.chapterId, memberId: memberId - 1 })).body.code).toBe(403)
    expect((await send({ moduleId: locked!.chapterId })).body.code).toBe(500)
    expect(await logs(token)).toEqual([])
  })
})
