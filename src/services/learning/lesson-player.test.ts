/*
 * Plays out a learner's dealings with a course page against `useLessonPlayer`, with the calls to
 * the school replaced by a list that the test answers by hand. A test opens a page, taps or
 * resumes, then answers the open calls in the order it wants, so that late, lost and crossing
 * answers can be brought about. Film events and the clock are driven by hand as well: a position
 * comes from `videoTime`, studied seconds from the fake timers. The list of calls, the opened
 * pages and the faked phone are shared by the tests, so what one leaves open or changed has to be
 * cleared before the next.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { messages, phone, storage } from '@/runtime'
import type { OpenedPage } from '@/runtime/pages/opened-page'
import { finished, keepFilms } from '@/services/downloads/testing'
import { useDownloads } from '@/store/downloads'
import type { Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { keepPlace } from './learning-records'
import { useLessonPlayer, type PlayedCourse } from './lesson-player'
import { beforeNearlyOver } from './resume'
import { heard } from './testing'

/**
 * One call that waits for its answer. Nothing goes on for the caller until the test calls
 * `answer`, so a call left alone stands for a slow network.
 */
interface Asked {
  path: string
  params: Record<string, unknown>
  answer: (reply: object) => void
}

/**
 * Vitest moves `vi.mock` above the imports, and the factory below needs this list, so it has to be
 * hoisted too. Tests take calls out with `splice`, since the mock goes on pushing into this same
 * array.
 */
const { asked } = vi.hoisted(() => ({ asked: [] as Asked[] }))

// Whatever endpoint a module makes while it loads becomes a recorder here. Only the last part of
// the path is kept, which is why tests speak of `playUrls` or `addVideoLog`. The reply passes
// through `heard` before the caller gets it.
vi.mock('@/calls/request', () => ({
  endpoint: (_method: string, path: string) => (params: Record<string, unknown>) =>
    new Promise<object>((answer) => asked.push({ path: path.split('/').at(-1)!, params, answer })).then(heard),
}))

const pages: OpenedPage[] = []

/**
 * A recorded lesson that may be tried without buying, unless `own` says otherwise. Its `videoId`
 * equals its `chapterId`; what has no film of its own sets that to null.
 */
const lesson = (chapterId: number, own: Partial<Chapter> = {}): Chapter => ({
  chapterId, chapterName: `第${chapterId}节`, childrens: [], type: 1, videoId: chapterId, isAudition: 1, liveStatus: 0, ...own,
})
/**
 * The duration is fixed at 600 seconds, so percentages are easy to work out: second 60 is 10
 * percent, second 75 is 12.5.
 */
const event = (currentTime: number) => ({ detail: { currentTime, duration: 600 } })

/**
 * `own` replaces whole fields of the course: a test that gives a `viewer` has to give all it needs
 * of it, as nothing is merged inside.
 */
function openCoursePage(own: Partial<PlayedCourse> = {}) {
  const course = {
    courseId: 5, studiedAs: 5, isAudition: 1,
    chapters: [lesson(1), lesson(2), lesson(3)],
    viewer: { isLogin: true, isOwner: false, auditionType: 0 },
  }
  // The user is set before the player is made. The course is built anew whenever the player reads
  // it, so a reactive `own` is read at that moment and a later change of it reaches the player.
  const opened = openPage(() => {
    useSession().setUserInfo({ userId: 7 })
    return useLessonPlayer(() => ({ ...course, ...own }))
  })
  pages.push(opened.page)
  return opened
}

const openCourse = (own?: Partial<PlayedCourse>) => openCoursePage(own).result

/**
 * Takes the oldest open call of that path out of `asked` and answers it, so what remains in the
 * list is still waiting. Advancing by 0 lets the promises behind the answer run before the test
 * looks. The parameters come back so that a test can check what was sent.
 */
async function answer(path: string, reply: object): Promise<Asked['params']> {
  const index = asked.findIndex((call) => call.path === path)
  const [call] = asked.splice(index, 1)
  call!.answer(reply)
  await vi.advanceTimersByTimeAsync(0)
  return call!.params
}

/**
 * Lets promises, watchers and timers that are due run, without any time passing that could count
 * as studied.
 */
const settle = (): Promise<unknown> => vi.advanceTimersByTimeAsync(0)

/**
 * Without arguments the school answers well but offers no address: `data` is an empty list. That
 * is another case than a refusal or a lost call.
 */
const urls = (...definitions: string[]) => ({ code: 200, data: definitions.map((definition) => ({ definition, playURL: `${definition}.mp4` })) })
const logs = (...data: object[]) => ({ code: 200, data })

// Minutes of studying pass in an instant this way. `answer` and `settle` also rely on it, as they
// advance the fake clock.
beforeEach(() => void vi.useFakeTimers())

// The calls about a course go one after another, also those of the next test.
afterEach(async () => {
  for (const page of pages.splice(0)) page.close()
  // An answer can set off the next call, so this goes on until none is left. The inner `splice(0)`
  // takes what is open now; what is asked meanwhile lands in the emptied list and gets its turn in
  // the next round.
  while (asked.length) {
    for (const call of asked.splice(0)) call.answer({ code: 'fail' })
    await settle()
  }
})

// `plays` is the expected lesson and `from` its first second. A place at the very end, 600 of 600,
// becomes 598, so that the film doesn't end as it starts. A second from a link holds only where
// the wanted lesson has no record: 70 beats the record of lesson 2, but gives way to 125 in a
// record of lesson 3 itself. NaN counts as no second.
test.each<[string, object[], { wanted?: { moduleId?: number; playTime?: number }; plays: number; from: number }]>([
  ['where the learner stopped', [{ moduleId: 2, playTime: 125, totalTime: 600 }], { plays: 2, from: 125 }],
  ['shortly before the end of what is finished', [{ moduleId: 2, playTime: 600, totalTime: 600 }], { plays: 2, from: 598 }],
  ['with the first trial when there is no record', [], { plays: 1, from: 0 }],
  ['with the first trial when that lesson is gone', [{ moduleId: 9, playTime: 125, totalTime: 600 }], { plays: 1, from: 0 }],
  ['with the wanted lesson', [{ moduleId: 2, playTime: 125, totalTime: 600 }], { wanted: { moduleId: 3, playTime: 70 }, plays: 3, from: 70 }],
  ['at the beginning when a link names no second', [], { wanted: { moduleId: 3, playTime: NaN }, plays: 3, from: 0 }],
  ['with the wanted lesson at its own record', [{ moduleId: 3, playTime: 125, totalTime: 600 }], { wanted: { moduleId: 3, playTime: 70 }, plays: 3, from: 125 }],
])('a course goes on %s', async (_, records, { wanted, plays, from }) => {
  const player = openCourse()
  // Not awaited: the promise can't settle before the calls below are answered, and the test would
  // hang. Where `playChapter` is awaited further down, nothing has to be answered first.
  void player.resume(wanted)
  await answer('getLogByCourseId', logs(...records))
  await answer('playUrls', urls('HD', 'SD'))
  expect(player.lesson).toMatchObject({ src: 'SD.mp4', initialTime: from, videoParams: { chapterId: plays, title: `第${plays}节` } })
})

