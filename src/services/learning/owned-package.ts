import { computed, watch } from 'vue'
import { useAnswer, useRows } from '@/page'
import { usePage } from '@/runtime'
import { bySubject, isOwned, isPackage, type CourseInfo, type MealSort, type PackageMember, type PackageSubject } from '@/services/course/course-info'
import { courseOrLeave } from '@/services/course/course-or-leave'
import { getCourseLog } from '@/services/course/course-study'
import { useDownloads } from '@/store/downloads'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { listedIn } from '@/utils/lists'
import { LEARNED } from './learning-records'

const COURSE = '/packages/course/views/coursePlay/coursePlay'
const OFFER = '/packages/course/views/courseInfo/courseInfo'

/** What the pages of a package are opened with. */
export interface PackageQuery {
  /** The package; one of its subjects has it as `mealId`. */
  courseId: Id
  mealId: Id
  goodsId: Id
  /** How much of it has been studied, as the page knows it that leads here. */
  process: string
  /** "1": only courses with lessons that are kept on this phone. */
  isComeDownload: string
}

export interface StudySubject extends PackageSubject {
  /** Its courses are given with the package. They go by their subject's name: each exam has an id of its own for it. */
  isGift: boolean
  isNew: boolean
}

const subjectsOf = (courses: PackageMember[], isGift: boolean): StudySubject[] =>
  bySubject(courses, isGift ? 'subjectName' : 'subjectId').map((subject) => ({ ...subject, isGift, isNew: subject.courses.some(({ isNew }) => isNew === 1) }))

/** In which order courses of a package are studied. */
export interface Stage {
  name: string
  courses: PackageMember[]
}

/** Whether a stage of the package names that course. People write the ids, also as 007. */
export const isInStage = ({ courseIds }: Pick<MealSort, 'courseIds'>, { courseId, relCourseId }: PackageMember): boolean =>
  listedIn(courseIds).some((id) => Number(id) === Number(relCourseId ?? courseId))

/** The stages with their courses, and a last one for those that none of them names. */
export function stagesWith(courses: PackageMember[], { mealSortList }: Pick<CourseInfo, 'mealSortList'>): Stage[] {
  if (!mealSortList.length) return []
  const stages = [...mealSortList]
    .sort((one, other) => one.sort - other.sort)
    .map((stage) => ({ name: stage.name, courses: courses.filter((course) => isInStage(stage, course)) }))
  const others = courses.filter((course) => !stages.some((stage) => stage.courses.includes(course)))
  return others.length ? [...stages, { name: '其他阶段', courses: others }] : stages
}

/** The package that a page is opened with, and how far its owner has come. Who doesn't own it, or no longer, is shown what it offers; a single course has a page of its own. */
export function useOwnedPackage() {
  const page = usePage<PackageQuery>()
  const { mealId, courseId = mealId, goodsId, isComeDownload } = givenIn(page.query)
  const session = useSession()
  const downloads = useDownloads()

  const meal = useAnswer(courseOrLeave, () => ({ courseId, goodsId, userId: session.uid }), { covers: true, lasts: true, renewedBy: [LEARNED] })
  /** The last studied course first. */
  const courseLogs = useRows(getCourseLog, () => ({ courseId, userId: session.uid }), { renewedBy: [LEARNED] })

  const info = computed(() => (meal.data && isOwned(meal.data) && isPackage(meal.data) ? meal.data : undefined))
  watch(
    () => meal.data,
    (known) => known && !info.value && page.replace(isOwned(known) ? COURSE : OFFER, { id: courseId }),
  )

  /** Then gifts stand among the courses. */
  const isKeptOnly = isComeDownload === '1'
  const isKept = (course: PackageMember): boolean => downloads.downloadCourseArr.some((kept) => sameId(kept.courseId, course.courseId))
  const gifts = computed(() => info.value?.relevanceCourses ?? [])
  /** Of some packages only live ones. */
  const members = computed(() => (info.value?.courses.length ? info.value.courses : (info.value?.lives ?? [])))
  const courses = computed(() =>
    [...members.value, ...(isKeptOnly ? gifts.value : [])]
      .filter((course) => !isKeptOnly || isKept(course))
      .map((course) => ({ learnTimes: 0, ...course, ...courseLogs.rows.find((log) => sameId(log.courseId, course.courseId)) })),
  )

  return {
    meal,
    /** Once it is known to be theirs. */
    info,
    courses,
    gifts,
    subjects: computed(() => subjectsOf(courses.value, false)),
    giftSubjects: computed(() => subjectsOf(gifts.value, true)),
    courseLogs,
    /** The course that was studied last. */
    lastLog: computed(() => [...courses.value, ...gifts.value].find((course) => sameId(course.courseId, courseLogs.rows[0]?.courseId))),
    /** Undefined until it is known. */
    processOf: ({ learnProcess }: PackageMember): number | undefined => (courseLogs.state === 'done' ? learnProcess || 0 : undefined),
    open: (course: PackageMember): Promise<boolean> =>
      page.open(COURSE, {
        id: course.courseId,
        mealId: info.value!.courseId,
        canplay: 1,
        isMeal: 1,
        canDownload: info.value!.canDownload ? 1 : 0,
      }),
  }
}
