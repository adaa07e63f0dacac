import { ref, shallowRef, watch } from 'vue'
import { usePage } from '@/runtime'
import { useAnswer, usePager } from '@/services/answers'
import { COURSE_TYPE } from '@/services/courses'
import { LEARNING_REPORTED, type Reported } from '@/services/learning-reports'
import { getMyCourseList, getStatistics } from '@/services/my-courses'
import type { Params } from '@/services/request'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { formatDate } from '@/utils/dates'

export const COURSES = -1
export const LIVES = 0

/** The days that the figures are asked for, with today. */
const DAYS = 7

/** What the list is narrowed to; all that the member has while it names nothing. */
export interface MajorChoice {
  majorId?: Params['majorId']
  subjectId?: Params['subjectId']
}

function lastDays(): Params {
  const start = new Date()
  start.setDate(start.getDate() - DAYS + 1)
  return { startTime: formatDate(start, 'YYYY-MM-DD'), endTime: formatDate(new Date(), 'YYYY-MM-DD') }
}

export const useMyCoursePageModule = registerModuleCustom('myCoursePageModule', () => {
  const page = usePage<{ active: string }>()
  const session = useSession()
  const active = ref(Number(page.query.active ?? COURSES) === LIVES ? LIVES : COURSES)
  const filter = shallowRef<MajorChoice>({})

  const ofMember = (): Params | undefined => (session.isLogin ? { userId: session.uid } : undefined)

  const courses = usePager(
    getMyCourseList,
    () => ofMember() && { ...ofMember(), ...filter.value, courseType: active.value === LIVES ? COURSE_TYPE.live : undefined },
  )
  const learningInfo = useAnswer((params, flags) => getStatistics({ ...params, ...lastDays() }, flags), ofMember, { beside: true })

  function load(): void {
    void courses.refresh()
    void learningInfo.load()
  }

  page.onShow(load)
  // What has been studied last is told while the learner is on the way here.
  page.on<Reported>(LEARNING_REPORTED, ({ isLast }) => void (isLast && page.isFront() && load()))
  watch(() => session.uid, () => (filter.value = {}))

  return { active, filter, courses, learningInfo }
})
