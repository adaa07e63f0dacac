import { computed, ref, watch } from 'vue'
import type { Params } from '@/calls'
import { keptChoice, LINK_FOLLOWED, useAnswer, useCount, useRows, useToday } from '@/page'
import { registerModuleCustom, usePage } from '@/runtime'
import { AGREEMENTS_CHANGED } from '@/services/account/agreements'
import { isRecordClosed, loadRecord } from '@/services/learning/last-played'
import { useLearningDays } from '@/services/learning/learning-days'
import { useLearningInfo } from '@/services/learning/learning-info'
import { LEARNED } from '@/services/learning/learning-records'
import {
  getMyCourseList,
  getMyCourseMajor,
  getMyLiveList,
  getMyLiveMajor,
  getStudyDays,
  getStudyRecord,
  isExpired,
  myUnreadCount,
} from '@/services/learning/my-courses'
import { useOpenCourse } from '@/services/learning/open-course'
import { useSession } from '@/store/session'
import { groupBy } from '@/utils/group-by'
import { sameId, type Id } from '@/utils/ids'

/** The lists of the tab. */
export const COURSES = -1
export const LIVES = 0
/** Only in the edition for the yearly training of professionals. */
export const EXAMS = 2

const ALL = '全部'
const EVERY_MAJOR = { specialtyId: null, majorName: ALL }

/** More than that many don't show. */
const ROWS = { pageNum: 1, pageSize: 100 }

/** What the learner has chosen to see. */
interface Choice {
  isData: boolean
  active: number
  majorId: Id | null
  relateYear: string
}
const initial: Choice = { isData: false, active: COURSES, majorId: null, relateYear: ALL }

export const useMyCourseModule = registerModuleCustom(() => {
  const page = usePage()
  const session = useSession()
  const today = useToday()
  const choice = keptChoice(`choice${session.studentId}`, initial)
  const choose = (part: Partial<Choice>): void => void (choice.value = { ...choice.value, ...part })

  const ofMember = (more?: () => Params | undefined) => (): Params | undefined => {
    const params = session.isLogin && (more ? more() : {})
    return params ? { userId: session.uid, ...params } : undefined
  }
  // Both kinds, so that they are there when the learner changes between the lists.
  const courseOptions = useAnswer(
    getMyCourseMajor,
    ofMember(() => ({ courseType: 'course' })),
  )
  const liveOptions = useAnswer(
    getMyLiveMajor,
    ofMember(() => ({ courseType: 'live' })),
  )
  const options = computed(() => (choice.value.active === COURSES ? courseOptions : liveOptions).data)
  const majors = computed(() => [EVERY_MAJOR, ...(options.value?.majors ?? [])])
  /** One that this list lacks gives way to all. */
  const majorId = computed(() =>
    !options.value || majors.value.some(({ specialtyId }) => sameId(specialtyId, choice.value.majorId)) ? choice.value.majorId : null,
  )

  const filter = (): Params => ({
    ...ROWS,
    majorId: majorId.value ?? undefined,
    relateYear: choice.value.relateYear === ALL ? undefined : choice.value.relateYear,
  })
  const isFiltered = computed(() => majorId.value !== null || choice.value.relateYear !== ALL)
  /** They stay while the lives show, and are there at the way back. */
  const courseFilter = computed<Params>((last) => (last && choice.value.active !== COURSES ? last : filter()))

  const courses = useRows(
    getMyCourseList,
    ofMember(() => courseFilter.value),
    { renewedBy: [LEARNED, AGREEMENTS_CHANGED] },
  )
  const allLives = useRows(
    getMyLiveList,
    ofMember(() => ROWS),
  )
  const someLives = useRows(
    getMyLiveList,
    ofMember(() => (choice.value.active === LIVES && isFiltered.value ? filter() : undefined)),
  )
  const lives = computed(() => (isFiltered.value ? someLives : allLives))

  const unread = useCount(myUnreadCount, ofMember())
  const days = useLearningDays(getStudyRecord, getStudyDays, ofMember())
  const info = useLearningInfo(
    () => days.answer,
    () => days.days,
  )

  /** The next of all lives, when it takes place today. */
  const todayLive = computed(() => {
    const [next] = allLives.rows
    const [, month, day] = today.value.split('-').map(Number)
    return next?.liveDateDay === `${month}月${day}日` ? next : undefined
  })

  // The course watched last may still come above the others. It has its room from the beginning, and that changes only with
  // the learner's own steps: nothing moves away from under their finger.
  const hasRecordRoom = ref(false)
  let recordKnownOf: Id | undefined
  const makeRoom = (): void => void (hasRecordRoom.value = !sameId(recordKnownOf, session.uid) && !isRecordClosed())

  async function loadLast(): Promise<void> {
    const { uid } = session
    await loadRecord()
    recordKnownOf = uid
  }
  function load(): void {
    void loadLast()
    makeRoom()
  }
  page.onShow(load)
  page.on(LEARNED, () => page.isFront() && loadLast())
  watch(
    () => session.studentId,
    (_, former) => {
      // Who was quicker than the answer that tells who they are has chosen for themselves.
      if (former) choice.value = initial
      days.reset()
    },
  )
  watch(
    () => session.uid,
    () => page.isFront() && load(),
  )

  function showList(active: number): void {
    choose({ active, relateYear: ALL })
  }
  page.on<string>(LINK_FOLLOWED, (address) => {
    if (!address.endsWith('views/study/study')) return
    choose({ isData: false })
    showList(COURSES)
  })

  return {
    choice,
    choose,
    majors,
    majorId,
    years: computed(() => [ALL, ...(options.value?.year ?? [])]),
    isFiltered,
    showAll: () => choose({ majorId: null, relateYear: ALL }),
    /** Of the list that shows. */
    answer: computed(() => (choice.value.active === COURSES ? courses : lives.value)),
    /** Those that can be studied first. */
    courses: computed(() => [...courses.rows].sort((one, other) => Number(isExpired(one)) - Number(isExpired(other)))),
    liveDays: computed(() => groupBy(lives.value.rows, ({ liveDateDay }) => liveDateDay)),
    todayLive,
    /** Of those that have studied; nobody else waits for a record. */
    hasRecordRoom: computed(() => hasRecordRoom.value && courses.rows.some(({ learnProcess }) => learnProcess)),
    unreadCount: computed(() => unread.data?.count ?? 0),
    days,
    info,
    ...useOpenCourse({ start: true }),
    showList,
    /** The days begin anew. */
    showTab(isData: boolean): void {
      choose({ isData })
      days.weeksBack = 0
      void days.answer.load()
      makeRoom()
    },
  }
})
