import { computed, ref, shallowRef } from 'vue'
import { storage, toast, usePage } from '@/runtime'
import { lessonsOf } from '@/services/course/chapters'
import { openDownload } from '@/services/downloads/finished'
import { findDownload, keepPlace } from '@/services/downloads/lists'
import { useDownloads } from '@/store/downloads'
import { registerModuleCustom } from '@/store/page-module'
import type { Chapter } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'

/** From so many percent on a lesson is nearly over, and goes on some seconds before. */
const NEARLY_OVER = 90
const LEAD = 10

/** Plays the lessons of a course that lie on the phone, and remembers there how far the learner has come. */
export const useCourseInfoModule = registerModuleCustom(
  'courseInfoModule',
  () => {
    const page = usePage<{ id: Id }>()
    const downloads = useDownloads()
    const info = computed(() => downloads.downloadCourseArr.find(({ courseId }) => sameId(courseId, page.query.id)))
    /** In their order, those that can be played. */
    const chapterArr = computed(() => lessonsOf(info.value?.chapters ?? []).filter(findDownload))

    /** The key of the lesson that was started last in this course. */
    const LAST = `payCourseChapterId${page.query.id}`
    const playChapterId = ref(storage.get<Id>(LAST))
    const activeChapter = computed(() => chapterArr.value.find(({ chapterId }) => sameId(chapterId, playChapterId.value)))
    const nextChapter = computed(() => activeChapter.value && chapterArr.value[chapterArr.value.indexOf(activeChapter.value) + 1])

    const lesson = shallowRef<ReturnType<typeof setUp>>()
    const isRunning = ref(false)
    const playEnd = ref(false)
    const isTipsPay = ref(true)
    /** In whole seconds; the length is 0 until it is known. */
    let place = { playTime: 0, totalTime: 0 }

    function setUp(chapter: Chapter, src: string) {
      const { chapterId, chapterName, ccVideoId, videoId } = chapter
      const { initialTime = 0, playProgress = 0 } = findDownload(chapter) ?? {}
      return {
        chapter,
        src,
        definitions: [{ label: '超清', value: 'HD', playURL: src }],
        initialTime: playProgress > NEARLY_OVER ? Math.max(0, initialTime - LEAD) : initialTime,
        videoParams: { title: chapterName, chapterId, videoId: ccVideoId || videoId || null, objectType: 0 },
      }
    }

    function savePlace(): void {
      const item = lesson.value && findDownload(lesson.value.chapter)
      const { playTime, totalTime } = place
      if (item && totalTime) keepPlace(item, { playProgress: Math.floor((playTime / totalTime) * 100), initialTime: playTime })
    }
    page.onHide(savePlace)
    page.onUnload(savePlace)

    /** Returns whether it plays now. What plays already gives way to nothing that can't. */
    async function changePlayChapter(chapter: Chapter): Promise<boolean> {
      const item = findDownload(chapter)
      const isThere = item && (await openDownload(item))
      if (!isThere) {
        void toast(item ? '本地视频不存在' : '这节课没有下载哦')
        return false
      }
      savePlace()
      place = { playTime: 0, totalTime: 0 }
      lesson.value = setUp(chapter, item.videoPath!)
      playChapterId.value = chapter.chapterId
      storage.set(LAST, chapter.chapterId)
      playEnd.value = isTipsPay.value = false
      return true
    }

    return {
      info,
      playChapterId,
      activeChapter,
      nextChapter,
      lesson,
      isRunning,
      playEnd,
      isTipsPay,
      changePlayChapter,
      videoTime({ detail }: { detail: { currentTime: number; duration: number } }): void {
        place = { playTime: Math.floor(detail.currentTime), totalTime: Math.floor(detail.duration) }
      },
      videoEnd(): void {
        playEnd.value = true
        savePlace()
      },
    }
  },
)
