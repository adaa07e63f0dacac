/*
 * Checks which course, lesson and position a page ends up with when taps, late or failing replies,
 * refreshes and sign-ins cross each other. Each call made through the mocked `endpoint` lands in
 * `asked` and stays open until a test answers it, so the test decides the order of the replies.
 * `enter` opens a page with a first course on it, `answer` closes the oldest open question of one
 * kind, and `settle` lets its consequences run. Timers are faked, and what a test leaves open is
 * refused after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { inject } from 'vue'
import { navigation } from '@/runtime'
import { OPENED_PAGE } from '@/runtime/pages/use-page'
import { heard } from '@/services/learning/testing'
import type { Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import type { CourseInfo } from './course-info'
import { useShownCourse } from './shown-course'

interface Asked {
  path: string
  params: Record<string, unknown>
  answer: (reply: object) => void
}

/**
 * Hoisted, because `vi.mock` runs before the ordinary constants of a module are set.
 */
const { asked } = vi.hoisted(() => ({ asked: [] as Asked[] }))

vi.mock('@/calls/request', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  // Only the last part of the path is kept, so that is the name by which the tests look for a
  // question.
  endpoint: (_method: string, path: string) => (params: Record<string, unknown>) =>
    new Promise<object>((answer) => asked.push({ path: path.split('/').at(-1)!, params, answer })).then(heard),
}))

/**
 * By default a lesson that a guest may play: `isAudition` is 1, and `enter` tells the player that
 * the viewer owns nothing.
 */
const trial = (chapterId: number, own: Partial<Chapter> = {}): Chapter => ({
  chapterId, chapterName: '', childrens: [], type: 1, videoId: chapterId, isAudition: 1, liveStatus: 0, ...own,
})
/**
 * Its id is 9 whatever else changes, so two versions of it count as the same lesson when a course
 * is renewed.
 */
const live = (liveStatus: number, own: Partial<Chapter> = {}): Chapter =>
  trial(9, { type: 3, videoId: null, liveNo: 'r', liveStatus, ...own })

const course = (courseId: number, ...chapters: Chapter[]) => ({ courseId, chapters, files: [] as object[] }) as CourseInfo

/** A page on which that course has been entered. */
function enter(first: CourseInfo, wasOpen = false) {
  // `inject` works only during setup, so `wasOpen` is set in here, before `enter` reads it to
  // decide about the live room.
  const opened = openPage(() => {
    inject(OPENED_PAGE)!.wasOpen = wasOpen
    useSchool().setIsAuditHide(0)
    return useShownCourse(
      ({ courseId }) => ({ courseId }),
      () => ({ studiedAs: 1, isAudition: 1, viewer: { isLogin: useSession().isLogin, isOwner: false } }),
    )
  })
  opened.result.enter(first)
  return { page: opened.page, shown: opened.result, showing: () => opened.result.selected.value?.courseId }
}

/**
 * Runs pending promises and timers that are due, without moving the clock on.
 */
const settle = (): Promise<unknown> => vi.advanceTimersByTimeAsync(0)

const questions = (path: string): Asked[] => asked.filter((question) => question.path === path)

/** Answers the oldest open question of that kind. */
async function answer(path: string, reply: object): Promise<Asked['params']> {
  // A question may only be asked once earlier promises have run, so these go first.
  await settle()
  const [call] = questions(path)
  expect(call, path).toBeDefined()
  // Taken out before it is answered: the reply may raise another question of the same kind, which
  // has to stay open for the next `answer`.
  asked.splice(asked.indexOf(call!), 1)
  call!.answer(reply)
  await settle()
  return call!.params
}

const info = (courseId: number, ...chapters: Chapter[]) => ({ code: 200, data: course(courseId, ...chapters) })
const years = (...ids: number[]) => ({ code: 200, rows: ids.map((courseId) => ({ courseId, relateYear: String(courseId) })) })
const urls = { code: 200, data: [{ definition: 'SD', playURL: 'film.mp4' }] }

