/*
 * Taps courses in a mounted page with stubbed replies and checks where `useOpenCourse()` leads.
 * `tap()` lays a case's fields over one base course, passes them through the reads of the real
 * lists, and gathers the first page opened, the toast, the calls made and the points task left.
 * Each case is matched only on the part of that outcome it names. The last test taps nothing and
 * looks at the learner's store alone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readAs } from '@/calls'
import { events, messages, navigation } from '@/runtime'
import { AGREEMENTS_CHANGED } from '@/services/account/agreements'
import { useDownloads } from '@/store/downloads'
import { useLearner } from '@/store/learner'
import type { DownloadItem } from '@/store/records'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import type { Id } from '@/utils/ids'
import { myCourseReads, type MyCourse } from './my-courses'
import { useOpenCourse } from './open-course'

const course: MyCourse = { courseId: 5, goodsId: 50, courseName: '精讲班', courseType: 1, isValid: 1, completeStatus: 0 }
/**
 * `content` is a JSON text inside the reply, so a case can break it while the reply itself stays
 * readable.
 */
const form = { code: 200, data: { fId: 9, content: '{"fields":[]}' } }
const none = { code: 200, data: null }

// The toast outlives a test: without this, `said` could repeat that of the case before.
beforeEach(() => void (messages.toast = null))

/**
 * Taps a course while a points task is due. `answer`: to the question for a form, null when none comes. Returns where that
 * leads, what is said, and what the services are told.
 */
async function tap(own: Partial<MyCourse> & Record<string, unknown>, start: boolean, answer: object | null = none, onPhone: DownloadItem[] = [], signed?: Id) {
  // Last parts of the paths, in the order of the calls; the question for a form ends in "query".
  const told: string[] = []
  vi.stubGlobal('fetch', (url: string) => {
    told.push(new URL(url).pathname.split('/').at(-1)!)
    // Never settles, so only the pause in `isHeld()` can end the wait.
    if (!answer && url.includes('courseForm')) return new Promise(() => undefined)
    return Promise.resolve(Response.json(url.includes('courseForm') ? answer : { code: 200 }))
  })
  const { result } = openPage(() => {
    useSession().setUserInfo({ userId: 7 })
    useLearner().setTaskId(3)
    useDownloads().setDownloadArr(onPhone)
    return useOpenCourse({ start })
  })
  // Comes after mounting, since only then does `useOpenCourse()` listen, and before the tap that
  // has to know of it.
  if (signed) events.emit(AGREEMENTS_CHANGED, signed)
  const moved = vi.spyOn(navigation, 'open').mockResolvedValue(true)
  // Numbers written as texts become numbers here, so a case with '5' as its `courseType` is a
  // package all the same.
  await result.open(readAs({ ...course, ...own }, myCourseReads))
  const [to, query] = moved.mock.calls[0] ?? []
  return { to: to?.split('/').at(-1), query, said: messages.toast?.text, told, isAsking: result.form.isAsking, taskId: useLearner().taskId }
}

const play = { to: 'coursePlay', query: { canplay: 1, id: 5, goodsId: 50 } }
/**
 * The report goes out before the form is asked for, so a task is used up even when the form then
 * keeps the learner from the course.
 */
const reported = { told: ['integralSave', 'query'], taskId: null }
const untouched = { told: [], taskId: 3 }

