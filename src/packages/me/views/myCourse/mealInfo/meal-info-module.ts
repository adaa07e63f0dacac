import { computed, ref } from 'vue'
import { usePage } from '@/runtime'
import { useAnswer, useRows } from '@/services/answers'
import { loadData, type MealSort, type PackageMember } from '@/services/course-api'
import { getCourseLog } from '@/services/course-study'
import { keptChoice } from '@/services/kept-choice'
import { LEARNING_REPORTED, type Reported } from '@/services/learning-reports'
import { useDownloads } from '@/store/downloads'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'

export interface MealQuery {
  /** The package. */
  courseId: Id
  goodsId: Id
  /** How much of it has been studied, as the page knows it that leads here. */
  process: string
  /** "1": only courses with lessons that are kept on this phone. */
  isComeDownload: string
}

/** What the list is narrowed to. */
type Filter = { stage: MealSort } | { year: string }

const isIn = ({ courseIds }: MealSort, { courseId }: PackageMember): boolean => String(courseIds).split(',').includes(String(courseId))

export const useMealInfoModule = registerModuleCustom('mealInfoModule', () => {
  const page = usePage<MealQuery>()
  const { courseId, goodsId, isComeDownload } = page.query
  const session = useSession()
  const downloads = useDownloads()

  const meal = useAnswer(loadData, () => (session.isLogin ? { courseId, goodsId, userId: session.uid } : undefined))
  /** How far the learner has come, the last studied course first. */
  const courseLogs = useRows(getCourseLog, () => (session.isLogin ? { courseId, userId: session.uid } : undefined), { beside: true })

  const filter = keptChoice<Filter | undefined>('filter', undefined)
  /** Ids of the subjects that the learner has folded. */
  const folded = ref(new Set<Id | undefined>())

  const isKept = (course: PackageMember): boolean => downloads.downloadCourseArr.some((kept) => sameId(kept.courseId, course.courseId))
  const courses = computed(() => (meal.data?.courses ?? []).filter((course) => isComeDownload !== '1' || isKept(course)))
  const years = computed(() => uniqueBy(courses.value, ({ relateYear }) => relateYear).flatMap(({ relateYear }) => relateYear ?? []))

  const stage = computed(() => (filter.value && 'stage' in filter.value ? filter.value.stage : undefined))
  const relateYear = computed(() => (filter.value && 'year' in filter.value ? filter.value.year : undefined))

  const isShown = (course: PackageMember): boolean =>
    (!stage.value || isIn(stage.value, course)) && (!relateYear.value || sameId(course.relateYear, relateYear.value))

  /** The courses that are shown, by subject. */
  const subjectCourses = computed(() =>
    uniqueBy(courses.value, ({ subjectId }) => subjectId)
      .map(({ subjectId, subjectName }) => {
        const all = courses.value.filter((course) => String(course.subjectId) === String(subjectId))
        return { subjectId, subjectName, isNew: all.some(({ isNew }) => Number(isNew) === 1), courses: all.filter(isShown) }
      })
      .filter((subject) => subject.courses.length),
  )

  const lastLog = computed(() => courses.value.find((course) => sameId(course.courseId, courseLogs.rows[0]?.courseId)))
  /** Undefined until it is known. */
  function processOf(course: PackageMember): number | undefined {
    if (courseLogs.state !== 'done') return undefined
    return Number(courseLogs.rows.find((log) => sameId(log.courseId, course.courseId))?.learnProcess) || 0
  }

  // What has been studied last is told while the learner is on the way here.
  page.on<Reported>(LEARNING_REPORTED, ({ isLast }) => void (isLast && page.isFront() && courseLogs.load()))

  function changeSubject(id?: Id): void {
    if (!folded.value.delete(id)) folded.value.add(id)
  }

  function load(): void {
    folded.value.clear()
    void meal.load()
    void courseLogs.load()
  }

  return { meal, courses, years, filter, stage, relateYear, subjectCourses, folded, courseLogs, lastLog, processOf, changeSubject, load }
})
