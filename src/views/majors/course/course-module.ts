import { computed, watch } from 'vue'
import { useRows } from '@/page'
import { forgetLaunchQuery, registerModuleCustom, usePage } from '@/runtime'
import { currentExam, getTopCourses } from '@/services/course/catalogue'
import { getTopics } from '@/services/course/topics'
import { useNeededExam } from '@/services/school/needed-exam'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'
import { sameId } from '@/utils/ids'

export const useMajorCourseModule = registerModuleCustom(() => {
  const learner = useLearner()
  const page = usePage<{ majorId: string }>()
  const school = useSchool()
  const exam = useNeededExam()

  if (page.query.majorId) {
    learner.followLink(page.query.majorId)
    forgetLaunchQuery(['majorId'])
  }
  /** Whether a link's exam can become the current one shows with the school's majors. */
  const isLinkSettled = computed(() => !learner.linkedMajor || school.isLoaded || sameId(learner.linkedMajor, learner.curMajorId))

  /** The page stays covered until it is clear which exam it is about. */
  const topics = useRows(getTopics, () => (currentExam() ? { majorId: learner.curMajorId } : undefined), { covers: true, onDemand: true })
  watch(isLinkSettled, (isSettled) => void (isSettled && topics.load()), { immediate: true })
  const hasNoTopic = computed(() => topics.state === 'done' && !topics.rows.length)
  /** In place of a topic: the courses most in demand. */
  const courses = useRows(getTopCourses, () => (hasNoTopic.value ? currentExam() : undefined))

  return {
    topics,
    courses,
    /** The school's page for the current exam. */
    topic: computed(() => topics.rows[0]),
    isWaiting: computed(() => !isLinkSettled.value || [topics.state, courses.state].includes('loading')),
    chooseExam: exam.choose,
  }
})
