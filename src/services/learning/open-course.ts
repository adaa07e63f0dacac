import { isUnanswered, outcomeOf } from '@/calls'
import { keptChoice, onGoingOn, useAction, type Action } from '@/page'
import { networkType, usePage } from '@/runtime'
import { AGREEMENTS_CHANGED } from '@/services/account/agreements'
import { courseForm } from '@/services/course/course-study'
import { COURSE_TYPE, isToSign } from '@/services/course/courses'
import { FORM_HANDED_IN, useStudyForm, type StudyForm } from '@/services/course/study-form'
import { offlinePage } from '@/services/downloads/offline-page'
import { integralSave } from '@/services/shop/user'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { BEING_RECORDED, isExpired, type MyCourse } from './my-courses'

/** So long a learner who has lessons of the course on the phone waits for the school, in ms. */
const PATIENCE = 5000

const PACKAGE = '/packages/me/views/myCourseInfo/myCourseInfo'
const COURSE_LIST = '/packages/me/views/myCourse/mealInfo/mealInfo'

/** Opening a course of the study tab was what the task asks for, whatever keeps the learner from it. */
export function reportTask(): void {
  const { taskId, setTaskId } = useLearner()
  if (!taskId) return
  integralSave(taskId)
  setTaskId(null)
}

/**
 * Opens what the member has: a course, a package or a live lesson. The study tab, the `start` of studying, reports a points
 * task first and asks for the school's form, which `<RequirementDialog>` shows; elsewhere the play page does. Only there a package
 * opens on its own page, elsewhere on the list of its courses.
 */
export function useOpenCourse({ start = false } = {}): { open: Action<[course: MyCourse]>; form: StudyForm } {
  const page = usePage()
  const session = useSession()
  const form = useStudyForm()
  /** The newest tap counts, and none that the page was left after. */
  let latest = 0
  page.onHide(() => latest++)
  /** The last one that didn't open. */
  const held = keptChoice<MyCourse | undefined>('held', undefined)
  /** The list may not know yet what has been signed. The play page asks by itself for what else is to be. */
  const signed: Id[] = []
  page.on<Id | undefined>(AGREEMENTS_CHANGED, (courseId) => void (courseId && signed.push(courseId)))

  async function isHeld(courseId: MyCourse['courseId']): Promise<boolean> {
    const own = ++latest
    const { uid } = session
    reportTask()
    const asked = outcomeOf(courseForm({ cId: courseId, courseId }))
    const outcome = await (offlinePage(courseId) ? Promise.race([asked, pause(PATIENCE)]) : asked)
    if (own !== latest || !sameId(uid, session.uid)) return true
    // The course's own page asks again, and leads to those lessons meanwhile.
    if (!outcome || (isUnanswered(outcome.refusal) && offlinePage(courseId))) return false
    if (outcome.refusal) throw outcome.refusal
    return form.ask(courseId, outcome.data)
  }

  async function openCourse(course: MyCourse): Promise<unknown> {
    const { courseId, courseType, completeStatus, learnProcess } = course
    const goodsId = course.goodsId ?? ''
    if (isExpired(course)) throw '该课程已过期'
    if (completeStatus === BEING_RECORDED) throw '暂时无法学习课程，课程还在录制中哦'
    const isPackage = courseType === COURSE_TYPE.package
    if (isToSign(course) && (isPackage || !signed.some((id) => sameId(id, courseId)))) return page.open('/packages/me/views/agreement/agreement')
    const kept = offlinePage(courseId)
    if (kept && (await networkType()) === 'none') return page.open(...kept)
    if (start && (await isHeld(courseId))) return void (held.value = course)
    if (isPackage) return page.open(start ? PACKAGE : COURSE_LIST, { courseId, goodsId, process: learnProcess || 0 })
    return page.open('/packages/course/views/coursePlay/coursePlay', { ...(start && { canplay: 1 }), id: courseId, goodsId })
  }
  const open = useAction(openCourse, ({ courseId }) => courseId)
  // Who has filled in its form wants to study.
  onGoingOn<Id>(FORM_HANDED_IN, (courseId) => held.value && sameId(held.value.courseId, courseId) && open(held.value))

  return { open, form }
}