beforeEach(() => void vi.useFakeTimers())

// The calls about a course go one after another, also those of the next test.
afterEach(async () => {
  // One pass isn't enough, since a refusal can let the next waiting call go out.
  while (asked.length) {
    for (const call of asked.splice(0)) call.answer({ code: 'fail' })
    await settle()
  }
})

// Each second tap replaces or clears `coming`, so the reply for course 2 finds that it is no
// longer wanted and is dropped. Only the third course asks for more information, hence the
// condition before the second answer.
test.each<[string, (shown: ReturnType<typeof useShownCourse>) => unknown, number]>([
  ['the course that still shows', (shown) => shown.changeCourse({ courseId: 1 }), 1],
  ['a lesson that still shows', (shown) => shown.player.playChapter(trial(11)), 1],
  ['the year that still shows', (shown) => shown.changeCourseYear({ courseId: 1 }), 1],
  ['a third course', (shown) => shown.changeCourse({ courseId: 3 }), 3],
])('who taps another course and then %s gets what they tapped last', async (_, tap, last) => {
  const { shown, showing } = enter(course(1, trial(11)))
  void shown.changeCourse({ courseId: 2 })
  void tap(shown)
  await answer('info', info(2, trial(21)))
  if (questions('info').length) await answer('info', info(3, trial(31)))
  expect([showing(), shown.coming.value]).toEqual([last, undefined])
})

// Course 1 has no lessons, so the arriving years would lead to 2, but course 3 is on its way and
// holds that back. Once 3 is refused, `coming` is empty again and year 2 is fetched. Going back to
// 1 by hand sets `isYearChosen`, which keeps the page there although it is still empty.
test('an empty year gives way to an older one by itself, but not to the learner’s cost', async () => {
  const { shown, showing } = enter(course(1))
  void shown.changeCourse({ courseId: 3 })
  await answer('selectCourseRelevance', years(1, 2))
  expect(questions('info').map(({ params }) => params.courseId)).toEqual([3])
  // The chosen one can't be had.
  await answer('info', { code: 500, msg: '课程不存在' })
  await answer('info', info(2, trial(21)))
  expect(showing()).toBe(2)
  // Chosen among the years, it stays.
  void shown.changeCourseYear({ courseId: 1 })
  await answer('info', info(1))
  await settle()
  expect([showing(), questions('info').length]).toEqual([1, 0])
})

// The refused years leave course 1 in place. When the page shows again they come as new rows, and
// watching those rows is what starts the change to year 2.
test('when the years couldn’t be had, the next show of the page asks again and opens the older one', async () => {
  const { page, shown, showing } = enter(course(1))
  await answer('selectCourseRelevance', { code: 'fail' })
  expect([showing(), shown.years.state]).toEqual([1, 'failed'])
  page.hide()
  page.show()
  await answer('selectCourseRelevance', years(1, 2))
  await answer('info', info(2, trial(21)))
  expect(showing()).toBe(2)
})

// `refresh` is handed course 1 while 2 shows, so it can't use those chapters and asks for 2 again.
test('who comes back to another course than the page’s own finds its new lessons too', async () => {
  const { shown } = enter(course(1, trial(11)))
  void shown.changeCourse({ courseId: 2 })
  await answer('info', info(2, trial(21)))
  shown.refresh(course(1, trial(11), trial(12)))
  await answer('info', info(2, trial(21), trial(22)))
  expect(shown.chapters.value.map(({ chapterId }) => chapterId)).toEqual([21, 22])
})

// A changed `liveNo` only replaces the chapter behind the way in. When the status goes from 1 to 3
// the live lesson is over, so the player resumes and falls back to lesson 11.
test('the way into the live room leads to the lesson as it is by now, and ends with it', async () => {
  const { shown } = enter(course(1, trial(11), live(1)))
  await settle()
  expect(shown.player.liveChapterIn?.liveStatus).toBe(1)
  shown.refresh(course(1, trial(11), live(1, { liveNo: 's' })))
  expect(shown.player.liveChapterIn?.liveNo).toBe('s')
  shown.refresh(course(1, trial(11), live(3)))
  await answer('playUrls', urls)
  expect([shown.player.liveChapterIn, shown.player.playChapterId]).toEqual([undefined, 11])
})

