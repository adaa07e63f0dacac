import { computed, ref, shallowRef, watch } from 'vue'
import { usePage } from '@/runtime'
import { useAnswer, useRows } from '@/services/answers'
import { directoryOf, nearestLive, type Viewer } from '@/services/chapters'
import { loadData, selectCourseRelevance, type Chapter, type CourseInfo, type LectureFile, type PackageMember } from '@/services/course-api'
import { useLessonPlayer, type Wanted } from '@/services/lesson-player'
import { useLiveCountdown } from '@/services/live-countdown'
import { hasWorked } from '@/services/request'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { newest } from '@/utils/time'

/** What the page was opened with. */
export interface CourseInfoQuery {
  id: string
  goodsId: string
  /** The package that the course was opened from. */
  mealId: string
  activityId: string
  /** The lesson to go on with. */
  moduleId: string
  /** "0": at this second of it, when there is no record. */
  replay: string
  playTime: string
  /** The tab to show first. */
  tabIndex: string
  isFromLectureRecord: string
  /** "1": opened for its trials alone. */
  isAudition: string
}

/** The course whose chapters show: the page's own, one of a package, or another year. */
interface Selected {
  courseId: Id
  goodsId?: Id
  chapters: Chapter[]
  files: LectureFile[]
}

const PACKAGE = 5
const OWNED = 2

export const useCourseInfoModule = registerModuleCustom(
  'courseInfoModuleApp',
  () => {
    const page = usePage<CourseInfoQuery>()
    const session = useSession()
    const school = useSchool()
    const learner = useLearner()
    const { id = '', activityId, moduleId, replay, playTime, tabIndex } = page.query
    const mealId = page.query.mealId || undefined

    const detailTabIndex = ref(Number(tabIndex ?? 0))
    /** Stays while its successor is on its way. */
    const info = shallowRef<CourseInfo>()
    const selected = shallowRef<Selected>()
    /** The course that the learner has chosen; `selected` may be another year of it. */
    const chosenId = ref<Id>()

    const course = useAnswer(
      (params, flags) => loadData(params, { ...flags, noToast: true }),
      () => ({
        courseId: id,
        goodsId: page.query.goodsId || undefined,
        userId: session.uid,
        activityId,
        regionId: learner.isZk && learner.adress ? learner.adress.value : undefined,
        mealId,
      }),
    )
    const years = useRows(selectCourseRelevance, () => (chosenId.value ? { courseId: chosenId.value, isNew: true } : undefined), { beside: true })
    const askCourse = newest(loadData)

    const viewer = computed<Viewer>(() => ({
      isLogin: session.isLogin,
      isOwner: info.value?.useStatus === OWNED,
      auditionType: school.orgInfo.auditionType,
    }))
    const chapters = computed(() => selected.value?.chapters ?? [])
    const live = computed(() => nearestLive(chapters.value))

    const player = useLessonPlayer(() => ({
      pageCourseId: id,
      courseId: selected.value?.courseId ?? id,
      goodsId: selected.value?.goodsId,
      mealId,
      isAudition: 1,
      chapters: chapters.value,
      viewer: viewer.value,
      objectType: info.value?.objectType,
    }))
    const countDown = useLiveCountdown(() => live.value, loadChapters)

    const isSelected = ({ courseId }: Pick<Selected, 'courseId'>): boolean => sameId(courseId, selected.value?.courseId)

    /** Lessons change: a live one begins or is over, others are added or have been bought. */
    function refresh(known: Pick<CourseInfo, 'courseId' | 'chapters' | 'files'>): void {
      if (isSelected(known)) selected.value = { ...selected.value!, chapters: known.chapters, files: known.files }
    }

    /** The time of a live lesson has come. */
    async function loadChapters(): Promise<void> {
      if (!selected.value) return
      const { courseId, goodsId } = selected.value
      const { code, data } = await loadData({ courseId, goodsId, userId: session.uid, activityId }, { quiet: true })
      if (code === 200 && data) refresh({ ...data, courseId })
    }

    /** Until the other course is there, the former one stays. */
    async function fetchCourse({ courseId, goodsId }: Pick<CourseInfo, 'courseId' | 'goodsId'>): Promise<Selected | undefined> {
      const reply = await askCourse({ courseId }, { noPanel: true })
      return reply && hasWorked(reply) && reply.data ? { courseId, goodsId, chapters: reply.data.chapters, files: reply.data.files } : undefined
    }

    async function changeCourseYear(year: Pick<CourseInfo, 'courseId' | 'goodsId'>): Promise<void> {
      const next = await fetchCourse(year)
      if (!next) return
      selected.value = next
      await player.resume()
    }

    /** Goes on in a course, and asks for its years beside that. One whose lessons are still to be recorded gives way to another year. */
    async function enter(next: Selected, wanted?: Wanted, entersLive?: boolean): Promise<void> {
      selected.value = next
      void player.resume(wanted, entersLive)
      chosenId.value = next.courseId
      await years.load()
      const isEmpty = !directoryOf(next.chapters).length && !player.liveChapterIn
      const other = years.rows.find(({ courseId }) => !sameId(courseId, next.courseId))
      if (isEmpty && other && isSelected(next)) await changeCourseYear(other)
    }

    async function changeCourse(member: PackageMember): Promise<void> {
      const next = sameId(member.courseId, chosenId.value) ? undefined : await fetchCourse(member)
      if (next) await enter(next)
    }

    /** Who owns the course studies it on a page of its own. */
    function toPlayPage({ courseType, courseId, goodsId, courses, lives }: CourseInfo): Promise<boolean> {
      const isPackage = courseType === PACKAGE
      return page.replace('/packages/course/views/coursePlay/coursePlay', {
        canplay: 1,
        id: isPackage ? ((courses[0] ?? lives[0])?.courseId ?? '') : courseId,
        goodsId: goodsId ?? '',
        mealId: isPackage ? courseId : mealId,
      })
    }

    watch(
      () => course.data,
      (next, before) => {
        if (!next) return
        info.value = next
        if (before && selected.value) return refresh(next)
        if (next.useStatus === OWNED) return void toPlayPage(next)
        if (!selected.value) {
          const { courseId, goodsId } = (next.courseType === PACKAGE && next.courses[0]) || next
          const from = replay === '0' ? Number(playTime) : undefined
          void enter({ courseId, goodsId, chapters: next.chapters, files: next.files }, { moduleId, playTime: from }, true)
        } else if (player.lesson) void player.loadLogs()
        else void player.resume()
      },
    )

    return {
      course,
      info,
      selected,
      chosenId,
      chapters,
      directory: computed(() => directoryOf(chapters.value)),
      viewer,
      live,
      countDown,
      years,
      player,
      detailTabIndex,
      changeCourse,
      changeCourseYear,
    }
  },
  { showLoadding: false },
)
