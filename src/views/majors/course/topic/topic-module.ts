/*
 * Gathers the blocks of a topic's page: plans, courses, news, exam times, teachers and the shop's
 * offers. The course module says which topic the page is about, and each request passes through
 * `ofTopic`, which gives no parameters while there is none. The chosen kind of course and the
 * subject filter feed the course list, and two indexes pick the plan and the teacher to show from
 * their answers.
 */
import { computed, shallowRef } from 'vue'
import type { Params } from '@/calls'
import { useRows } from '@/page'
import { registerModuleCustom, usePage } from '@/runtime'
import { catalogueQuery, currentMajor, getCatalogue } from '@/services/course/catalogue'
import { COURSE_TYPE } from '@/services/course/courses'
import { getTopTeacher } from '@/services/course/teachers'
import { loadClass } from '@/services/course/topics'
import { getTimeAxis } from '@/services/school/exam-timetable'
import { getNews } from '@/services/school/news'
import { useSubjectFilter } from '@/services/school/subject-filter'
import { useMajorCourseModule } from '../course-module'
import { useShopBlocks } from './shop-blocks'

/** The kinds of courses in demand, with the first to show. */
export const courseTypeList = [
  { value: COURSE_TYPE.package, label: '组合班级' },
  { value: COURSE_TYPE.basic, label: '基础班级' },
  { value: COURSE_TYPE.live, label: '直播班' },
]

/** Each block comes and fails by itself. */
export const useMajorHomeModule = registerModuleCustom(() => {
  const page = usePage()
  const course = useMajorCourseModule()
  const subject = useSubjectFilter()
  const type = shallowRef<number>(COURSE_TYPE.package)

  /** Nothing is asked for an exam without a topic. */
  const ofTopic = (params: () => Params | undefined) => (): Params | undefined => (course.topic ? params() : undefined)
  // The major is read when the parameters are worked out, not when the module is set up; `more` is
  // fixed from the start.
  const ofMajor = (more?: Params) => ofTopic(() => ({ ...currentMajor(), ...more }))

  // `course.topic!` holds in the plans' parameters because `ofTopic` has checked the topic before
  // it calls them.
  const answers = {
    plans: useRows(
      loadClass,
      ofTopic(() => ({ topicId: course.topic!.topicId })),
    ),
    courses: useRows(
      getCatalogue,
      ofTopic(() => catalogueQuery({ pageNum: 1, pageSize: 8, courseType: type.value, ...subject.params })),
    ),
    news: useRows(getNews, ofMajor({ pageNum: 1, pageSize: 8 })),
    timeAxis: useRows(getTimeAxis, ofMajor()),
    teachers: useRows(getTopTeacher, ofMajor({ pageSize: 5 })),
  }

  /** Which tutoring plan shows: the first one again at each show. */
  const planIndex = shallowRef(0)
  page.onShow(() => (planIndex.value = 0))
  /** Which teacher shows large. */
  const teacherIndex = shallowRef(0)

  // The shop's blocks get the plans' answer too, since its arrival starts their waiting time. A
  // teacher index beyond a shorter list falls back to the first: with index 4 and three rows, row
  // 0 shows. An index beyond the plans gives undefined.
  return {
    ...answers,
    shop: useShopBlocks(ofTopic, answers.plans),
    type,
    subject,
    planIndex,
    plan: computed(() => answers.plans.rows[planIndex.value]),
    teacherIndex,
    teacher: computed(() => answers.teachers.rows[teacherIndex.value] ?? answers.teachers.rows[0]),
  }
})
