import { computed, watch } from 'vue'
import { usePage } from '@/runtime'
import { useRows } from '@/services/answers'
import { currentExam, getTopCourses } from '@/services/catalogue'
import { useNeededExam } from '@/services/needed-exam'
import { getTopics } from '@/services/topics'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useLinkedExam } from './linked-exam'

export const useMajorCourseModule = registerModuleCustom('majorCourseModule', () => {
  const page = usePage()
  const learner = useLearner()
  const school = useSchool()
  const isLinkSettled = useLinkedExam()
  const exam = useNeededExam(() => isLinkSettled.value)

  /** The current exam; undefined while there is none. */
  const majorId = computed(() => (isLinkSettled.value && !learner.needsMajor && learner.curMajorId) || undefined)
  /** A new phone can't tell whether there is one until the school has answered. */
  const isReady = computed(() => Boolean(majorId.value) || (isLinkSettled.value && school.isLoaded))

  const topics = useRows(getTopics, () => (majorId.value ? { majorId: majorId.value } : undefined))
  const hasNoTopic = computed(() => topics.state === 'done' && !topics.rows.length)
  /** In place of a topic: the courses most in demand. */
  const courses = useRows(getTopCourses, () => (hasNoTopic.value ? currentExam() : undefined), { beside: true })

  function loadData(): void {
    if (!isReady.value) return
    void topics.load()
    void courses.load()
  }
  watch(isReady, () => page.isFront() && loadData())

  return {
    topics,
    courses,
    /** The school's page for the current exam. */
    topic: computed(() => topics.rows[0]),
    isExamNeeded: computed(() => isReady.value && !majorId.value),
    chooseExam: exam.choose,
    loadData,
  }
})