// Columns: the stored choice, what the school offers, what plays. With nothing chosen SD goes
// before the better ones. A choice that isn't offered falls to another one, here FD rather than
// SD, and a name nobody knows is taken only when there is nothing else.
test.each([
  ['', ['FD', 'HD', 'SD'], 'SD'],
  ['超清', ['FD', 'HD', 'SD'], 'HD'],
  ['超清', ['FD', 'SD'], 'FD'],
  ['', ['another', 'LD'], 'LD'],
  ['', ['another'], 'another'],
])('after "%s" was chosen, a lesson in %j plays and is reported in %s', async (chosen, offered, plays) => {
  const player = openCourse()
  // Stored after the page has opened, so it has to be read when a lesson starts and not once at
  // the opening.
  if (chosen) storage.set('curDefinition', chosen)
  void player.playChapter(lesson(1))
  await answer('playUrls', urls(...offered))
  expect(player.lesson).toMatchObject({ src: `${plays}.mp4`, studied: { definition: plays } })
})

test('another definition goes on at the same second, and holds for the next lesson', async () => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('FD', 'SD'))
  player.videoTime(event(75.4))
  // The other address came with the first answer, so the change needs no call and shows at once.
  // The second is cut to a whole one: 75.4 gives 75.
  player.changeDefinition(player.lesson!.definitions[0]!)
  expect(player.lesson).toMatchObject({ src: 'FD.mp4', initialTime: 75, videoParams: { chapterId: 1 }, studied: { definition: 'FD' } })
  void player.playChapter(lesson(2))
  await answer('playUrls', urls('FD', 'SD'))
  // Without the change before, SD would have been taken from this same offer.
  expect(player.lesson).toMatchObject({ src: 'FD.mp4', initialTime: 0 })
})

test('a lesson that is on its way starts as soon as its address has come, however often it is tapped', async () => {
  const player = openCourse()
  for (const _ of [1, 2, 3]) void player.playChapter(lesson(1))
  // The second and third tap find the lesson already on its way and join it, so no further address
  // is asked for.
  expect(asked).toHaveLength(1)
  await answer('playUrls', urls('SD'))
  expect(player.lesson).toMatchObject({ src: 'SD.mp4' })
})

// `schoolDecides` lets the unowned lesson get as far as the call. After the refusal the former
// film is untouched, and `startAgain` stays undefined, as trying again would bring the same
// answer.
test('what the learner may not watch leaves them the film that plays', async () => {
  const player = openCourse({ schoolDecides: true })
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  void player.playChapter(lesson(2, { isAudition: 0 }))
  await answer('playUrls', { code: 500, msg: '购买课程后，才能学习哦' })
  expect(messages.toast?.text).toBe('购买课程后，才能学习哦')
  expect(player).toMatchObject({ lesson: { src: 'SD.mp4' }, playChapterId: 1, startingId: '', startAgain: undefined })
})

test('a lesson whose video isn’t there yet is passed over by those that follow each other, and by no tap', async () => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  player.videoEnd(event(600))
  // Lesson 2 has no address, so without any tap the address of lesson 3 is asked for, which the
  // next line answers.
  await answer('playUrls', urls())
  await answer('playUrls', urls('HD'))
  expect(player.playChapterId).toBe(3)
  void player.playChapter(lesson(2))
  await answer('playUrls', urls())
  // The same empty answer after a tap stops here: the learner asked for this lesson, so they are
  // told instead of getting another one.
  expect([player.lesson, messages.toast?.text]).toEqual([undefined, '视频暂时无法播放'])
})

test('of two lessons tapped quickly the second plays, whatever is answered last', async () => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  void player.playChapter(lesson(2))
  // Taken out by hand, since `answer` would always take the older call first and the point is the
  // reverse order. The late address of lesson 1 must neither play nor leave a `startingId` behind.
  const [first, second] = asked.splice(0)
  second!.answer(urls('SD'))
  await vi.advanceTimersByTimeAsync(0)
  first!.answer(urls('HD'))
  await vi.advanceTimersByTimeAsync(0)
  expect([player.lesson?.src, player.playChapterId, player.startingId]).toEqual(['SD.mp4', 2, ''])
})

test('a tap while the course opens goes before what would have started by itself', async () => {
  const player = openCourse()
  void player.resume()
  void player.playChapter(lesson(3))
  await answer('getLogByCourseId', logs({ moduleId: 2, playTime: 125, totalTime: 600 }))
  await answer('playUrls', urls('SD'))
  // The record points to lesson 2, yet nothing is left in `asked`: no address was requested for
  // what the tap had overtaken.
  expect([player.playChapterId, asked.length]).toEqual([3, 0])
})

// A refusal carries a text meant for the learner and is shown as it is. The text of a good answer
// without an address, or of a failed gateway, would only puzzle them, so the general message takes
// its place.
test.each<[string, object, string]>([
  ['has no address', { code: 200, msg: '操作成功', data: [] }, '视频暂时无法播放'],
  ['is refused', { code: 500, msg: '该视频正在转码' }, '该视频正在转码'],
  ['a gateway has lost', { code: 'fail', msg: '服务器内部错误：502|Bad Gateway' }, '视频暂时无法播放'],
])('a lesson that %s leaves nothing of the former one, says why, and can be tried again', async (_, reply, reason) => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  void player.playChapter(lesson(2))
  // Until that is settled the former one plays on, under its own title.
  expect(player.lesson?.videoParams.title).toBe('第1节')
  await answer('playUrls', reply)
  expect([player.lesson, player.playChapterId, messages.toast?.text]).toEqual([undefined, '', reason])
  void player.playChapter(lesson(2))
  await answer('playUrls', urls('SD'))
  expect(player.playChapterId).toBe(2)
})

