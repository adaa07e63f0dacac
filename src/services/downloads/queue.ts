import { toast } from '@/runtime'
import { canKeep, keepForGood } from '@/runtime/kept-files'
import { DOWNLOAD } from '@/store/downloads'
import type { Chapter, DownloadItem } from '@/store/records'
import { pick } from '@/utils/pick'
import { findDownload, isSameVideo, latestLists } from './lists'
import { STILL } from './progress'
import { downloadStart } from './runner'

/**
 * The queue of lessons that come to the phone to be watched without a network: one at a time, in the order of queuing. It runs
 * for as long as one of them has the status 1, whichever page shows, and in one tab only; `useQueue()` tells how far it is.
 */

/**
 * Queues those that are neither in the queue nor on the phone, and starts it. They are `filed` under the package through which
 * they are studied and under their course. False where the browser keeps no files: the learner has then been told.
 */
export function downloadVideoArr(lessons: Chapter[], filed: Pick<DownloadItem, 'courseId' | 'selectCourseId'>): boolean {
  if (!canKeep()) {
    void toast('当前浏览器不支持离线下载')
    return false
  }
  const downloads = latestLists()
  if (!downloads.downloadArr.length && !downloads.downloadingArr.length) {
    void keepForGood()
    // Without a list no file would ever be removed.
    downloads.setDownloadArr([])
  }
  const queue = [...downloads.downloadingArr]
  for (const lesson of lessons) {
    if (findDownload(lesson) || queue.some((item) => isSameVideo(item, lesson))) continue
    queue.push({
      ...pick(lesson, ['chapterId', 'chapterName', 'videoId', 'ccVideoId', 'isLeader', 'serviceProvider']),
      ...filed,
      downloadStatus: DOWNLOAD.waiting,
      progress: 0,
      curMBytes: '',
      totalMBytes: '',
      downloadSpeed: STILL,
    })
  }
  downloads.setDownloadingArr(queue)
  if (lessons.length) downloadStart()
  return true
}
