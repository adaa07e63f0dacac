import { fileAt, fileNameOf, listKept, removeKept } from '@/runtime/kept-files'
import { useDownloads } from '@/store/downloads'
import { dropEmptyCourses } from './lists'

/**
 * Removes the files that no list names, and from the lists the finished lessons whose file the browser has cleared away.
 * Where it can't tell which files there are, everything stays.
 */
export async function tidy(): Promise<void> {
  const files = await listKept()
  if (!files) return
  const downloads = useDownloads()
  downloads.reread()
  const there = downloads.downloadArr.filter(({ videoPath }) => videoPath && files.includes(fileAt(videoPath)))
  if (there.length < downloads.downloadArr.length) {
    downloads.setDownloadArr(there)
    dropEmptyCourses()
  }
  const ids = downloads.downloadingArr.flatMap(({ videoId, ccVideoId }) => [videoId, ccVideoId])
  const named = new Set([
    ...there.map(({ videoPath }) => fileAt(videoPath!)),
    ...downloads.downloadNotes.map(({ filePath }) => fileAt(filePath)),
    ...(await Promise.all(ids.map((id) => fileNameOf(String(id))))),
  ])
  for (const name of files) if (!named.has(name)) await removeKept(name)
}
