import { events } from '@/runtime'
import { isPackage, type CourseInfo } from '@/services/course/course-info'
import { DOWNLOAD, useDownloads } from '@/store/downloads'
import type { Chapter, DownloadedCourse, DownloadItem } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { pick } from '@/utils/pick'

/** How a lesson's video is known: among the finished downloads, and on the phone's disk. */
export const videoKey = ({ videoId, ccVideoId }: Pick<Chapter, 'videoId' | 'ccVideoId'>): Id => videoId || ccVideoId || ''

type Video = Parameters<typeof videoKey>[0]

/** The lists as they are now, whichever tab has written them: what changes them begins with these. */
export function latestLists(): ReturnType<typeof useDownloads> {
  const downloads = useDownloads()
  downloads.reread()
  return downloads
}

export const isSameVideo = (one: Video, other: Video): boolean =>
  Boolean(one.videoId && other.videoId && sameId(one.videoId, other.videoId)) || Boolean(one.ccVideoId && one.ccVideoId === other.ccVideoId)

/** The finished download of a lesson. */
export const findDownload = (lesson: Video): DownloadItem | undefined => useDownloads().downloadArr.find((item) => isSameVideo(item, lesson))

/** It is on its way, or was meant to be. */
export const isUnfinished = ({ downloadStatus }: DownloadItem): boolean => downloadStatus !== DOWNLOAD.finished

/** Changes one of the queue's lessons; undefined: it has left the queue. */
export function changeQueued(item: Video, changes: Partial<DownloadItem>): DownloadItem | undefined {
  const downloads = latestLists()
  let changed: DownloadItem | undefined
  const queue = downloads.downloadingArr.map((other) => (isSameVideo(other, item) ? (changed = { ...other, ...changes }) : other))
  if (changed) downloads.setDownloadingArr(queue)
  return changed
}

const OF_COURSE = [
  'courseName',
  'courseType',
  'icon',
  'iconZfx',
  'majorName',
  'className',
  'hours',
  'validText',
  'canDownload',
  'useStatus',
  'objectType',
] as const
const OF_CHAPTER = [
  ...(['chapterId', 'chapterName', 'type', 'videoId', 'ccVideoId', 'isLeader', 'serviceProvider', 'isAudition'] as const),
  ...(['liveStatus', 'liveTimeText', 'records', 'dateLength', 'dateLengthText'] as const),
]

const chapterOf = (chapter: Chapter): Chapter => ({ ...pick(chapter, OF_CHAPTER), childrens: chapter.childrens.map(chapterOf) })

/**
 * What the pages of downloads show of a course: whole ones would soon fill the browser's store. `chosen`: the one of a package
 * that is studied.
 */
export function snapshot(course: CourseInfo, chosen: Id): DownloadedCourse {
  const shown = isPackage(course) ? { ...course, ...course.courses.find(({ courseId }) => sameId(courseId, chosen)) } : course
  return { ...pick(shown, OF_COURSE), courseId: chosen, chapters: course.chapters.map(chapterOf) }
}

/** Notes a course with downloads, in place of what was noted of it before. */
export function keepCourse(course: DownloadedCourse): void {
  const downloads = latestLists()
  const isIt = ({ courseId }: DownloadedCourse): boolean => sameId(courseId, course.courseId)
  const known = downloads.downloadCourseArr
  downloads.setDownloadCourseArr(known.some(isIt) ? known.map((other) => (isIt(other) ? course : other)) : [...known, course])
}

/** Notes how far a finished lesson has been watched: the app goes by the learner's records. */
export function keepProgress(lesson: Video, progress: Pick<DownloadItem, 'playProgress' | 'initialTime'>): void {
  const downloads = latestLists()
  downloads.setDownloadArr(downloads.downloadArr.map((item) => (isSameVideo(item, lesson) ? { ...item, ...progress } : item)))
}

/** Takes lessons out of the queue. One that is on its way loses its part of a file; when it is the running one, the queue stops. */
export function dropQueued(isOut: (item: DownloadItem) => boolean): void {
  const downloads = latestLists()
  const queue = downloads.downloadingArr.filter((item) => !isOut(item))
  if (queue.length < downloads.downloadingArr.length) downloads.setDownloadingArr(queue)
}

export const leaveQueue = (lesson: Video): void => dropQueued((item) => isSameVideo(item, lesson))

/** Finished lessons needn't be in the queue any longer. */
export const dropFinished = (): void => dropQueued((item) => !isUnfinished(item))

/** Only these finished lessons are left. The others leave the queue's list as well, so that they can be queued anew. */
export function keepOnly(isThere: (item: DownloadItem) => boolean): void {
  const downloads = latestLists()
  const there = downloads.downloadArr.filter(isThere)
  if (there.length < downloads.downloadArr.length) downloads.setDownloadArr(there)
  dropQueued((item) => !isUnfinished(item) && !findDownload(item))
}

export function hasDownloads(): boolean {
  const { downloadingArr, downloadArr, downloadNotes } = latestLists()
  return [downloadingArr, downloadArr, downloadNotes].some(({ length }) => length)
}

/** Begins anew with an empty list. The files go with the next tidying up. */
export function forgetDownloads(): void {
  const downloads = useDownloads()
  events.emit('ccPlayUpdate')
  downloads.setDownloadingArr([])
  downloads.setDownloadArr([])
  downloads.setDownloadNotes([])
}
