import { defineStore } from 'pinia'
import { computed } from 'vue'
import type { Id } from '@/utils/ids'
import { kept, useFields } from './fields'
import type { DownloadedCourse, DownloadItem, SavedLectureFile } from './records'

/** What has become of a lesson that was queued. */
export const DOWNLOAD = { waiting: 0, running: 1, finished: 2, failed: -1 } as const

/** The names under which files are being kept that no list tells of yet. */
export const unlisted = new Set<string>()

/** Lessons kept on the phone, and those still on their way: `services/downloads` changes them. */
export const useDownloads = defineStore('downloads', () => {
  const fields = useFields(
    {
      /** The queue: waiting, running and failed; finished ones until a page or the next start takes them out. */
      downloadingArr: kept<DownloadItem[]>([]),
      downloadArr: kept<DownloadItem[]>([]),
      /** The courses of both. */
      downloadCourseArr: kept<DownloadedCourse[]>([]),
      /** Lecture files, of all courses. */
      downloadNotes: kept<SavedLectureFile[]>([]),
    },
    // Files that no list names are removed.
    true,
  )
  return {
    ...fields,
    /** The video id of each finished download, in the same order. */
    downloadIdArr: computed<Id[]>(() => fields.downloadArr.value.map(({ videoId, ccVideoId }) => videoId || ccVideoId || '')),
    /** The queue runs, here or in another tab. */
    isDownloading: computed(() => fields.downloadingArr.value.some(({ downloadStatus }) => downloadStatus === DOWNLOAD.running)),
  }
})
