import { computed } from 'vue'
import { useAnswer, useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { loadData, type PackageMember } from '@/services/course/course-info'
import { getCourseLog } from '@/services/course/course-study'
import { useDownloads } from '@/store/downloads'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'
import { LEARNED } from './learning-reports'

/** What the pages of a package are opened with. */
export interface PackageQuery {
  /** The package. */
  courseId: Id
  goodsId: Id
  /** How much of it has been studied, as the page knows it that leads here. */
  process: string
  /** "1": only courses with lessons that are kept on this phone. */
  isComeDownload: string
}

/** The package that a page is opened with, and how far its owner has come. The page loads it at each show. */
export function useOwnedPackage() {
  const { courseId, goodsId, isComeDownload } = usePage<PackageQuery>().query
  const session = useSession()
  const downloads = useDownloads()

  const meal = useAnswer(loadData, () => ({ courseId, goodsId, userId: session.uid }), { covers: true })
  /** The last studied course first. */
  const courseLogs = useRows(getCourseLog, () => ({ courseId, userId: session.uid }), { renewedBy: [LEARNED] })

  const isKept = (course: PackageMember): boolean => downloads.downloadCourseArr.some((kept) => sameId(kept.courseId, course.courseId))
  const courses = computed(() => (meal.data?.courses ?? []).filter((course) => isComeDownload !== '1' || isKept(course)))
  const subjects = computed(() =>
    uniqueBy(courses.value, ({ subjectId }) => subjectId).map(({ subjectId, subjectName }) => {
      const own = courses.value.filter((course) => String(course.subjectId) === String(subjectId))
      return { subjectId, subjectName, isNew: own.some(({ isNew }) => isNew === 1), courses: own }
    }),
  )

  /** Undefined until it is known. */
  function processOf(course: PackageMember): number | undefined {
    if (courseLogs.state !== 'done') return undefined
    return courseLogs.rows.find((log) => sameId(log.courseId, course.courseId))?.learnProcess || 0
  }

  return {
    meal,
    courses,
    subjects,
    courseLogs,
    /** The course that was studied last. */
    lastLog: computed(() => courses.value.find((course) => sameId(course.courseId, courseLogs.rows[0]?.courseId))),
    processOf,
    load(): void {
      void meal.load()
      void courseLogs.load()
    },
  }
}
