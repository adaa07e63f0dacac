/*
 * Feeds `getCourseInfo()` and `getLogByCourseId()` loosely typed answers through a stubbed `fetch`
 * and checks the records that come out, with a new Pinia before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages } from '@/runtime'
import { getLogByCourseId } from '@/services/learning/learning-records'
import { isOwned, getCourseInfo } from './course-info'

const answer = (data: unknown): void => void vi.stubGlobal('fetch', async () => Response.json({ code: '200', data }))

beforeEach(() => {
  setActivePinia(createPinia())
  installPages([])
})

test('a course whose codes are texts and whose lists are null is one like any other', async () => {
  const lesson = { chapterId: '3', type: '1', isAudition: '1', childrens: null, records: null }
  // `useStatus` '2' has to come out as the number 2, since `isOwned()` compares strictly, while
  // `salePrice` stays a text. The null chapter is dropped, which puts chapter 2 at index 0;
  // `files`, absent here, becomes an empty list just like the null `courses`.
  answer({ courseId: '7', useStatus: '2', objectType: '2', salePrice: '199.00', chapters: [null, { chapterId: 2, childrens: [lesson] }], courses: null })
  const course = await getCourseInfo({ courseId: 7 })
  expect(isOwned(course)).toBe(true)
  expect(course).toMatchObject({ courseId: '7', objectType: 2, salePrice: '199.00', courses: [], files: [], courseNotes: [] })
  expect(course.chapters[0]!.childrens).toMatchObject([{ chapterId: '3', type: 1, isAudition: 1, childrens: [], records: [] }])
})

test('where a learner has stopped is read the same way', async () => {
  answer([{ moduleId: '3', playTime: '90', totalTime: '600', playEnd: '0' }])
  expect(await getLogByCourseId()).toMatchObject([{ moduleId: '3', playTime: 90, totalTime: 600, playEnd: 0 }])
})