test('the time goes to the lesson that was studied, and back there the film goes on, though nothing has been answered', async () => {
  const player = openCourse({ goodsId: 9 })
  // The lesson's own `courseId` goes before that of the page: the report below names course 6 and
  // not 5, while `goodsId` comes from the page.
  void player.playChapter(lesson(1, { courseId: 6 }))
  await answer('playUrls', urls('SD'))
  player.videoTime(event(30.7))
  await vi.advanceTimersByTimeAsync(30_000)
  void player.playChapter(lesson(2))
  await answer('playUrls', urls('SD'))
  await answer('getLogByCourseId', logs())
  // 30 seconds passed on the clock and the film stood at 30.7, so both figures are 30, though they
  // come from different sources. The report is still open at this point.
  expect(asked).toMatchObject([{ path: 'addVideoLog', params: { moduleId: 1, courseId: 6, goodsId: 9, playTime: 30, countTimePlay: 30 } }])
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  // The school's list was empty and the report is unanswered, so the 30 can only come from what
  // was kept on this phone.
  expect(player.lesson).toMatchObject({ initialTime: 30, videoParams: { chapterId: 1 } })
  await answer('addVideoLog', { code: 200, data: { id: 77, moduleId: 1, playTime: 30, totalTime: 600, maxPlayProcess: 50, playEnd: 1 } })
  void player.playChapter(lesson(2))
  await answer('playUrls', urls('SD'))
  // The answer about lesson 1 brought 50 and 1 for it. Lesson 2 has no record and must start from
  // zeros, not from those of the lesson before.
  expect(player.lesson?.videoParams).toMatchObject({ maxPlayProcess: 0, playEnd: 0 })
})

// An event at second 0 isn't a beginning. Though 70 seconds pass and the page is hidden, there is
// neither a report nor a record.
test('a film that never began was studied by nobody', async () => {
  const { page, result: player } = openCoursePage()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  player.videoTime(event(0))
  await vi.advanceTimersByTimeAsync(70_000)
  page.hide()
  expect([asked, player.records.videoLogs]).toEqual([[], []])
})

test('a film goes on where it has been watched on another phone, be it looked at again or started, and lets the learner go on here', async () => {
  const { page, result: player } = openCoursePage()
  const log = { id: 9, moduleId: 1, playTime: 100, totalTime: 600 }
  void player.resume()
  await answer('getLogByCourseId', logs(log))
  await answer('playUrls', urls('SD'))
  player.videoTime(event(100.2))
  page.hide()
  page.show()
  await answer('getLogByCourseId', logs({ ...log, playTime: 400 }))
  // The place moves from 100 to 400 both in the lesson and as an order to the film. `plays: false`
  // moves it without starting it, as nobody has tapped.
  expect(player).toMatchObject({ lesson: { src: 'SD.mp4', initialTime: 400 }, order: { second: 400, plays: false }, place: { playTime: 400 } })
  player.isRunning = true
  await settle()
  await answer('getLogByCourseId', logs({ ...log, playTime: 300 }))
  // Starting the film asks once more, and the newer answer holds even where it leads back, from
  // 400 to 300.
  expect(player).toMatchObject({ lesson: { initialTime: 300 }, order: { second: 300 } })
  player.videoTime(event(301))
  await vi.advanceTimersByTimeAsync(1000)
  page.hide()
  expect(await answer('addVideoLog', { code: 200, data: { ...log, playTime: 301 } })).toMatchObject({ id: 9, playTime: 301, countTimePlay: 1 })
  // The school's record now says 301, but that came from this very film, so the place it was
  // started at stays 300.
  expect(player.lesson).toMatchObject({ initialTime: 300 })
})

test('a film goes on where another page of this phone has played it meanwhile, also without a network', async () => {
  const { page, result: player } = openCoursePage()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  player.videoTime(event(205))
  await vi.advanceTimersByTimeAsync(1000)
  page.hide()
  page.show()
  // Nothing has happened between hiding and showing, so the film gets no order. Only a place that
  // has changed may move it.
  expect(player.order).toBeUndefined()
  page.hide()
  // Stands for another page that writes to the places kept on this phone. Since no call is
  // answered before the check below, the new place has to be found without the school.
  keepPlace(5, { moduleId: 1, playTime: 302, totalTime: 600 }, { courseId: 5, definition: 'SD', initialTime: 205, isAudition: 0 }, 97)
  page.show()
  expect(player).toMatchObject({ order: { second: 302, plays: false }, place: { playTime: 302 } })
})

// With an empty `courseId` there is nothing to ask about, and a page that opens before its course
// is loaded must stay quiet.
test('nobody asks for the records of a course that isn’t there yet', async () => {
  openCourse({ courseId: '', chapters: [] })
  await settle()
  expect(asked).toEqual([])
})

test('after a lesson the next one follows, after the last one nothing', async () => {
  const player = openCourse()
  void player.playChapter(lesson(2))
  await answer('playUrls', urls('SD'))
  player.videoEnd(event(600))
  await answer('playUrls', urls('SD'))
  expect([player.playChapterId, player.playEnd]).toEqual([3, false])
  player.videoEnd(event(600))
  // `playEnd` is true only once nothing follows. The calls are filtered by path, since reports and
  // requests for records may be open at the same time.
  expect([player.playChapterId, player.playEnd, asked.filter(({ path }) => path === 'playUrls').length]).toEqual([3, true, 0])
  // Finished, though its last second had been counted before.
  expect(player.records.find(3)).toMatchObject({ playEnd: 1 })
})

test('a film that has gone on here since its place was kept goes back for no other phone', async () => {
  const player = openCourse()
  void player.resume()
  await answer('getLogByCourseId', logs({ moduleId: 1, playTime: 120, totalTime: 600 }))
  await answer('playUrls', urls('SD'))
  player.isRunning = true
  await settle()
  player.videoTime(event(165))
  await answer('getLogByCourseId', logs({ moduleId: 1, playTime: 125, totalTime: 600 }))
  // The film was put at 120 and stands at 165, 45 seconds further, when the answer of 125 arrives.
  // Its own place is kept. In the next test only 3 seconds lie between 372 and 375, and there the
  // school's 80 does move it.
  expect([player.place.playTime, player.order]).toEqual([165, undefined])
})

test('what ran while the school was still to answer doesn’t keep a film from following', async () => {
  const player = openCourse()
  void player.resume()
  await answer('getLogByCourseId', logs({ moduleId: 1, playTime: 372, totalTime: 600 }))
  await answer('playUrls', urls('SD'))
  player.isRunning = true
  await settle()
  player.videoTime(event(375))
  await answer('getLogByCourseId', logs({ moduleId: 1, playTime: 80, totalTime: 600 }))
  expect(player.order).toEqual({ second: 80, plays: false })
})

