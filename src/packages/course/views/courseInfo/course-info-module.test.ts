/*
 * Runs the store of the course page against made-up answers and checks where a lesson begins, what
 * happens without a course, and what plays after a purchase. `endpoint` is replaced for all calls,
 * so a test steers the store by changing `answers` before it loads. `open` creates the store in a
 * page of its own and returns it once the first course has been taken in.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inject } from 'vue'
import { readAs, type Endpoint } from '@/calls'
import { navigation } from '@/runtime'
import { messages } from '@/runtime/messages'
import { OPENED_PAGE } from '@/runtime/pages/use-page'
import { heard } from '@/services/learning/testing'
import type { Chapter } from '@/store/records'
import { openPage } from '@/testing'
import { useCourseInfoModule, type CourseInfoQuery } from './course-info-module'

const answers = vi.hoisted((): Record<string, { code: number; msg?: string; data: object | null }> => ({}))

vi.mock('@/calls/request', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  // The answer is looked up by the last part of the path, at the time of the call, so a test can
  // change it between two loads. A path without an entry gets an empty success.
  endpoint: (_method: string, path: string, { reads }: Endpoint<object> = {}) => async () => {
    const reply = answers[path.split('/').at(-1)!] ?? { code: 200, data: [], rows: [] }
    return heard({ ...reply, data: readAs(reply.data, reads) })
  },
}))

const film = { chapterId: 11, type: 1, videoId: 11, isAudition: 1 }

beforeEach(() => {
  vi.useFakeTimers()
  answers.info = { code: 200, data: { courseId: 1, chapters: [film] } }
  answers.playUrls = { code: 200, data: [{ definition: 'SD', playURL: 'film.mp4' }] }
})

async function open(query: Partial<CourseInfoQuery> = {}) {
  const { result: store } = openPage(() => {
    // The query has to be there before the store is created, since the store reads it once while
    // it is set up.
    Object.assign(inject(OPENED_PAGE)!.query, { id: '1', ...query })
    return useCourseInfoModule()
  })
  // Replaced so that leaving the page only counts as a call and moves nothing.
  vi.spyOn(navigation, 'back').mockResolvedValue(true)
  await store.course.load()
  // Lets promises and timers that are already due run, so the lesson chosen after loading is in
  // place.
  await vi.advanceTimersByTimeAsync(0)
  return store
}

// `playTime` counts only with `replay` '0': 70 then starts the lesson at 70, a missing time at 0,
// and with '1' the 70 is ignored.
test.each<[Partial<CourseInfoQuery>, number]>([
  [{ replay: '0', playTime: '70' }, 70],
  [{ replay: '0' }, 0],
  [{ replay: '1', playTime: '70' }, 0],
])('opened with %j the lesson begins at second %i', async (query, second) => {
  const store = await open({ moduleId: '11', ...query })
  expect(store.player.lesson?.initialTime).toBe(second)
})

test('without a record of the course the page says why and closes', async () => {
  // The call itself succeeds, so the page must go by the missing data and not show the service's
  // message of success.
  answers.info = { code: 200, msg: '操作成功', data: null }
  await open()
  expect(messages.toast?.text).toBe('课程不存在或已下架')
  expect(navigation.back).toHaveBeenCalledOnce()
})

test('the locked lesson that the learner has tapped last plays once the course is theirs', async () => {
  const locked = { ...film, chapterId: 12, isAudition: 0 } as Chapter
  answers.info = { code: 200, data: { courseId: 1, chapters: [film, locked] } }
  const store = await open()
  // Tapped while the course isn't theirs yet, so it is only remembered. The second load brings
  // `useStatus` 2, and since the same learner is already looking at the course, the page stays and
  // plays lesson 12 instead of moving to the study page.
  store.noteTapped(locked)
  answers.info = { code: 200, data: { courseId: 1, chapters: [film, locked], useStatus: 2 } }
  await store.course.load()
  await vi.advanceTimersByTimeAsync(0)
  expect(store.player.playChapterId).toBe(12)
})
