import { storage } from '@/runtime'
import { fileAt, fileNameOf, listKept, removeKept } from '@/runtime/kept-files'
import { unlisted, useDownloads } from '@/store/downloads'
import { sameId } from '@/utils/ids'
import { keepOnly } from './lists'

/**
 * What no lesson needs any more goes: notes of courses, and files that no list names. Finished lessons whose file the browser
 * has cleared away leave the lists. Where it can't tell which files there are, all of them stay.
 */
export async function tidy(): Promise<void> {
  const files = await listKept()
  const downloads = useDownloads()
  keepOnly(({ videoPath }) => !files || Boolean(videoPath && files.includes(fileAt(videoPath))))
  // A course stays noted for as long as it has a lesson, finished or queued.
  const lessons = [...downloads.downloadArr, ...downloads.downloadingArr]
  const used = downloads.downloadCourseArr.filter(({ courseId }) => lessons.some(({ selectCourseId }) => sameId(selectCourseId, courseId)))
  if (used.length < downloads.downloadCourseArr.length) downloads.setDownloadCourseArr(used)
  if (!files) return
  // From the first file on there is a list: a missing one has been lost, and could name any of them.
  if (!files.length) downloads.setDownloadArr([])
  if (storage.get('downloadArr') === '') return
  const ids = downloads.downloadingArr.flatMap(({ videoId, ccVideoId }) => [videoId, ccVideoId])
  const named = new Set([
    ...downloads.downloadArr.map(({ videoPath }) => fileAt(videoPath!)),
    ...downloads.downloadNotes.map(({ filePath }) => fileAt(filePath)),
    ...(await Promise.all([...ids, ...unlisted].map((name) => fileNameOf(String(name))))),
  ])
  for (const name of files) if (!named.has(name)) await removeKept(name)
}