// The lesson is looked up by id alone, so losing `isAudition` doesn't interrupt it: `toBe` demands
// the very same object. Only when 11 is gone does the player resume, with 12.
test('a lesson plays on when its course is asked for again, as long as that still has it', async () => {
  const { shown } = enter(course(1, trial(11)))
  await answer('playUrls', urls)
  const { lesson } = shown.player
  shown.refresh(course(1, trial(11, { isAudition: 0 }), trial(12)))
  await settle()
  expect(shown.player.lesson).toBe(lesson)
  shown.refresh(course(1, trial(12)))
  await answer('playUrls', urls)
  expect(shown.player.playChapterId).toBe(12)
})

// The guest has reached second 10 and the member's record says 100 for the same lesson. The
// member's place wins, and closing the page must not write a log, which could put the guest's
// place over it.
test('who signs in over an open course goes on at their own place, and keeps it', async () => {
  const { page, shown } = enter(course(1, trial(11)))
  await answer('playUrls', urls)
  shown.player.videoTime({ detail: { currentTime: 10, duration: 600 } })
  await vi.advanceTimersByTimeAsync(5000)
  page.hide()
  useSession().setUserInfo({ userId: 7 })
  await settle()
  page.show()
  await vi.advanceTimersByTimeAsync(2000)
  await answer('getLogByCourseId', { code: 200, data: [{ moduleId: 11, playTime: 100, totalTime: 600 }] })
  await answer('playUrls', urls)
  expect(shown.player.lesson?.initialTime).toBe(100)
  page.close()
  expect(questions('addVideoLog')).toEqual([])
})

// Before the sign-in lesson 12 has reached second 50. A guest's place is handed on only where the
// new member has no record: a record for 11 at 30 wins over it. After member 8 nothing is handed
// on, so member 7 begins with lesson 11 at 0.
test.each<[string, number | undefined, object[], [number, number]]>([
  ['what a guest has begun goes on', undefined, [], [12, 50]],
  ['they go on at their own place in another lesson', undefined, [{ moduleId: 11, playTime: 30, totalTime: 600 }], [11, 30]],
  ['what another member has begun doesn’t go on', 8, [], [11, 0]],
])('when somebody signs in over an open course, %s', async (_, former, records, place) => {
  const { shown } = enter(course(1, trial(11), trial(12)))
  await answer('playUrls', urls)
  // Signing in makes the player resume for that member, so records and film addresses are asked
  // for once more.
  if (former) {
    useSession().setUserInfo({ userId: former })
    await answer('getLogByCourseId', { code: 200, data: [] })
    await answer('playUrls', urls)
  }
  void shown.player.playChapter(trial(12))
  await answer('playUrls', urls)
  shown.player.videoTime({ detail: { currentTime: 50, duration: 600 } })
  useSession().setUserInfo({ userId: 7 })
  await answer('getLogByCourseId', { code: 200, data: records })
  await answer('playUrls', urls)
  expect([shown.player.playChapterId, shown.player.lesson?.initialTime]).toEqual(place)
})

// Both keep the way into live lesson 9, but only a first opening also makes it the playing one.
// After a reload `playChapterId` stays empty.
test.each<[string, boolean, number | string]>([
  ['takes who opens the course along', false, 9],
  ['leaves who comes back after a reload on the page', true, ''],
])('a live lesson %s', async (_, wasOpen, opened) => {
  const { shown } = enter(course(1, live(1)), wasOpen)
  vi.spyOn(navigation, 'open').mockResolvedValue(true)
  await settle()
  expect([shown.player.liveChapterIn?.chapterId, shown.player.playChapterId]).toEqual([9, opened])
})
