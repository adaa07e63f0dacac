import { computed, reactive, watchEffect } from 'vue'
import { callGate } from '@/calls'
import { usePage } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'

export interface NeededExam {
  /** There is little to show: the learner has still to choose an exam or to find their school, or that has no exams. */
  isNeeded: boolean
  choose(): Promise<boolean>
}

/**
 * For a page that shows what belongs to the current exam. Who has none finds `<ChooseExam>` there. A tab also opens the
 * chooser by itself, once: else the phone's back key would never lead out of the app. `isReady`: the tab itself shows.
 */
export function useNeededExam(isReady: () => boolean = () => true): NeededExam {
  const page = usePage()
  const learner = useLearner()
  const school = useSchool()
  const hasNoExams = (): boolean => !learner.curMajorId && !learner.hasExams
  /** The phone remembers what the school teaches. */
  const hasOnlyYears = (): boolean => !learner.curMajorId && learner.onlyYears !== undefined
  const isNeeded = computed(() => hasOnlyYears() || (school.isLoaded && (learner.needsMajor || school.hasNone || hasNoExams())))
  let hasAsked = false

  const choose = (): Promise<boolean> =>
    page.open('/packages/course/views/majors/newMajors', { active: learner.isZk || learner.majorDicts[0]?.code === 'zk' ? 2 : 1 })

  watchEffect(() => {
    if (!isNeeded.value) hasAsked = false
    // A member who is just arriving brings theirs.
    else if (!hasAsked && learner.needsMajor && !callGate.closed() && page.isTab && isReady() && page.isShown()) {
      hasAsked = true
      void choose()
    }
  })
  return reactive({ isNeeded, choose })
}