/**
 * Position and clock move together, second by second, as in a film that is watched without jumps.
 * It counts on from `place`, so a lesson must already be playing. Calls that come up on the way
 * stay open for the test.
 */
async function watchOn(player: ReturnType<typeof openCourse>, seconds: number): Promise<void> {
  for (let second = 0; second < seconds; second++) {
    player.videoTime(event(player.place.playTime + 1))
    await vi.advanceTimersByTimeAsync(1000)
  }
}

test('a film that somebody is watching jumps for no other phone, and doesn’t take that one back', async () => {
  const player = openCourse()
  void player.resume()
  const log = { moduleId: 1, playTime: 120, totalTime: 600 }
  await answer('getLogByCourseId', logs(log))
  await answer('playUrls', urls('SD'))
  player.isRunning = true
  await settle()
  await answer('getLogByCourseId', logs(log))
  for (const second of [180, 240, 300]) {
    await watchOn(player, 60)
    await answer('getLogByCourseId', logs({ ...log, playTime: 270 }))
    // The other phone is at 270. At 180 and 240 the report tells 270, so that this phone doesn't
    // take it back, and at 300 its own place. The film here keeps its own second all the while,
    // and the count is 60 each time.
    expect(await answer('addVideoLog', { code: 200 })).toMatchObject({ playTime: Math.max(second, 270), countTimePlay: 60 })
    expect([player.place.playTime, player.order]).toEqual([second, undefined])
  }
  // Once it has got there itself, who goes back is back, and the school hears of it at once.
  player.videoTime(event(60))
  await answer('getLogByCourseId', logs({ ...log, playTime: 300 }))
  // The film has reached 300 itself by now, so 60 is a deliberate step back and is reported as
  // such, not raised to the 300 of the records. No time had to pass for it.
  expect(await answer('addVideoLog', { code: 200 })).toMatchObject({ playTime: 60 })
})

describe('a film that is paused', () => {
  const log = { id: 9, moduleId: 1, playTime: 300, totalTime: 600 }

  // From the record's 300 the film runs 16 seconds and is paused. The calls that the pause sets
  // off are left open on return, so the tests can choose whether the page is closed before or
  // after their answers.
  async function pauseAt316() {
    const { page, result: player } = openCoursePage()
    void player.resume()
    await answer('getLogByCourseId', logs(log))
    await answer('playUrls', urls('SD'))
    player.isRunning = true
    await settle()
    await answer('getLogByCourseId', logs(log))
    await watchOn(player, 16)
    player.isRunning = false
    await settle()
    return page
  }

  test('has told its place, and takes no other phone back when the app is closed', async () => {
    const page = await pauseAt316()
    await answer('getLogByCourseId', logs(log))
    // The pause alone brings the report: the page is still open here.
    expect(await answer('addVideoLog', { code: 200 })).toMatchObject({ playTime: 316, countTimePlay: 16 })
    await vi.advanceTimersByTimeAsync(20_000)
    page.hide()
    await answer('getLogByCourseId', logs({ ...log, playTime: 443 }))
    // The film hasn't moved since 316 while another phone has come to 443, so that is the place
    // told. The 20 seconds since the last report still count.
    expect(await answer('addVideoLog', { code: 200 })).toMatchObject({ playTime: 443, countTimePlay: 20 })
  })

  test('tells its place also when the app is closed right away', async () => {
    const page = await pauseAt316()
    page.hide()
    // The records asked for at the pause are unanswered, yet the report is out beside them. When
    // the page is closing there may be no time to wait.
    expect(asked).toMatchObject([{ path: 'getLogByCourseId' }, { path: 'addVideoLog', params: { playTime: 316, countTimePlay: 16 } }])
  })
})

// With `objectType: 2` a wanted second is cut to the furthest one reached. Before anything was
// watched 245 becomes 0. After 100 was reached, 300 becomes 100, while 40 lies behind it and
// stays.
test('in a course that has to be watched whole, no note or question leads further than the learner has got', async () => {
  const player = openCourse({ objectType: 2 })
  void player.playChapter(lesson(1), 245)
  await answer('playUrls', urls('SD'))
  expect(player.lesson?.initialTime).toBe(0)
  player.videoTime(event(100))
  for (const [wanted, second] of [[300, 100], [40, 40]] as const) {
    // The lesson plays already, so the tap asks for no address and can be awaited.
    await player.playChapter(lesson(1), wanted)
    expect(player.order).toEqual({ second, plays: true })
  }
})

test('while a lesson is live nothing starts by itself; a recorded one takes its place when it is tapped', async () => {
  const live = lesson(4, { type: 3, videoId: null, liveStatus: 1, liveNo: 'r' })
  const player = openCourse({ chapters: [lesson(1), live] })
  void player.resume()
  await answer('getLogByCourseId', logs())
  // The live lesson is shown as `liveChapterIn` and no address is asked for, not even for the
  // recorded lesson beside it.
  expect([player.liveChapterIn?.chapterId, player.lesson, asked.length]).toEqual([4, undefined, 0])
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  expect([player.liveChapterIn, player.playChapterId]).toEqual([undefined, 1])
})

test('a film gives way to a live room only when the learner gets there', async () => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  const live = lesson(4, { type: 3, videoId: null, liveStatus: 1, liveNo: 'r', serviceProvider: 6 })
  useSchool().setIsAuditHide(0)
  // The outcome of leaving for the mini program decides. If the learner cancels, the film and its
  // lesson must still be there; only once it has opened does the live lesson take their place.
  phone.outcomes.miniProgram = 'cancelled'
  await player.playChapter(live)
  expect([player.lesson?.src, player.playChapterId, player.liveChapterIn]).toEqual(['SD.mp4', 1, undefined])
  phone.outcomes.miniProgram = 'opened'
  await player.playChapter(live)
  expect([player.lesson, player.playChapterId, player.liveChapterIn]).toEqual([undefined, 4, live])
})

test('a choice made in the last moments of a lesson goes before the next one', async () => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  void player.playChapter(lesson(3))
  // Left to itself the end of lesson 1 would bring lesson 2. Lesson 3 is already on its way, so no
  // second address may be asked for.
  player.videoEnd(event(600))
  await answer('playUrls', urls('SD'))
  expect([player.playChapterId, asked.filter(({ path }) => path === 'playUrls')]).toEqual([3, []])
})

