/*
 * Checks when the card of the last watched lesson shows, across closing, restarts and a change of
 * member. `fetch` reads `answer` only when it is called, so a test can swap the service's reply
 * between two loads.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import { closeRecord, loadRecord } from './last-played'

const lesson = { courseId: 5, courseName: '精讲班', playTime: 60, learnProcess: 10 }
let answer: object

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  vi.stubGlobal('fetch', () => Promise.resolve(Response.json(answer)))
  useSession().setUserInfo({ userId: 7 })
  answer = { code: 200, data: lesson }
})

/** The app starts again with what the phone has kept. */
const restart = (): void => void setActivePinia(createPinia())

test.each<[string, object, boolean]>([
  ['the same place, its numbers as texts', { ...lesson, courseId: '5', playTime: '60' }, false],
  ['further on', { ...lesson, playTime: 61 }, true],
  ['another course', { ...lesson, courseId: 6 }, true],
])('closed, the card stays so until something else was watched: %s', async (_, next, isShown) => {
  await loadRecord()
  expect(useLearner().recordInfo).toBeDefined()
  closeRecord()
  // The new store has no card, while the closed mark and the known record are still stored. Course
  // and second are compared as ids, so '60' matches 60 but 61 brings the card back.
  restart()
  answer = { code: 200, data: next }
  await loadRecord()
  expect(useLearner().recordInfo !== undefined).toBe(isShown)
})

test('what wasn’t closed is there again after a restart, and stays when no record comes', async () => {
  await loadRecord()
  restart()
  await loadRecord()
  answer = { code: 200, data: null }
  await loadRecord()
  expect(useLearner().recordInfo).toMatchObject(lesson)
})

test('an answer about the former member comes to nothing', async () => {
  // Not awaited yet: `loadRecord` has noted member 7 before its request, and finds member 8 once
  // the answer is there.
  const loaded = loadRecord()
  useSession().clearUserInfo()
  useSession().setUserInfo({ userId: 8 })
  await loaded
  expect(useLearner().recordInfo).toBeUndefined()
})
