import { computed, ref, shallowRef, watch } from 'vue'
import { usePage } from '@/runtime'
import { useAnswer } from '@/services/answers'
import type { Viewer } from '@/services/chapters'
import { firstOfPackage, isOwned, isPackage, loadData, type CourseInfo } from '@/services/course-api'
import { useShownCourse } from '@/services/shown-course'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'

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

/**
 * The course that the page begins with. With a package come the chapters of its first recorded course; one of live courses
 * alone has its own.
 */
const firstShown = (info: CourseInfo): CourseInfo => {
  const { courseId, goodsId } = info.courses[0] ?? info
  return { ...info, courseId, goodsId }
}

export const useCourseInfoModule = registerModuleCustom(
  'courseInfoModuleApp',
  () => {
    const page = usePage<CourseInfoQuery>()
    const session = useSession()
    const school = useSchool()
    const learner = useLearner()
    const { id = '', activityId, moduleId, replay, playTime, tabIndex } = page.query
    const mealId = page.query.mealId || undefined

    const detailTabIndex = ref(Number(tabIndex) || 0)
    /** Stays while its successor is on its way. */
    const info = shallowRef<CourseInfo>()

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
    const viewer = computed<Viewer>(() => ({
      isLogin: session.isLogin,
      isOwner: info.value !== undefined && isOwned(info.value),
      auditionType: school.orgInfo.auditionType,
    }))
    const shown = useShownCourse(
      ({ courseId, goodsId }) => ({ courseId, goodsId, userId: session.uid, activityId }),
      () => ({ pageCourseId: id, mealId, isAudition: 1, viewer: viewer.value, objectType: info.value?.objectType }),
    )

    /** Who owns the course studies it on a page of its own. */
    function toPlayPage(owned: CourseInfo): Promise<boolean> {
      const { courseId, goodsId } = owned
      return page.replace('/packages/course/views/coursePlay/coursePlay', {
        canplay: 1,
        id: isPackage(owned) ? (firstOfPackage(owned)?.courseId ?? '') : courseId,
        goodsId: goodsId ?? '',
        mealId: isPackage(owned) ? courseId : mealId,
      })
    }

    watch(
      () => course.data,
      (next, before) => {
        if (!next) return
        info.value = next
        if (shown.selected.value && (before || !isOwned(next))) return shown.refresh(firstShown(next))
        if (isOwned(next)) return void toPlayPage(next)
        shown.enter(firstShown(next), { moduleId, playTime: replay === '0' ? Number(playTime) || 0 : undefined })
      },
    )

    return { course, info, viewer, detailTabIndex, ...shown }
  },
  { showLoadding: false },
)
