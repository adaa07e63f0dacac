import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { keptChoice, useAnswer } from '@/page'
import { modal, registerModuleCustom, toast, usePage } from '@/runtime'
import { AGREEMENTS_CHANGED } from '@/services/account/agreements'
import { lessonsOf, type Viewer } from '@/services/course/chapters'
import { isOwned, isPackage, type CourseInfo } from '@/services/course/course-info'
import { courseOrLeave } from '@/services/course/course-or-leave'
import { courseForm } from '@/services/course/course-study'
import { isToSign } from '@/services/course/courses'
import { useShownCourse } from '@/services/course/shown-course'
import { useStudyForm } from '@/services/course/study-form'
import type { Wanted } from '@/services/learning/lesson-player'
import { beforeNearlyOver } from '@/services/learning/resume'
import type { Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'

/** What the page was opened with. */
export interface CoursePlayQuery {
  id: string
  /** "1": the course opens whoever owns it. What plays, the school decides. */
  canplay: string
  goodsId: string
  /** The package that the course was opened from. */
  mealId: string
  activityId: string
  /** The lesson to go on with. */
  moduleId: string
  /** At this second of it, as a note or question says. */
  skipTime: string
  /** "0": at this second of it, when there is no record. */
  replay: string
  playTime: string
  /** "1": opened from the list of a package's courses. Then `canDownload` tells whether lessons may be kept. */
  isMeal: string
  canDownload: string
}

/** In ms: another lesson that is tapped so soon after one was meant for the same. */
const SECOND_TAP = 1000

export const useCoursePlayModule = registerModuleCustom(() => {
  const page = usePage<CoursePlayQuery>()
  const session = useSession()
  const school = useSchool()
  const { id = '', goodsId, mealId, activityId, moduleId, skipTime: skippedTo, replay, playTime } = givenIn(page.query)

  const detailTabIndex = keptChoice('tab', 0)
  const form = useStudyForm()
  /** The page's own course: who may study it may study its other years. It stays while its successor is on its way. */
  const own = shallowRef<CourseInfo>()
  /** The learner doesn't own it, or no longer. */
  const isOver = ref(false)

  const asking = ({ courseId, goodsId }: Pick<CourseInfo, 'courseId' | 'goodsId'>) => ({ courseId, goodsId, userId: session.uid, activityId, mealId })
  const course = useAnswer(courseOrLeave, () => (session.isLogin ? asking({ courseId: id, goodsId }) : undefined), {
    closes: true,
    lasts: true,
    renewedBy: [AGREEMENTS_CHANGED],
  })
  /** Its agreement goes before the school's form. */
  const mustSign = computed(() => own.value !== undefined && isToSign(own.value))
  /** What the learner studies, as the school has sold it: the package, else the year that shows. */
  const studiedAs = (selected?: CourseInfo): string => mealId ?? (own.value && isPackage(own.value) ? id : String(selected?.courseId ?? id))

  /** Who comes from what they study has the course, also where the school doesn't say so: it may be of their package. */
  const canPlay = page.query.canplay === '1'
  const viewer = computed<Viewer>(() => ({
    isLogin: session.isLogin,
    isOwner: own.value !== undefined && (canPlay || isOwned(own.value)),
    auditionType: school.orgInfo.auditionType,
  }))
  let tapped: { lesson: Id; time: number } | undefined
  /** The second tap of an impatient finger hits another lesson when the list has moved. */
  function isMeant({ chapterId: lesson }: Chapter): boolean {
    const time = Date.now()
    if (tapped && time - tapped.time < SECOND_TAP && !sameId(tapped.lesson, lesson)) return false
    tapped = { lesson, time }
    return true
  }
  const shown = useShownCourse(asking, (selected) => ({
    chooses: isMeant,
    studiedAs: studiedAs(selected),
    mealId,
    isAudition: 0,
    viewer: viewer.value,
    objectType: own.value?.objectType,
    isHeld: isOver.value || mustSign.value || form.formId !== undefined,
    sayHeld: () => void (form.isAsking = form.formId !== undefined),
    schoolDecides: true,
    choosesPlayer: true,
    resumeAt: beforeNearlyOver,
  }))

  /** Says so when the course has none of that id. */
  function findLesson(chapters: Chapter[], wanted: Id): Chapter | undefined {
    const found = lessonsOf(chapters).find(({ chapterId }) => sameId(chapterId, wanted))
    if (!found) void toast('未找到该课程')
    return found
  }

  /** To the second of a lesson that a note or question is about. */
  async function skipTime(lessonId: Id, second: number): Promise<void> {
    const lesson = findLesson(shown.chapters.value, lessonId)
    if (lesson) await shown.player.playChapter(lesson, second)
  }

  const studied = computed(() => studiedAs(shown.selected.value))
  const answer = useAnswer(courseForm, () => (session.isLogin ? { cId: studied.value, courseId: studied.value } : undefined))
  // Each answer asks anew.
  watch(
    () => [answer.state, answer.data] as const,
    ([state, data]) => state === 'done' && form.ask(studied.value, data),
  )

  async function leave(): Promise<void> {
    if (isOver.value) return
    isOver.value = true
    await modal({ title: '系统提示', content: '该课程已过期', showCancel: false })
    void page.back()
  }

  function wantedIn({ chapters }: CourseInfo): Wanted {
    if (!skippedTo) return { moduleId, playTime: replay === '0' ? Number(playTime) || 0 : undefined }
    return findLesson(chapters, moduleId ?? '') ? { moduleId, skipTime: Number(skippedTo) } : {}
  }

  let renewing: Promise<void> | undefined
  watch(
    () => course.data,
    (next) => {
      if (!next) return
      if (!canPlay && !isOwned(next)) return void leave()
      own.value = next
      if (shown.selected.value) renewing = shown.refresh(next)
      // Notes and questions belong to one of a package's courses, not to the package.
      else void shown.begin(next, () => wantedIn(next), next.courses[0])
    },
  )

  /** Asks for what others, or the learner, have added to it. */
  async function refresh(): Promise<void> {
    await course.load()
    await nextTick()
    await renewing
  }

  return { course, own, mustSign, viewer, mealId, activityId, form, detailTabIndex, skipTime, ...shown, refresh }
})
