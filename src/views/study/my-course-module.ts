import { computed, reactive, ref, watch } from 'vue'
import { usePage } from '@/runtime'
import { useAnswer, useRows } from '@/services/answers'
import { loadRecord } from '@/services/last-played'
import { useLearningDays } from '@/services/learning-days'
import { useLearningInfo } from '@/services/learning-info'
import { LEARNING_REPORTED, type Reported } from '@/services/learning-reports'
import {
  getMyCourseList,
  getMyCourseMajor,
  getMyLiveList,
  getMyLiveMajor,
  getStudyDays,
  getStudyRecord,
  isExpired,
  myUnreadCount,
} from '@/services/my-courses'
import { useOpenCourse } from '@/services/open-course'
import type { Flags, Params } from '@/services/request'
import { useToday } from '@/services/today'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { groupBy } from '@/utils/group-by'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'

/** The lists of the tab. */
export const COURSES = -1
export const LIVES = 0

const ALL = '全部'
const EVERY_MAJOR = { specialtyId: null, majorName: ALL }

/** More than that many don't show. */
const ROWS = { pageNum: 1, pageSize: 100 }

/** In ms: the rows wait no longer for what stands above them. */
const PATIENCE = 3000

/** What the learner has chosen to see. */
const initial = { isData: false, active: COURSES, majorId: null as Id | null, relateYear: ALL }

export const useMyCourseModule = registerModuleCustom(
  'myCourseModule',
  () => {
    const page = usePage()
    const session = useSession()
    const today = useToday()
    const choice = reactive({ ...initial })

    const ofMember = (more?: () => Params | undefined) => (): Params | undefined => {
      const params = session.isLogin && (more ? more() : {})
      return params ? { userId: session.uid, ...params } : undefined
    }
    const beside = { beside: true }

    // Both kinds, so that they are there when the learner changes between the lists.
    const courseOptions = useAnswer(getMyCourseMajor, ofMember(() => ({ courseType: 'course' })), beside)
    const liveOptions = useAnswer(getMyLiveMajor, ofMember(() => ({ courseType: 'live' })), beside)
    const options = computed(() => (choice.active === COURSES ? courseOptions : liveOptions).data)
    const majors = computed(() => [EVERY_MAJOR, ...(options.value?.majors ?? [])])
    /** One that this list lacks gives way to all. */
    const majorId = computed(() =>
      !options.value || majors.value.some(({ specialtyId }) => sameId(specialtyId, choice.majorId)) ? choice.majorId : null,
    )

    const filter = (): Params => ({
      ...ROWS,
      majorId: majorId.value ?? undefined,
      relateYear: choice.relateYear === ALL ? undefined : choice.relateYear,
    })
    const isFiltered = computed(() => majorId.value !== null || choice.relateYear !== ALL)
    /** They stay while the lives show, and are there at the way back. */
    const courseFilter = computed<Params>((last) => (last && choice.active !== COURSES ? last : filter()))

    const courses = useRows(getMyCourseList, ofMember(() => courseFilter.value), beside)
    const allLives = useRows(getMyLiveList, ofMember(() => ROWS), beside)
    const someLives = useRows(getMyLiveList, ofMember(() => (choice.active === LIVES && isFiltered.value ? filter() : undefined)), beside)
    const lives = computed(() => (isFiltered.value ? someLives : allLives))

    const unread = useAnswer(
      async (params: Params, flags: Flags) => {
        const reply = await myUnreadCount(params, flags)
        return { ...reply, data: { count: Number(reply.data) || 0 }, rows: null }
      },
      ofMember(),
      beside,
    )
    const days = useLearningDays(getStudyRecord, getStudyDays, ofMember())
    const info = useLearningInfo()

    /** What stands above the rows is there, so that it won't push them away from under the finger. */
    const isHeadKnown = ref(false)

    /** What grows while the learner studies. */
    async function loadProgress(): Promise<void> {
      void courses.load()
      days.load()
      info.load()
      await loadRecord()
    }

    function load(): void {
      days.weeksBack = 0
      const head = Promise.all([loadProgress(), allLives.load()])
      void Promise.race([head, pause(PATIENCE)]).then(() => (isHeadKnown.value = true))
      for (const answer of [someLives, courseOptions, liveOptions, unread]) void answer.load()
    }

    page.onShow(load)
    // What has been studied last is told while the learner is on the way here.
    page.on<Reported>(LEARNING_REPORTED, ({ isLast }) => void (isLast && page.isFront() && loadProgress()))
    watch(
      () => session.studentId,
      () => {
        Object.assign(choice, initial)
        days.reset()
      },
    )
    watch(
      () => session.uid,
      () => {
        isHeadKnown.value = false
        if (page.isFront()) load()
      },
    )

    return {
      choice,
      majors,
      majorId,
      years: computed(() => [ALL, ...(options.value?.year ?? [])]),
      isHeadKnown,
      /** Of the list that shows. */
      answer: computed(() => (choice.active === COURSES ? courses : lives.value)),
      /** Those that can be studied first. */
      courses: computed(() => [...courses.rows].sort((one, other) => Number(isExpired(one)) - Number(isExpired(other)))),
      liveDays: computed(() => groupBy(lives.value.rows, ({ liveDateDay }) => liveDateDay)),
      /** The next of all lives, when it takes place today. */
      todayLive: computed(() => {
        const [next] = allLives.rows
        return next?.liveDateDay === `${today.value.getMonth() + 1}月${today.value.getDate()}日` ? next : undefined
      }),
      unreadCount: computed(() => unread.data?.count ?? 0),
      days,
      info,
      ...useOpenCourse({ start: true }),
      showList(active: number): void {
        Object.assign(choice, { active, relateYear: ALL })
      },
      /** The days begin anew. */
      showTab(isData: boolean): void {
        choice.isData = isData
        days.weeksBack = 0
        days.load()
      },
    }
  },
  { showLoadding: false },
)