test('the lesson that plays goes on when it is tapped; at a new address, should it have failed, from the same second', async () => {
  const player = openCourse()
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('SD'))
  player.videoTime(event(10))
  void player.playChapter(lesson(2))
  void player.playChapter(lesson(1))
  // This is the address of lesson 2, which the tap on lesson 1 has made useless. Lesson 1 never
  // stopped playing, so its tap needed no call and `asked` is empty afterwards.
  await answer('playUrls', urls('SD'))
  expect([player.lesson?.src, player.playChapterId, player.startingId, asked.length]).toEqual(['SD.mp4', 1, '', 0])
  player.videoError(event(50))
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('HD'))
  // The address has changed from SD to HD, so the film loads anew and `initialTime` is enough to
  // bring it to 50.
  expect(player).toMatchObject({ lesson: { src: 'HD.mp4', initialTime: 50 }, order: undefined })
  player.videoError(event(60))
  void player.playChapter(lesson(1))
  await answer('playUrls', urls('HD'))
  // This time the new address equals the old one. The source doesn't change, so only an order can
  // bring the film back to 60 and start it.
  expect(player.order).toEqual({ second: 60, plays: true })
})

test('what couldn’t start by itself says so, and starts by a tap or when the network is back', async () => {
  const player = openCourse()
  const lost = { code: 'fail', msg: '网络异常请重试！' }
  void player.resume()
  await answer('getLogByCourseId', lost)
  // The lost records don't stop the opening: an address is asked for all the same. Only when that
  // is lost too does the learner hear of it.
  await answer('playUrls', lost)
  expect([player.lesson, messages.toast?.text]).toEqual([undefined, '视频暂时无法播放'])
  player.startAgain!()
  await answer('getLogByCourseId', lost)
  await answer('playUrls', lost)
  // After the second failure nobody taps. The event of the returning network is enough to run the
  // whole opening again, records first.
  dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(0)
  await answer('getLogByCourseId', logs({ moduleId: 2, playTime: 125, totalTime: 600 }))
  await answer('playUrls', urls('SD'))
  expect([player.playChapterId, player.lesson?.initialTime, player.startAgain]).toEqual([2, 125, undefined])
})

// With the records lost, lesson 1 is only a guess. Left after 50 seconds it leaves no record, so
// it can't pass for the place where the learner stopped. After 61 seconds it is kept with its
// second, 9.
test.each<[string, number, boolean]>([
  ['is no more than a guess for a minute', 50, false],
  ['counts from then on', 61, true],
])('what starts by itself on a phone that knows nothing of the course %s', async (_, seconds, counts) => {
  const player = openCourse()
  void player.resume()
  await answer('getLogByCourseId', { code: 'fail' })
  await answer('playUrls', urls('SD'))
  player.videoTime(event(9))
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  void player.playChapter(lesson(2))
  await settle()
  expect(player.records.videoLogs).toMatchObject(counts ? [{ moduleId: 1, playTime: 9 }] : [])
})

// The number is how many calls are open before the tap. Showing the page or getting the network
// back asks for the records at once; in the first row nothing happens before the tap, which then
// has to ask itself.
test.each<[string, number, (page: ReturnType<typeof openCoursePage>['page']) => void]>([
  ['the tap', 0, () => undefined],
  ['the page’s next show', 1, (page) => (page.hide(), page.show())],
  ['the network’s return', 1, () => dispatchEvent(new Event('online'))],
])('when the records failed at the opening, %s asks again, and a tapped lesson begins where the learner stopped', async (_, calls, happens) => {
  const { page, result: player } = openCoursePage()
  void player.resume()
  await answer('getLogByCourseId', { code: 500 })
  await answer('playUrls', urls('SD'))
  happens(page)
  await vi.advanceTimersByTimeAsync(0)
  expect(asked).toHaveLength(calls)
  void player.playChapter(lesson(2))
  // In the last two rows the records are on their way already, and the tap must join that call and
  // not add one. Sorted, because the order of the two depends on the row.
  expect(asked.map(({ path }) => path).sort()).toEqual(['getLogByCourseId', 'playUrls'])
  await answer('playUrls', urls('SD'))
  // The address of lesson 2 is there, but it holds back for the records, so lesson 1 plays on.
  // Started now, lesson 2 would begin at 0 instead of 125.
  expect(player.playChapterId).toBe(1)
  await answer('getLogByCourseId', logs({ moduleId: 2, playTime: 125, totalTime: 600 }))
  expect(player.lesson).toMatchObject({ initialTime: 125, videoParams: { chapterId: 2 } })
})

test('a tapped lesson waits for the records only so long, and the next one no more for the same call', async () => {
  const player = openCourse()
  void player.resume()
  void player.playChapter(lesson(2))
  await answer('playUrls', urls('SD'))
  expect(player.lesson).toBeUndefined()
  // The wait for the records ends by these 3 seconds, and the lesson starts without them.
  await vi.advanceTimersByTimeAsync(3000)
  expect(player.playChapterId).toBe(2)
  void player.playChapter(lesson(3))
  await answer('playUrls', urls('SD'))
  // The one call left is still that for the records. Lesson 3 started without waiting for it
  // again.
  expect([player.playChapterId, asked.length]).toEqual([3, 1])
})

test.each(['before', 'after'])('records that come late, %s the film, still take the learner to where they stopped', async (when) => {
  const player = openCourse()
  void player.resume()
  // Long enough for the opening to stop waiting for the records and ask for an address. The first
  // call in the list is then the one for the records, which is taken out to be answered late.
  await vi.advanceTimersByTimeAsync(4000)
  const [late] = asked.splice(0, 1)
  await answer('playUrls', urls('SD'))
  if (when === 'after') player.videoTime(event(4))
  late!.answer(logs({ moduleId: 2, playTime: 99, totalTime: 600 }))
  await vi.advanceTimersByTimeAsync(0)
  await answer('playUrls', urls('SD'))
  expect(player.lesson).toMatchObject({ initialTime: 99, videoParams: { chapterId: 2 } })
  // Nothing is reported of lesson 1, which was only a guess, even where its film had come to
  // second 4.
  expect(asked).toEqual([])
})

test('a page can keep lessons from starting, also when that comes to light in the middle of one', async () => {
  // Reactive, because the change has to reach a player that is already running.
  const own = reactive({ isHeld: false })
  const player = openCourse(own)
  void player.resume()
  await answer('getLogByCourseId', logs())
  await answer('playUrls', urls('SD'))
  expect(player.lesson).toBeDefined()
  own.isHeld = true
  await settle()
  expect(player.lesson).toBeUndefined()
  // Three ways to start a lesson, none of which may get past the hold. The records may still be
  // asked for, once for them together, but no address is.
  player.startAgain!()
  void player.playChapter(lesson(2))
  void player.resume()
  await answer('getLogByCourseId', logs())
  expect([player.lesson, asked.length]).toEqual([undefined, 0])
  own.isHeld = false
  player.startAgain!()
  await answer('getLogByCourseId', logs())
  await answer('playUrls', urls('SD'))
  expect(player.playChapterId).toBe(1)
})

