import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/runtime'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { sendReports, type LearningReport } from './learning-reports'
import { useStudyTime } from './study-time'

/** Reports as they arrive at the service, which answers them when the test says so. */
const arrived: (LearningReport & { answer: (body: object | null, status?: number) => void })[] = []

beforeEach(() => {
  vi.useFakeTimers()
  arrived.length = 0
  vi.stubGlobal('fetch', (_url: string, { body = '' }: { body?: string }) => {
    return new Promise((resolve, reject) => {
      const sent = body.startsWith('{') ? JSON.parse(body) : Object.fromEntries(new URLSearchParams(body))
      const answer = (reply: object | null, status = 200): void => (reply ? resolve(new Response(JSON.stringify(reply), { status })) : reject(new Error()))
      arrived.push({ ...sent, answer })
    })
  })
})

const COUNTED = { code: 200, data: null }

// Reports go one after another, also those of the next test.
afterEach(async () => {
  for (const { answer } of arrived) {
    answer(COUNTED)
    await vi.advanceTimersByTimeAsync(0)
  }
})

const seconds = (): number[] => arrived.map(({ countTimePlay }) => Number(countTimePlay))
const waiting = (): unknown[] => storage.keys('learningReports:')

/** A member studies a lesson; `place` is where the film stands. */
function study(place = { moduleId: 1, playTime: 100, totalTime: 600 }) {
  const { page, result: report } = openPage(() => {
    useSession().setUserInfo({ userId: 7 })
    return useStudyTime(() => ({ ...place, courseId: 5, definition: 'SD', initialTime: 0, isAudition: 1 }))
  })
  return { page, report, place }
}

async function answer(index: number, body: object | null = COUNTED, status?: number): Promise<void> {
  arrived[index]!.answer(body, status)
  await vi.advanceTimersByTimeAsync(0)
}

test('each second counts once: reported each minute and on leaving, only while the page is seen', async () => {
  const { page } = study()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(seconds()).toEqual([60])
  // The answer takes its time, and nothing is lost meanwhile.
  await vi.advanceTimersByTimeAsync(5_000)
  await answer(0)
  page.hide()
  await vi.advanceTimersByTimeAsync(600_000)
  page.show()
  await vi.advanceTimersByTimeAsync(10_000)
  await answer(1)
  page.close()
  expect(seconds()).toEqual([60, 5, 10])
})

test('the last report leaves at once, before those that are still on their way; then all go once more in their order', async () => {
  const { page, place } = study()
  await vi.advanceTimersByTimeAsync(63_000)
  place.playTime = 163
  page.hide()
  expect(arrived.map(({ playTime }) => Number(playTime))).toEqual([100, 163])
  const [first, last] = arrived
  await answer(1)
  await answer(0)
  expect(arrived.slice(2).map(({ reportId }) => reportId)).toEqual([last!.reportId])
  expect(first!.reportId).not.toBe(last!.reportId)
  await answer(2)
  expect(waiting()).toEqual([])
})

test.each<[string, [object | null, number?], number]>([
  ['is counted', [COUNTED], 0],
  ['is refused', [{ code: 500, msg: '系统繁忙' }], 1],
  ['finds the login lapsed', [{ code: 406 }], 1],
  ['finds no network', [null], 1],
  ['meets a service in trouble', [{}, 502], 1],
])('a report that %s leaves %j: so many wait on the phone', async (_, [body, status], left) => {
  const { page } = study()
  await vi.advanceTimersByTimeAsync(10_000)
  page.close()
  for (let attempt = 0; attempt < 5; attempt++) {
    arrived.at(-1)!.answer(body, status)
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(waiting()).toHaveLength(left)
})

test('a refused report is tried again at the next starts, and given up after the third', async () => {
  const { page } = study()
  await vi.advanceTimersByTimeAsync(10_000)
  page.close()
  const left: number[] = []
  for (const start of [1, 2, 3]) {
    await answer(start - 1, { code: 500, msg: '系统繁忙' })
    left.push(waiting().length)
    await sendReports()
    expect(arrived).toHaveLength(start)
    vi.resetModules()
    void (await import('./learning-reports')).sendReports()
  }
  expect([left, arrived.length]).toEqual([[1, 1, 0], 3])
})

test('what has waited goes out for the same member only, and says when and where it was studied', async () => {
  const { page, place, report } = study()
  await vi.advanceTimersByTimeAsync(10_000)
  const studiedAt = Date.now()
  report()
  for (let attempt = 0; attempt < 5; attempt++) {
    arrived.at(-1)!.answer(null)
    await vi.advanceTimersByTimeAsync(1000)
  }
  arrived.length = 0
  useSession().setUserInfo({ userId: 8 })
  await sendReports()
  expect(arrived).toEqual([])
  useSession().setUserInfo({ userId: 7 })
  place.playTime = 300
  await vi.advanceTimersByTimeAsync(5000)
  report()
  await answer(0)
  expect(arrived).toMatchObject([{ playTime: 100, studiedAt }, { playTime: 300, studiedAt: Date.now() }])
  page.close()
})

test('when the login lapses in the middle of a lesson, its time is kept until the same member signs in again', async () => {
  const { page } = study()
  storage.set('token', 'old')
  await vi.advanceTimersByTimeAsync(60_000)
  await answer(0, { code: 401 }, 401)
  await answer(1, { active: false })
  expect(useSession().isLogin).toBe(false)
  await vi.advanceTimersByTimeAsync(70_000)
  page.hide()
  expect(arrived).toHaveLength(2)
  useSession().setUserInfo({ userId: 7 })
  void sendReports()
  for (const index of [2, 3, 4]) await answer(index)
  expect([seconds().slice(2), waiting()]).toEqual([[60, 60, 10], []])
})

test('guests, members who have signed out, and films that haven’t begun report nothing', async () => {
  const { page, place, report } = study({ moduleId: 1, playTime: 10, totalTime: 0 })
  await vi.advanceTimersByTimeAsync(70_000)
  report()
  place.totalTime = 600
  useSession().clearUserInfo()
  await vi.advanceTimersByTimeAsync(70_000)
  page.close()
  expect(arrived).toEqual([])
})

test('a film that has been rewound to its start has begun all the same', async () => {
  const { page } = study({ moduleId: 1, playTime: 0, totalTime: 600 })
  await vi.advanceTimersByTimeAsync(30_000)
  page.close()
  expect(seconds()).toEqual([30])
})
