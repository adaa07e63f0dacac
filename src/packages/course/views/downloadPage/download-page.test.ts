/*
 * Checks the list of downloaded courses: which ones appear, the progress and size they show, and
 * what a deletion takes along. Courses 5 and 6 have finished lessons, course 7 only one that is
 * still loading.
 */
import { expect, test } from 'vitest'
import { finished, keepFilms } from '@/services/downloads/testing'
import { keepPlace } from '@/services/learning/learning-records'
import { useDownloads } from '@/store/downloads'
import { openPage } from '@/testing'
import { useDownloadPage } from './download-page'

const MIB = 1024 * 1024
const course = (courseId: number) => ({ courseId, courseName: '精讲班', courseType: 1, useStatus: 2, chapters: [] })

test('a course shows how much of its bytes has been watched; deleted, it leaves with its lessons, unless others are on their way', async () => {
  keepFilms(1, 2, 3, 4)
  const { result: store } = openPage(() => {
    const downloads = useDownloads()
    downloads.setDownloadCourseArr([course(5), course(6), course(7)])
    downloads.setDownloadArr([
      finished(1, { videoSizeBytes: 60 * MIB }),
      finished(2, { videoSizeBytes: 40 * MIB }),
      finished(3, { selectCourseId: 6, videoSizeBytes: 5000 }),
    ])
    downloads.setDownloadingArr([finished(4, { selectCourseId: 7, downloadStatus: 0 })])
    // Half of lesson 1 is watched: 50 percent of 60 MiB is 30 of the course's 100 MiB, hence 30.
    keepPlace(5, { moduleId: 1, playTime: 300, totalTime: 600 }, { courseId: 5, definition: 'HD', initialTime: 0, isAudition: 0 }, 300)
    return useDownloadPage()
  })
  const shown = () => store.list.map((row) => [row.courseId, row.learnProcess, store.videoSize(row)])
  expect(shown()).toEqual([[5, 30, '100M'], [6, 0, '4K']])
  store.edit(true)
  // Chosen after `edit`, which empties the selection.
  store.selectData = new Set([5])
  await store.deleteData()
  expect(shown()).toEqual([[6, 0, '4K']])
  // Course 7 was never in the list, yet its record must outlive the deletion.
  expect([store.isEditing, useDownloads().downloadCourseArr.map(({ courseId }) => courseId)]).toEqual([false, [6, 7]])
})