test('an address that is on its way when lessons may no longer start plays nothing', async () => {
  const own = reactive({ isHeld: false })
  const player = openCourse(own)
  void player.playChapter(lesson(2))
  // The hold comes between the request and its answer, so it has to be checked again when the
  // address arrives. `startingId` must be empty too, or the lesson would seem to be loading for
  // good.
  own.isHeld = true
  await settle()
  await answer('playUrls', urls('SD'))
  expect([player.lesson, player.startingId]).toEqual([undefined, ''])
})

test('a second of a lesson goes before where it was left, and moves the film that plays already', async () => {
  const player = openCourse()
  void player.resume({ moduleId: 2, skipTime: 30 })
  await answer('getLogByCourseId', logs({ moduleId: 2, playTime: 125, totalTime: 600 }))
  await answer('playUrls', urls('SD'))
  // The wanted `skipTime` of 30 goes before the record's 125, unlike the `playTime` of a link,
  // which gives way to a record.
  expect(player.lesson).toMatchObject({ initialTime: 30, videoParams: { chapterId: 2 } })
  player.videoTime(event(50))
  void player.playChapter(lesson(2), 0)
  // 0 is a second like any other and leads to the beginning. Without a second, as in the last tap,
  // the order only starts the film where it stands.
  expect([player.order, asked.length]).toEqual([{ second: 0, plays: true }, 0])
  void player.playChapter(lesson(2))
  expect(player.order).toEqual({ plays: true })
})

test('where the school decides, it is asked for a lesson that isn’t owned, and says why not; a live room stays closed', async () => {
  const player = openCourse({ schoolDecides: true })
  void player.playChapter(lesson(4, { isAudition: 0 }))
  await answer('playUrls', { code: 500, msg: '课程已停用' })
  expect(messages.toast?.text).toBe('课程已停用')
  // A live lesson that isn't owned never reaches the school: the message comes at once and without
  // a call, even though `schoolDecides` is set.
  void player.playChapter(lesson(5, { isAudition: 0, type: 3, videoId: null, liveNo: 'r' }))
  expect(messages.toast?.text).toBe('购买课程后，才能学习哦')
})

// Lesson 1 is no trial, so only an owner can begin there. The page's `resumeAt` turns the recorded
// 580 into 570 for the start, while the record keeps its 96 percent.
test('an owner without a record begins with the first lesson, and goes on where the page wants it', async () => {
  const player = openCourse({
    viewer: { isLogin: true, isOwner: true },
    chapters: [lesson(1, { isAudition: 0 }), lesson(2)],
    resumeAt: ({ playTime }) => playTime - 10,
  })
  void player.resume()
  await answer('getLogByCourseId', logs())
  await answer('playUrls', urls('SD'))
  expect(player.playChapterId).toBe(1)
  void player.resume()
  await answer('getLogByCourseId', logs({ moduleId: 2, playTime: 580, totalTime: 600, playProcess: 96 }))
  await answer('playUrls', urls('SD'))
  expect([player.lesson?.initialTime, player.records.videoLogs[0]?.playProcess]).toEqual([570, 96])
})

