import { useDownloads } from '@/store/downloads'
import type { DownloadedCourse, DownloadItem } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { isPackage, type Chapter, type CourseInfo } from '../course-api'

/** How a lesson's video is known: among the finished downloads, and on the phone's disk. */
export const videoKey = ({ videoId, ccVideoId }: Pick<Chapter, 'videoId' | 'ccVideoId'>): Id => videoId || ccVideoId || ''

type Video = Parameters<typeof videoKey>[0]

export const isSameVideo = (one: Video, other: Video): boolean =>
  Boolean(one.videoId && other.videoId && sameId(one.videoId, other.videoId)) ||
  Boolean(one.ccVideoId && one.ccVideoId === other.ccVideoId)

/** The finished download of a lesson. */
export const findDownload = (lesson: Video): DownloadItem | undefined =>
  useDownloads().downloadArr.find((item) => isSameVideo(item, lesson))

export const isQueued = (lesson: Video): boolean => useDownloads().downloadingArr.some((item) => isSameVideo(item, lesson))

/** Changes one of the queue's lessons, on top of what another tab has stored meanwhile; undefined: it has left the queue. */
export function changeQueued(item: Video, changes: Partial<DownloadItem>): DownloadItem | undefined {
  const downloads = useDownloads()
  downloads.reread()
  let changed: DownloadItem | undefined
  const queue = downloads.downloadingArr.map((other) => (isSameVideo(other, item) ? (changed = { ...other, ...changes }) : other))
  if (changed) downloads.setDownloadingArr(queue)
  return changed
}

/** What the offline pages show of a course. `chosen`: the one of a package that is studied. */
function snapshot(course: CourseInfo, chosen: Id): DownloadedCourse {
  const shown = isPackage(course) ? { ...course, ...course.courses.find(({ courseId }) => sameId(courseId, chosen)) } : course
  const { courseId, courseName, courseType, icon, iconZfx, majorName, className, hours, validText, canDownload, useStatus } = shown
  return { courseId, courseName, courseType, icon, iconZfx, majorName, className, hours, validText, canDownload, useStatus, chapters: course.chapters }
}

/** Notes a course with downloads, in place of what was noted of it before. */
export function keepCourse(course: CourseInfo, selectCourseId: Id): void {
  const downloads = useDownloads()
  downloads.reread()
  const own = snapshot(course, selectCourseId)
  const known = downloads.downloadCourseArr
  const isKnown = known.some(({ courseId }) => sameId(courseId, own.courseId))
  downloads.setDownloadCourseArr(isKnown ? known.map((other) => (sameId(other.courseId, own.courseId) ? own : other)) : [...known, own])
}

/** A course stays noted for as long as it has a lesson, finished or queued. */
export function dropEmptyCourses(): void {
  const downloads = useDownloads()
  const lessons = [...downloads.downloadArr, ...downloads.downloadingArr]
  const used = downloads.downloadCourseArr.filter(({ courseId }) => lessons.some(({ selectCourseId }) => sameId(selectCourseId, courseId)))
  if (used.length < downloads.downloadCourseArr.length) downloads.setDownloadCourseArr(used)
}

/** Notes how far a finished lesson has been watched without a network. */
export function keepPlace(lesson: Video, place: Pick<DownloadItem, 'playProgress' | 'initialTime'>): void {
  const downloads = useDownloads()
  downloads.reread()
  downloads.setDownloadArr(downloads.downloadArr.map((item) => (isSameVideo(item, lesson) ? { ...item, ...place } : item)))
}

/** Takes a lesson out of the queue, which loses its part of a file; when it is the running one, the queue stops. */
export function leaveQueue(lesson: Video): void {
  const downloads = useDownloads()
  downloads.reread()
  downloads.setDownloadingArr(downloads.downloadingArr.filter((item) => !isSameVideo(item, lesson)))
}
