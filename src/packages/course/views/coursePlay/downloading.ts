import { computed, reactive } from 'vue'
import { storage, toast, usePage } from '@/runtime'
import { lessonsOf } from '@/services/course/chapters'
import { isPackage } from '@/services/course/course-info'
import { findDownload, keepCourse, snapshot } from '@/services/downloads/lists'
import { downloadVideoArr } from '@/services/downloads/queue'
import { sameId, type Id } from '@/utils/ids'
import { useCoursePlayModule, type CoursePlayQuery } from './course-play-module'

/** Lessons to take along on the phone: the one that plays, or others to choose on a page of their own. */
export function useDownloading() {
  const page = usePage<CoursePlayQuery>()
  const store = useCoursePlayModule()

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

  /** A package decides for all of its courses whether they must be watched whole. */
  const keptAs = (courseId: Id) => ({ ...snapshot(store.selected!, courseId), objectType: store.own!.objectType })

  function downloadClick(): void {
    if (mayNotYet()) return
    const filed = filedUnder()
    storage.set('downCourseInfo', keptAs(filed.selectCourseId))
    void page.open('/packages/course/views/downloadPage/downloadCourse/downloadCourse', filed)
  }

  function startDownload(): void {
    if (mayNotYet()) return
    const lesson = lessonsOf(store.chapters).find(({ chapterId }) => sameId(chapterId, store.player.playChapterId))
    if (!lesson) return
    if (findDownload(lesson)) return void toast('您已下载')
    const filed = filedUnder()
    if (!downloadVideoArr([lesson], filed)) return
    keepCourse(keptAs(filed.selectCourseId))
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