describe('a lesson that lies on the phone', () => {
  // Only film 1 lies on the phone as a file. Other lessons in the list are known as downloaded,
  // but their file is gone.
  const openWith = (own: Partial<PlayedCourse>, ...lessons: number[]) => {
    keepFilms(1)
    const player = openCourse(own)
    useDownloads().setDownloadArr(lessons.map((id) => finished(id)))
    return player
  }

  test('plays from there, and the school is asked for nothing', async () => {
    const player = openWith({}, 1)
    void player.playChapter(lesson(1))
    await settle()
    expect(player.lesson).toMatchObject({ src: 'film1;video/mp4', definitions: [{ label: '超清' }], videoParams: { chapterId: 1 } })
    expect(asked).toHaveLength(0)
  })

  test('plays online where it is studied, should its file be gone, however often it is tapped', async () => {
    const player = openWith({ schoolDecides: true }, 1, 2)
    void player.playChapter(lesson(3))
    await answer('playUrls', urls('HD'))
    void player.playChapter(lesson(2))
    void player.playChapter(lesson(2))
    await settle()
    expect(messages.toast?.text).toBe('本地视频不存在，切换成在线播放')
    await answer('playUrls', urls('SD'))
    expect(player.lesson).toMatchObject({ src: 'SD.mp4', videoParams: { chapterId: 2 } })
    // The entry without a file is taken out of the list, so that it isn't tried again.
    expect(useDownloads().downloadIdArr).toEqual([1])
  })

  // The film plays online at 75 when its download is finished. A tap, a lost line while it runs,
  // or a start without a line moves it to the file at the same second. While it stands still the
  // lost line changes nothing yet.
  test.each([
    { when: 'is tapped', isTapped: true, isRunning: true, goesOn: true },
    { when: 'loses its line', isRunning: true, goesOn: true },
    { when: 'loses its line while it stands still', isRunning: false, goesOn: false },
    { when: 'is started without a line', isRunning: false, isStarted: true, goesOn: true },
  ])('a film that has come there while it played online and $when: goes on from there: $goesOn', async ({ isTapped, isRunning, isStarted, goesOn }) => {
    const player = openWith({})
    void player.playChapter(lesson(1))
    await answer('playUrls', urls('SD'))
    player.isRunning = isRunning
    player.videoTime(event(75))
    useDownloads().setDownloadArr([finished(1)])
    if (isTapped) void player.playChapter(lesson(1))
    else phone.network = 'none'
    await settle()
    if (isStarted) player.isRunning = true
    await settle()
    // Put back before the check, as the phone is shared by the tests and a failing check would
    // otherwise leave the next ones without a network.
    phone.network = 'wifi'
    expect(player.lesson).toMatchObject(goesOn ? { src: 'film1;video/mp4', initialTime: 75 } : { src: 'SD.mp4' })
  })

  test('goes on without a network where it has been watched with one', async () => {
    const player = openCourse()
    void player.playChapter(lesson(1))
    await answer('playUrls', urls('SD'))
    useDownloads().setDownloadArr([finished(1)])
    player.videoTime(event(75.4))
    await vi.advanceTimersByTimeAsync(1000)
    void player.playChapter(lesson(2))
    await answer('playUrls', urls('SD'))
    // Leaving the lesson writes its place into the entry of the download, for the time without a
    // network. 75 of 600 is 12.5 percent, kept as 12.
    expect(useDownloads().downloadArr[0]).toMatchObject({ initialTime: 75, playProgress: 12 })
  })

  describe('without a network', () => {
    // Lesson 10 is only a heading without a film. Lessons 2 and 3 lie one level down, so the next
    // one has to be looked for inside `childrens` as well.
    const chapters = [lesson(1), lesson(10, { videoId: null, childrens: [lesson(2), lesson(3)] })]

    function openOffline() {
      const opened = openCoursePage({ chapters, isOffline: true, resumeAt: beforeNearlyOver })
      useDownloads().setDownloadArr([finished(1), finished(3)])
      // Lesson 3 was left at 570 of 600. `beforeNearlyOver` makes that 560, so there is still
      // something to see.
      keepPlace(5, { moduleId: 3, playTime: 570, totalTime: 600 }, { courseId: 5, definition: 'HD', initialTime: 0, isAudition: 0 }, 1)
      return { page: opened.page, player: opened.result }
    }

    test('goes on where it was left, shortly before what is nearly over; the next one is the next on the phone, and waits', async () => {
      keepFilms(1, 3)
      const { page, player } = openOffline()
      await player.playChapter(lesson(1))
      player.videoTime(event(77.7))
      await vi.advanceTimersByTimeAsync(1000)
      player.videoEnd(event(77.7))
      // Lesson 2 is skipped, as it isn't on the phone. Lesson 3 is only offered in `next`: here
      // `playEnd` is true and nothing starts before it is played.
      expect([player.playEnd, player.playChapterId, player.next?.chapterId]).toEqual([true, 1, 3])
      await player.playChapter(player.next!)
      expect(player).toMatchObject({ lesson: { src: 'film3;video/mp4', initialTime: 560 }, playEnd: false, next: undefined })
      expect(useDownloads().downloadArr[0]).toMatchObject({ initialTime: 77, playProgress: 12 })
      player.videoTime(event(60))
      await vi.advanceTimersByTimeAsync(70_000)
      page.hide()
      // The place may also go back: lesson 3 was left at 570 and is now kept at 60, which is 10
      // percent.
      expect(useDownloads().downloadArr[1]).toMatchObject({ initialTime: 60, playProgress: 10 })
      expect(asked).toHaveLength(0)
    })

    // Lesson 2 was never downloaded, so the list stays as it was. Lesson 3 is in the list but its
    // file is missing, so its entry goes. In both cases lesson 1 plays on.
    test.each([
      [2, '这节课没有下载哦', [1, 3]],
      [3, '本地视频不存在', [1]],
    ])('lesson %i, which isn’t there, only brings “%s”', async (id, message, left) => {
      keepFilms(1)
      const { player } = openOffline()
      await player.playChapter(lesson(1))
      await player.playChapter(lesson(id))
      expect([messages.toast?.text, player.lesson?.src, player.playChapterId]).toEqual([message, 'film1;video/mp4', 1])
      expect(useDownloads().downloadIdArr).toEqual(left)
    })
  })

  // The file of lesson 2 is missing as above, but without `schoolDecides` the player doesn't turn
  // to the school: it stops with a message and makes no call.
  test('stops elsewhere, and says so', async () => {
    const player = openWith({}, 2)
    void player.playChapter(lesson(2))
    await settle()
    expect([player.lesson, messages.toast?.text, asked.length]).toEqual([undefined, '离线视频找不到', 0])
  })
})

