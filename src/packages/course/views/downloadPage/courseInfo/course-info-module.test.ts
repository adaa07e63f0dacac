/*
 * Runs the module on a course whose lessons 1 and 3 are recorded as finished downloads, while
 * lesson 2 has no record. The first test follows the saved places through a change of lesson and a
 * page hide. The second asks for lessons that can't be played and checks that lesson 1 stays
 * loaded.
 */
import { expect, test } from 'vitest'
import { messages } from '@/runtime'
import type { Chapter } from '@/store/records'
import { finished, keepFilms } from '@/services/downloads/testing'
import { useDownloads } from '@/store/downloads'
import { openPage } from '@/testing'
import { useCourseInfoModule } from './course-info-module'

const lesson = (chapterId: number): Chapter => ({ chapterId, chapterName: `第${chapterId}节`, childrens: [], type: 1, videoId: chapterId, isAudition: 0, liveStatus: 0 })
/**
 * Lesson 10 has no video and only groups 2 and 3, so the module has to look inside it to find what
 * follows lesson 1.
 */
const chapters = [lesson(1), { ...lesson(10), videoId: null, childrens: [lesson(2), lesson(3)] }]
const course = { courseId: 5, courseName: '精讲班', courseType: 1, useStatus: 2, chapters }
const at = (currentTime: number) => ({ detail: { currentTime, duration: 200 } })

function openCourse() {
  const opened = openPage(() => {
    useDownloads().setDownloadCourseArr([course])
    useDownloads().setDownloadArr([finished(1), finished(3, { initialTime: 190, playProgress: 95 })])
    return useCourseInfoModule()
  }, 'id=5')
  return { page: opened.page, store: opened.result }
}

test('each lesson goes on where it was left, shortly before what is nearly over; the next one is the next on the phone', async () => {
  keepFilms(1, 3)
  const { page, store } = openCourse()
  await store.changePlayChapter(lesson(1))
  store.videoTime(at(77.7))
  expect(store.nextChapter?.chapterId).toBe(3)
  await store.changePlayChapter(lesson(3))
  // 95 percent is above 90, so it starts 10 seconds earlier: 190 - 10 = 180.
  expect(store.lesson).toMatchObject({ src: 'film3;video/mp4', initialTime: 180 })
  // Starting lesson 3 saved lesson 1: 77.7 is cut to 77, and 77 / 200 gives 38 percent.
  expect(useDownloads().downloadArr[0]).toMatchObject({ initialTime: 77, playProgress: 38 })
  store.videoTime(at(20))
  page.hide()
  expect(useDownloads().downloadArr[1]).toMatchObject({ initialTime: 20, playProgress: 10 })
})

test.each([
  [2, '这节课没有下载哦', [1, 3]],
  [3, '本地视频不存在', [1]],
])('lesson %i, which isn’t there, only brings “%s”', async (id, message, left) => {
  // Lesson 3 keeps its record but has no film; asking for it drops that record, so only 1 is left.
  keepFilms(1)
  const { store } = openCourse()
  await store.changePlayChapter(lesson(1))
  expect(await store.changePlayChapter(lesson(id))).toBe(false)
  expect([messages.toast?.text, store.lesson?.src, store.playChapterId]).toEqual([message, 'film1;video/mp4', 1])
  expect(useDownloads().downloadIdArr).toEqual(left)
})
