import { computed, reactive, ref, watch } from 'vue'
import poster from '@/components/downloads/kept-poster.svg'
import { keptChoice, usePager } from '@/page'
import { storage, usePage } from '@/runtime'
import { deleteDownloads } from '@/services/downloads/finished'
import { learningRecords } from '@/services/learning/learning-records'
import { getMyCourseList, type MyCourse } from '@/services/learning/my-courses'
import { useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'
import { useSession } from '@/store/session'
import { sizeText } from '@/utils/bytes'
import { sameId, type Id } from '@/utils/ids'

/** The tabs: courses as they lie on the phone, and what the learner has bought that they came with. */
export const COURSES = 1
export const PACKAGES = 2

const sum = (items: DownloadItem[], value: (item: DownloadItem) => number): number => items.reduce((total, item) => total + value(item), 0)
const sizeOf = ({ videoSizeBytes = 0 }: DownloadItem): number => videoSizeBytes

/** The courses of which lessons lie on the phone. The learner can choose some, and delete those. */
export function useDownloadPage() {
  const page = usePage<{ noNet: string }>()
  const session = useSession()
  const downloads = useDownloads()
  const noNet = page.query.noNet === '1'

  const active = keptChoice('tab', COURSES)
  const isEditing = ref(false)
  const selectData = ref(new Set<Id>())

  /** Those that came with it, as the tab that shows means it. */
  const lessonsOf = ({ courseId }: { courseId: Id }): DownloadItem[] =>
    downloads.downloadArr.filter((item) => sameId(active.value === COURSES ? item.selectCourseId : item.courseId, courseId))

  const videoSize = (course: { courseId: Id }): string => sizeText(sum(lessonsOf(course), sizeOf))

  /** As a percentage of its bytes: lessons differ in length. */
  function learnProcess(courseId: Id, items: DownloadItem[]): number {
    const progress = new Map(learningRecords(courseId).map(({ moduleId, playProcess = 0 }) => [String(moduleId), playProcess]))
    const learnt = sum(items, (item) => (sizeOf(item) * (progress.get(String(item.chapterId)) ?? 0)) / 100)
    return Math.floor((learnt / sum(items, sizeOf)) * 100) || 0
  }

  const courses = computed(() =>
    downloads.downloadCourseArr.flatMap((course): MyCourse[] => {
      const lessons = downloads.downloadArr.filter(({ selectCourseId }) => sameId(selectCourseId, course.courseId))
      // Without a network there is no other picture.
      return lessons.length ? [{ ...course, iconZfx: poster, isValid: 1, completeStatus: -1, learnProcess: learnProcess(course.courseId, lessons) }] : []
    }),
  )
  const askedPackages = computed(() => {
    const courseIds = [...new Set(downloads.downloadArr.map(({ courseId }) => String(courseId)))].join()
    return session.isLogin && courseIds ? { userId: session.uid, courseIds } : undefined
  })
  const packages = usePager(getMyCourseList, () => askedPackages.value, { pageSize: 5, onDemand: true })
  const list = computed(() => (active.value === COURSES ? courses.value : packages.rows))

  function edit(isOn: boolean): void {
    isEditing.value = isOn
    selectData.value = new Set()
  }

  function changeActive(tab: number): void {
    active.value = tab
    edit(false)
  }

  async function deleteData(): Promise<void> {
    const chosen = list.value.filter(({ courseId }) => selectData.value.has(courseId))
    if (!chosen.length) throw '没有选中的课程'
    const items = chosen.flatMap(lessonsOf)
    if (active.value === PACKAGES) for (const { selectCourseId } of items) storage.remove(`payCourseChapterId${selectCourseId}`)
    await deleteDownloads(items)
    edit(false)
  }

  // A lesson has come: what was chosen may mean more than the learner knows.
  page.on('update', () => (selectData.value = new Set()))
  watch(
    () => list.value.length,
    (length) => length || edit(false),
  )

  return reactive({
    noNet,
    active,
    isEditing,
    selectData,
    courses,
    packages,
    hasPackages: computed(() => askedPackages.value !== undefined),
    list,
    videoSize,
    edit,
    changeActive,
    deleteData,
  })
}
