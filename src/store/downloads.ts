import { defineStore } from 'pinia'
import type { Id } from '@/utils/ids'
import { field, kept, useFields } from './fields'
import type { DownloadItem, SavedLectureFile } from './records'

/** Lessons kept on the phone, and those still on their way. */
export const useDownloads = defineStore('downloads', () => {
  const fields = useFields({
    /** The queue: waiting, running and failed. */
    downloadingArr: kept<DownloadItem[]>([]),
    downloadArr: kept<DownloadItem[]>([]),
    /** The video id of each finished download, in the same order. */
    downloadIdArr: kept<Id[]>([]),
    downloadCourseArr: kept<{ courseId: Id }[]>([]),
    /** Lecture files, of all courses. */
    downloadNotes: kept<SavedLectureFile[]>([]),
    isDownloading: field(false),
  })

  function addDownloadArr(item: DownloadItem): void {
    fields.setDownloadArr([...fields.downloadArr.value, item])
    fields.setDownloadIdArr([...fields.downloadIdArr.value, item.videoId || item.ccVideoId || ''])
  }

  /** After a restart nothing is running: what was goes back to waiting, and finished entries leave the queue. */
  function repairQueue(): void {
    const open = fields.downloadingArr.value.filter((item) => item.downloadStatus !== 2)
    if (open.length) {
      fields.setDownloadingArr(open.map((item) => ({ ...item, downloadStatus: item.downloadStatus === 1 ? 0 : item.downloadStatus })))
    }
  }

  return { ...fields, addDownloadArr, repairQueue }
})
