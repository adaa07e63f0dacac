import { computed, reactive } from 'vue'
import { storage, toast, usePage } from '@/runtime'
import { lessonsOf } from '@/services/course/chapters'
import { isPackage } from '@/services/course/course-info'
import { findDownload, keepCourse, snapshot } from '@/services/downloads/lists'
import { downloadVideo } from '@/services/downloads/queue'
import type { VideoLog } from '@/services/learning/learning-reports'
import { useDownloads } from '@/store/downloads'
import type { Chapter } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { useCoursePlayModule, type CoursePlayQuery } from './course-play-module'

/** As a percentage. */
const shareOf = ({ playTime, totalTime }: VideoLog): number => Math.floor((playTime / totalTime) * 100) || 0

/** Lessons to take along on the phone: the one that plays, or others to choose on a page of their own. */
export function useDownloading() {
  const page = usePage<CoursePlayQuery>()
  const store = useCoursePlayModule()
  const downloads = useDownloads()

  /** Of a package and of the course itself: 1 allows it. */
  const rights = computed(() => ({ meal: Number(page.query.canDownload), course: store.selected?.canDownload }))
  /** A package decides for all of its courses. */
  const mayDownload = computed(() => (page.query.isMeal === '1' ? rights.value.meal : rights.value.course) === 1)

  function filedUnder() {
    const { courseId } = store.selected!
    const whole = isPackage(store.own!) ? store.own!.courseId : courseId
    return { courseId: store.mealId ?? whole, selectCourseId: courseId }
  }

  const mayNotYet = (): boolean => !mayDownload.value && Boolean(toast('购买7天内不能下载'))

  /** With how far the learner has come in each lesson: who chooses sees it, and without a network they go on there. */
  function withProgress(chapters: Chapter[]): Chapter[] {
    const { records } = store.player
    const logs = new Map(records.all().map((log) => [String(log.moduleId), log]))
    /** Until the records have been read nobody knows of the others. */
    const unknown = records.isRead() ? { playProcess: 0, playTime: 0 } : {}
    function add(chapter: Chapter): Chapter {
      const log = logs.get(String(chapter.chapterId))
      const progress = log ? { playProcess: log.playProcess ?? shareOf(log), playTime: log.playTime } : unknown
      return { ...chapter, ...progress, childrens: chapter.childrens.map(add) }
    }
    return chapters.map(add)
  }

  const keepSnapshot = (courseId: Id): void => keepCourse(snapshot({ ...store.selected!, chapters: withProgress(store.chapters) }, courseId))

  /** What was studied since belongs to what the phone tells of a course without a network. */
  function renewSnapshot(): void {
    const { courseId } = store.selected ?? {}
    if (courseId && downloads.downloadCourseArr.some((kept) => sameId(kept.courseId, courseId))) keepSnapshot(courseId)
  }
  page.onHide(renewSnapshot)
  page.onUnload(renewSnapshot)

  function downloadClick(): void {
    if (mayNotYet()) return
    const filed = filedUnder()
    storage.set('downCourseInfo', snapshot({ ...store.selected!, chapters: withProgress(store.chapters) }, filed.selectCourseId))
    void page.open('/packages/course/views/downloadPage/downloadCourse/downloadCourse', filed)
  }

  function startDownload(): void {
    if (mayNotYet()) return
    const lesson = lessonsOf(withProgress(store.chapters)).find(({ chapterId }) => sameId(chapterId, store.player.playChapterId))
    if (!lesson) return
    if (findDownload(lesson)) return void toast('您已下载')
    const filed = filedUnder()
    if (!downloadVideo({ lesson, ...filed })) return
    keepSnapshot(filed.selectCourseId)
    void toast('已加入下载队列')
  }

  return reactive({
    mayDownload,
    /** The player offers it even where a package then refuses. */
    isOffered: computed(() => store.viewer.isOwner && Object.values(rights.value).includes(1)),
    downloadClick,
    startDownload,
  })
}