describe('a lesson of the video cloud', () => {
  // The cloud knows the film by `ccVideoId`, and `videoId` is null. The provider matters to the
  // calls: with 3 the school is asked for an address at the start, with 11 it isn't.
  const inCloud = (own: Partial<Chapter> = {}): Chapter => lesson(1, { videoId: null, ccVideoId: 'cc1', serviceProvider: 3, isLeader: '0', ...own })

  // `chosen` sets `isUniPlayer`, the wish for the phone's own video, which counts only on pages
  // with `choosesPlayer`. That video needs an address: if the school has none the cloud's player
  // steps in, but a lost call leaves the lesson waiting, as the address may still exist. The
  // cloud's player needs none, and only a refusal keeps it from playing. `plays: undefined` means
  // that no lesson is on.
  test.each<[string, { plugin?: boolean; chosen?: boolean; page?: Partial<PlayedCourse>; own?: Partial<Chapter>; reply?: object; plays: object | undefined }]>([
    ['plays in the cloud’s own player', { plays: { cloud: { videoId: 'cc1' }, src: 'SD.mp4' } }],
    ['needs no address there', { reply: { code: 200, data: null }, plays: { cloud: { videoId: 'cc1' }, src: '' } }],
    ['waits for nobody there', { reply: { code: 'fail' }, plays: { cloud: { videoId: 'cc1' }, src: '' } }],
    ['is refused all the same', { reply: { code: 500, msg: '该课程已过期' }, plays: undefined }],
    ['plays in the phone’s video where the plugin is missing', { plugin: false, plays: { cloud: undefined, src: 'SD.mp4' } }],
    ['or has been chosen not to', { chosen: true, page: { choosesPlayer: true }, plays: { cloud: undefined, src: 'SD.mp4' } }],
    ['which other pages don’t ask about', { chosen: true, plays: { cloud: { videoId: 'cc1' } } }],
    ['unless nobody else has it', { chosen: true, page: { choosesPlayer: true }, reply: { code: 200, data: null }, plays: { cloud: { videoId: 'cc1' } } }],
    ['or the school knows nothing of it', { chosen: true, page: { choosesPlayer: true }, own: { serviceProvider: 11 }, reply: { code: 500 }, plays: { cloud: { videoId: 'cc1' } } }],
    ['and waits for the network there', { chosen: true, page: { choosesPlayer: true }, reply: { code: 'fail' }, plays: undefined }],
  ])('%s', async (_, { plugin = true, chosen, page, own, reply = urls('SD'), plays }) => {
    phone.plugins['HD-CCView-CCDownload'] = plugin
    const player = openCourse(page)
    if (chosen) player.isUniPlayer = true
    void player.playChapter(inCloud(own))
    await answer('playUrls', reply)
    if (plays) expect(player.lesson).toMatchObject(plays)
    else expect(player.lesson).toBeUndefined()
    phone.plugins['HD-CCView-CCDownload'] = true
  })

  test('begins before the school has said anything, and ends when that is a refusal', async () => {
    const player = openCourse()
    // Can be awaited although the call is open: the cloud's player starts without the address.
    await player.playChapter(inCloud())
    expect(player.lesson).toMatchObject({ cloud: { videoId: 'cc1' }, src: '' })
    player.videoTime(event(75))
    await answer('playUrls', urls('SD'))
    // The late address is added to the running lesson. There must be no order, or the film would
    // jump while it is being watched.
    expect(player).toMatchObject({ lesson: { src: 'SD.mp4', studied: { definition: 'SD' } }, order: undefined, place: { playTime: 75 } })

    await player.playChapter(inCloud({ chapterId: 2 }))
    // A tap changes nothing about that.
    await player.playChapter(inCloud({ chapterId: 2 }))
    await answer('playUrls', { code: 500, msg: '该课程已过期' })
    expect([player.lesson, messages.toast?.text]).toEqual([undefined, '该课程已过期'])
    player.startAgain!()
    await settle()
    expect(player.lesson?.cloud).toBeDefined()
    // It is about one that no longer plays.
    await player.playChapter(inCloud({ chapterId: 3, serviceProvider: 11 }))
    // This is the call of lesson 2, started again above. With provider 11 lesson 3 has made none,
    // and the refusal must not stop it.
    await answer('playUrls', { code: 500, msg: '该课程已过期' })
    expect(player.playChapterId).toBe(3)
  })

  test('that isn’t the learner’s waits for the school’s word', async () => {
    const player = openCourse({ schoolDecides: true })
    void player.playChapter(inCloud({ isAudition: 0 }))
    await settle()
    // The same lesson would begin at once if it could be tried. Here it stays at `startingId`
    // until the school has agreed.
    expect(player).toMatchObject({ lesson: undefined, startingId: 1 })
    await answer('playUrls', urls('SD'))
    expect(player.lesson?.cloud).toBeDefined()
  })

  test.each<[string, object, number]>([
    ['is passed over where the school has no address either', { code: 200, data: [] }, 3],
    ['is waited for where the school has one', urls('SD'), 2],
    ['is waited for where nobody has heard the school', { code: 'fail' }, 2],
  ])('that follows by itself and can’t be played %s', async (_, reply, plays) => {
    const chapters = [1, 2, 3].map((chapterId) => inCloud({ chapterId, ccVideoId: `cc${chapterId}` }))
    const player = openCourse({ chapters })
    await player.playChapter(chapters[0]!)
    await answer('playUrls', urls('SD'))
    player.videoEnd(event(600))
    await settle()
    expect(player.playChapterId).toBe(2)
    // An error at 0 of 0: the film never began. Whether to pass it over hangs on the call for its
    // address, still open here. Only a good answer without an address moves on to lesson 3; an
    // address or a lost call stays with lesson 2.
    player.videoError({ detail: { currentTime: 0, duration: 0 } })
    await answer('playUrls', reply)
    expect(player.playChapterId).toBe(plays)
  })

  test('that nobody else has changes players without beginning anew', async () => {
    const player = openCourse({ choosesPlayer: true })
    player.isUniPlayer = true
    void player.playChapter(inCloud())
    await answer('playUrls', { code: 200, data: [] })
    const { lesson: playing } = player
    await player.changeVideoPlayer()
    // The same object, not just an equal one: a new one would start the film again. It already
    // played in the cloud's player for want of an address, so only the choice changes.
    expect([player.isUniPlayer, player.lesson === playing]).toEqual([false, true])
    void player.changeVideoPlayer()
    await answer('playUrls', { code: 200, data: [] })
    // Going back needs an address, and there is none. The choice falls back to false and the film
    // plays on.
    expect([player.isUniPlayer, player.lesson === playing, messages.toast?.text]).toEqual([false, true, '视频暂时无法播放'])
  })

  test('goes on in the other player in the definition that the learner has chosen in this one', async () => {
    const player = openCourse({ choosesPlayer: true })
    await player.playChapter(inCloud())
    await answer('playUrls', urls('SD', 'FD'))
    storage.set('curDefinition', '流畅')
    // Awaited without an answer: the addresses came earlier, so the change makes no call. The
    // choice is read at the change, after the other player has stored it.
    await player.changeVideoPlayer()
    expect(player.lesson).toMatchObject({ cloud: undefined, src: 'FD.mp4', studied: { definition: 'FD' } })
  })

  test('changes players at its second, and is asked about then where it is of the common service', async () => {
    const player = openCourse({ choosesPlayer: true })
    await player.playChapter(inCloud({ serviceProvider: '11' }))
    // With provider 11 no address is asked for at the start. The first change of player has to
    // fetch it, and goes on at 75 from 75.4.
    expect([player.lesson?.cloud?.videoId, asked.length]).toEqual(['cc1', 0])
    player.videoTime(event(75.4))
    void player.changeVideoPlayer()
    await answer('playUrls', urls('SD'))
    expect(player.lesson).toMatchObject({ cloud: undefined, src: 'SD.mp4', initialTime: 75 })
    expect(storage.get('isUniPlayer')).toBe(true)
    await player.changeVideoPlayer()
    expect(player.lesson?.cloud?.videoId).toBe('cc1')
    // What the one can't play the other may: there it isn't started anew by a tap.
    player.videoError(event(80))
    await player.changeVideoPlayer()
    void player.playChapter(inCloud({ serviceProvider: '11' }))
    // The error at 80 belongs to the cloud's player. After the change the lesson doesn't count as
    // failed, so the tap asks for no new address.
    expect([player.lesson?.cloud, asked.filter(({ path }) => path === 'playUrls')]).toEqual([undefined, []])
  })

  test('that the plugin has brought plays there in any case', async () => {
    keepFilms(1)
    const player = openCourse({ choosesPlayer: true })
    player.isUniPlayer = true
    const item = { ccVideoId: 'cc1', videoId: null, isNew: true, androidCache: 'film1;video/mp4', definition: 20 }
    useDownloads().setDownloadArr([finished(1, item)])
    void player.playChapter(inCloud())
    await settle()
    const playLocalVideoInfo = { videoId: 'cc1', videoTitle: '第1节', format: 'film1;video/mp4', definition: 20 }
    // The file came through the plugin, so it plays in the cloud's player although the phone's own
    // video was chosen. The title is the lesson's name; `format` and `definition` are taken from
    // the download.
    expect(player.lesson).toMatchObject({ cloud: { playLocalVideoInfo } })
    expect([asked.length, storage.get('isUniPlayer')]).toEqual([0, false])
  })
})
