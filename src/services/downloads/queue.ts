import { toast } from '@/runtime'
import { canKeep, keepForGood } from '@/runtime/kept-files'
import { DOWNLOAD, useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'
import type { Chapter } from '@/store/records'
import type { Id } from '@/utils/ids'
import { findDownload, isSameVideo, isUnfinished } from './lists'
import { STILL } from './progress'
import { downloadStart } from './runner'

/**
 * The queue of lessons that come to the phone to be watched without a network: one at a time, in the order of queuing. It runs
 * for as long as one of them has the status 1, whichever page shows, and in one tab only; `useQueue()` tells how far it is.
 */

/** A lesson, filed under the package through which it is studied and under its course. */
export interface WantedLesson {
  lesson: Chapter
  courseId: Id
  selectCourseId: Id
}

const fresh = ({ lesson, courseId, selectCourseId }: WantedLesson): DownloadItem => {
  const { chapterId, chapterName, videoId, ccVideoId, isLeader } = lesson
  return {
    chapterId,
    chapterName,
    videoId,
    ccVideoId,
    isLeader,
    courseId,
    selectCourseId,
    downloadStatus: DOWNLOAD.waiting,
    progress: 0,
    curMBytes: '',
    totalMBytes: '',
    downloadSpeed: STILL,
  }
}

/**
 * Queues those that are neither in the queue nor on the phone, and starts it. False where the browser keeps no files: the
 * learner has then been told.
 */
export function downloadVideoArr(wanted: WantedLesson[]): boolean {
  if (!canKeep()) {
    void toast('当前浏览器不支持离线下载')
    return false
  }
  const downloads = useDownloads()
  downloads.reread()
  if (!downloads.downloadArr.length && !downloads.downloadingArr.length) {
    void keepForGood()
    // Without a list no file would ever be removed.
    downloads.setDownloadArr([])
  }
  const queue = [...downloads.downloadingArr]
  for (const one of wanted) {
    if (!queue.some((item) => isSameVideo(item, one.lesson)) && !findDownload(one.lesson)) queue.push(fresh(one))
  }
  downloads.setDownloadingArr(queue)
  if (wanted.length) downloadStart()
  return true
}

export const downloadVideo = (wanted: WantedLesson): boolean => downloadVideoArr([wanted])

/** Finished lessons needn't be in the queue any longer. */
export function dropFinished(): void {
  const downloads = useDownloads()
  downloads.reread()
  const open = downloads.downloadingArr.filter(isUnfinished)
  if (open.length < downloads.downloadingArr.length) downloads.setDownloadingArr(open)
}