// The order of the checks in `openCourse()` decides between reasons: expired and being recorded at
// once speaks of the expiry, and an agreement comes before the report and the form, so nothing is
// told.
test.each<[string, Record<string, unknown>, object | undefined, object]>([
  ['a course', {}, undefined, { ...play, ...reported }],
  ['a course without a product', { goodsId: null }, undefined, { query: { canplay: 1, id: 5, goodsId: '' } }],
  ['a package', { courseType: '5' }, undefined, { to: 'myCourseInfo', query: { courseId: 5, goodsId: 50, process: 0 }, ...reported }],
  ['with a form to fill in', {}, form, { to: undefined, isAsking: true, ...reported }],
  ['with a form that nobody can read', {}, { code: 200, data: { fId: 9, content: '{' } }, play],
  ['when the form is refused', {}, { code: 500, msg: '系统繁忙' }, { to: undefined, said: '系统繁忙', isAsking: false }],
  ['expired, and being recorded as well', { isValid: '0', completeStatus: 2 }, undefined, { to: undefined, said: '该课程已过期', ...untouched }],
  ['being recorded', { completeStatus: '2', agreementStatus: 1 }, undefined, { said: '暂时无法学习课程，课程还在录制中哦', ...untouched }],
  ['with an agreement to sign', { agreementStatus: '1' }, form, { to: 'agreement', query: undefined, ...untouched }],
])('on the study tab: %s', async (_, own, answer, outcome) => {
  expect(await tap(own, true, answer)).toMatchObject(outcome)
})

test('a signature opens its own course before the list knows of it, and no other', async () => {
  // The list still says 1 in both taps. The signature '5' fits course 5 although one is a text,
  // while 6 fits nothing and leads to the agreement.
  const toSign = { agreementStatus: 1 }
  expect(await tap(toSign, true, none, [], '5')).toMatchObject(play)
  expect(await tap(toSign, true, none, [], 6)).toMatchObject({ to: 'agreement' })
})

test('elsewhere the play page asks for the form, and a task stays due', async () => {
  // Without `start`, `isHeld()` isn't called: the form prepared here is not fetched and task 3
  // stays.
  expect(await tap({}, false, form)).toMatchObject({ to: 'coursePlay', query: { id: 5, goodsId: 50 }, ...untouched })
  expect(await tap({ courseType: 5 }, false, form)).toMatchObject({ to: 'mealInfo', ...untouched })
})

/** Each with the package that it came from, or itself, and its course. */
const kept = (...lessons: [courseId: Id, selectCourseId: Id][]) =>
  lessons.map(([courseId, selectCourseId]) => ({ courseId, selectCourseId }) as DownloadItem)

// Two lessons from package 7 lead to that one course, while packages 7 and 8 leave a choice and
// lead to the list. Lesson 6 belongs to another course and doesn't count.
test.each<[string, DownloadItem[], object]>([
  ['its own lessons', kept(['5', 5], [6, 6]), { to: 'courseInfo', query: { id: '5' } }],
  ['those of a package’s only course', kept([5, 7], [5, 7]), { to: 'courseInfo', query: { id: '7' } }],
  ['those of several courses', kept([5, 7], [5, 8]), { to: 'downloadPage', query: { noNet: 1 } }],
])('in a tunnel a course leads to %s on the phone, and the task stays due', async (_, lessons, outcome) => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  expect(await tap({}, true, none, lessons)).toMatchObject({ ...outcome, ...untouched })
})

test('on a line that answers nothing a course with lessons on the phone opens all the same, since its page leads to them', async () => {
  vi.useFakeTimers()
  // Awaited only after the clock has moved, as the tap can't end before that.
  const tapped = tap({}, true, null, kept([5, 5]))
  // Longer than `PATIENCE`: after 5000 ms the pause wins the race without an outcome, and the
  // course opens.
  await vi.advanceTimersByTimeAsync(6000)
  vi.useRealTimers()
  expect(await tapped).toMatchObject(play)
})

test('a task and a record of the former member are gone with them', () => {
  openPage(() => useSession().setUserInfo({ userId: 7 }))
  const learner = useLearner()
  learner.setTaskId(3)
  learner.setRecord({ courseId: 5, courseName: '', playTime: 0, learnProcess: 0 })
  useSession().clearUserInfo()
  useSession().setUserInfo({ userId: 8 })
  expect([learner.taskId, learner.recordInfo]).toEqual([null, undefined])
})
