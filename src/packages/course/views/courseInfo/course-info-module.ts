import { tell, UNANSWERED } from '@/calls'
import { computed, shallowRef, watch } from 'vue'
import { keptChoice, useAnswer } from '@/page'
import { registerModuleCustom, usePage } from '@/runtime'
import { isVideo, lessonsOf, type Viewer } from '@/services/course/chapters'
import { firstOfPackage, isOwned, isPackage, OWNED, regionOf, type CourseInfo } from '@/services/course/course-info'
import { courseOrLeave } from '@/services/course/course-or-leave'
import { isToSign } from '@/services/course/courses'
import { firstShown, useShownCourse } from '@/services/course/shown-course'
import { useLearner } from '@/store/learner'
import type { Area, Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { useCoursePurchase } from './course-purchase'

/** What the page was opened with. */
export interface CourseInfoQuery {
  id: string
  goodsId: string
  /** The package that the course was opened from. */
  mealId: string
  activityId: string
  /** The lesson to go on with, and the class of a package that it belongs to. */
  moduleId: string
  classId: string
  /** "0": at this second of it, when there is no record. */
  replay: string
  playTime: string
  /** The tab to show first. */
  tabIndex: string
  isFromLectureRecord: string
  /** "1": opened for its trials alone. */
  isAudition: string
  /** The points task that is done by buying the course. */
  taskId: string
}

/** What the learner can change about the page's own course: its class, and where it is bought. */
interface Choice {
  courseId: Id
  goodsId?: Id
  area?: Area
}

export const useCourseInfoModule = registerModuleCustom(() => {
  const page = usePage<CourseInfoQuery>()
  const session = useSession()
  const school = useSchool()
  const learner = useLearner()
  const { id = '', goodsId, mealId, activityId, moduleId, classId, replay, playTime, tabIndex } = givenIn(page.query)

  const detailTabIndex = keptChoice('tab', Number(tabIndex) || 0)
  /** Stays while its successor is on its way. */
  const info = shallowRef<CourseInfo>()

  /** What `info` answers, and what is asked for: another class or region counts together with its course. */
  const chosen = keptChoice<Choice>('class', { courseId: id, goodsId })
  const wanted = shallowRef(chosen.value)
  const course = useAnswer(
    // Who may own it is asked to sign in again, should their login have ended.
    (params, flags) => courseOrLeave(params, info.value ? flags : { noLoading: true }),
    () => ({
      courseId: wanted.value.courseId,
      goodsId: wanted.value.goodsId,
      userId: session.uid,
      activityId,
      regionId: (wanted.value.area ?? learner.studyArea)?.value,
      mealId,
    }),
    { closes: true, lasts: true },
  )
  /** Whoever comes back may have bought it meanwhile. */
  let renewal = Promise.resolve()
  page.onShow(() => void (renewal = course.load()))
  const viewer = computed<Viewer>(() => ({
    isLogin: session.isLogin,
    isOwner: info.value !== undefined && isOwned(info.value),
    auditionType: school.orgInfo.auditionType,
  }))
  /** It is theirs, but for a signature. */
  const mustSign = computed(() => info.value !== undefined && isToSign(info.value))
  /** The lesson that the learner has chosen last, here or on the page before, and the class or year that it belongs to. */
  let tapped: { moduleId?: Id; courseId?: Id } = { moduleId, courseId: classId }
  const shown = useShownCourse(
    ({ courseId, goodsId }) => ({ courseId, goodsId, userId: session.uid, activityId }),
    () => ({
      studiedAs: mealId ?? chosen.value.courseId,
      mealId,
      isAudition: 1,
      viewer: viewer.value,
      objectType: info.value?.objectType,
      chooses(lesson) {
        noteTapped(lesson)
        if (!mustSign.value || lesson.isAudition === 1) return true
        void page.open('/packages/me/views/agreement/agreement')
        return false
      },
    }),
  )

  /** Also one that is still locked. */
  function noteTapped(lesson: Chapter): void {
    if (isVideo(lesson)) tapped = { moduleId: lesson.chapterId, courseId: shown.selected.value?.courseId }
  }

  /** Who owns the course studies it on a page of its own. */
  function toPlayPage(owned: CourseInfo): Promise<boolean> {
    const { courseId, goodsId } = owned
    return page.replace('/packages/course/views/coursePlay/coursePlay', {
      canplay: 1,
      id: tapped.courseId ?? (isPackage(owned) ? (firstOfPackage(owned)?.courseId ?? '') : courseId),
      goodsId: goodsId ?? '',
      mealId: isPackage(owned) ? courseId : mealId,
      moduleId: tapped.moduleId,
    })
  }

  /** Returns whether it has come to that; a course that can't be loaded leaves the former one. */
  async function choose(change: Partial<Choice>): Promise<boolean> {
    const choice = { ...wanted.value, ...change }
    wanted.value = choice
    await course.load()
    if (wanted.value === choice && chosen.value !== choice) {
      tell(course.reason || UNANSWERED)
      wanted.value = chosen.value
    }
    return chosen.value === choice
  }

  const purchase = useCoursePurchase({
    info,
    soldAs: chosen.value.goodsId,
    area: () => chosen.value.area ?? (info.value && regionOf(info.value, learner.studyArea)),
    choose,
    renewed: () => renewal,
    claimed() {
      info.value = { ...info.value!, useStatus: OWNED }
      void course.load()
    },
  })

  /** Who gets the course while they look at it stays. */
  let viewedBy: Id | undefined
  watch(
    () => course.data,
    (next) => {
      if (!next) return
      const isOther = !sameId(wanted.value.courseId, chosen.value.courseId)
      chosen.value = wanted.value
      info.value = next
      if (isOwned(next) && viewedBy !== session.uid) return void toPlayPage(next)
      viewedBy = session.uid
      if (isOther) return shown.enter(firstShown(next))
      if (shown.selected.value) return shown.refresh(firstShown(next))
      const first = next.courses.find(({ courseId }) => classId && sameId(courseId, classId))
      void shown.begin(firstShown(next), () => ({ moduleId, playTime: replay === '0' ? Number(playTime) || 0 : undefined }), first)
    },
  )

  /** What they have chosen in vain plays once the course is theirs. */
  function playTapped(): void {
    const lesson = lessonsOf(shown.chapters.value).find(({ chapterId }) => tapped.moduleId && sameId(chapterId, tapped.moduleId))
    if (lesson && lesson.isAudition !== 1) void shown.player.resume({ moduleId: lesson.chapterId })
  }
  watch(
    () => viewer.value.isOwner && !mustSign.value,
    (mayStudy) => mayStudy && viewedBy === session.uid && playTapped(),
  )

  return { course, info, viewer, detailTabIndex, purchase, noteTapped, ...shown }
})
