/*
 * Gathers the figures for one subject of an owned package: lessons watched, chapters, papers,
 * errors, stars and records. `subjectActive` is the hub: it follows the learner's tap or else the
 * last studied course, and the parameters of each figure come from it. Rates and counts are then
 * derived from the answers, with a dash where none is known. The menu and the learning days belong
 * to the package as a whole.
 */
import { computed, reactive, shallowRef, watch } from 'vue'
import { totalOf, type Params } from '@/calls'
import { useAnswer, useCount, type Loaded } from '@/page'
import { usePage } from '@/runtime'
import { useLearningDays } from '@/services/learning/learning-days'
import { getMealStudyDays, getMealStudyRecord } from '@/services/learning/my-courses'
import { useOwnedPackage, type PackageQuery, type StudySubject } from '@/services/learning/owned-package'
import { examMenu } from '@/services/question/bank-tab'
import { ANSWERS_SAVED } from '@/services/question/kept-answers'
import { knowledgeRecord } from '@/services/question/last-practice'
import { getErrorCount, getMyQuestionPage } from '@/services/question/my-questions'
import { PAPER_TYPE } from '@/services/question/paper-types'
import { paperApi } from '@/services/question/papers'
import { getSequentialPaper } from '@/services/question/sequential'
import { rowsIn } from '@/utils/records'

/** Of a list that is only counted. */
const FIRST = { pageNum: 1, pageSize: 1 }

/** As the service reckons the whole package: who has begun sees it. */
const percent = (part = 0, whole = 0): number => (part > 0 && whole > 0 ? Math.max(Math.round((part / whole) * 100), 1) : 0)

/**
 * `Number` keeps a figure that comes as text from being joined on: '30' and 60 make 90, not
 * '03060'. An undefined one counts as 0.
 */
const sum = (numbers: (number | undefined)[]): number => numbers.reduce<number>((all, number) => all + Number(number ?? 0), 0)

/**
 * Compared by value, so a choice still matches after the subjects have been built anew. The gift
 * flag counts too, as a subject can stand among both the package's own and the gifts.
 */
const isSame = (one: StudySubject, other?: StudySubject): boolean => one.isGift === other?.isGift && String(one.subjectId) === String(other.subjectId)

/** A package with the subject that shows, and all that its owner has done for it. */
export function useMyCourseInfo() {
  const page = usePage<PackageQuery>()
  const owned = useOwnedPackage()
  const { info, courseLogs, lastLog } = owned

  const subjectCourses = computed(() => [...owned.subjects.value, ...owned.giftSubjects.value])

  // Undefined means that nothing is chosen, and the last studied subject shows.
  const chosen = shallowRef<StudySubject>()
  /** Since the page shows. */
  let isTapped = false
  // A tap made while the logs are on their way must win over them. Without this reset, a tap from
  // an earlier visit would also keep the page from moving to the subject studied last.
  page.onShow(() => (isTapped = false))
  // Each return leads to the subject that was studied last, as soon as that is known.
  watch(
    () => courseLogs.rows,
    () => isTapped || (chosen.value = undefined),
  )
  /** Another tap on the one that shows asks for its figures again. */
  function selectSubject(subject: StudySubject): void {
    // This has to come before `chosen` is set: afterwards the tapped subject would be the active
    // one at every tap.
    if (subject === subjectActive.value) figures.forEach((figure) => void figure.load())
    isTapped = true
    chosen.value = subject
  }

  const subjectActive = computed(() => {
    // Nothing is picked while the logs load, or the page would show one subject and then jump to
    // another.
    if (courseLogs.state === 'loading') return undefined
    const all = subjectCourses.value
    // The learner's choice comes first, then the subject with the last studied course, then the
    // first in the list. Without a last course `includes` finds nothing; with no subjects the
    // result is undefined.
    return all.find((subject) => isSame(subject, chosen.value)) ?? all.find(({ courses }) => courses.includes(lastLog.value!)) ?? all[0]
  })

  // Gives a function, so that the subject is read at each request. Without an active subject there
  // are no parameters. `info.value!` relies on the package being known whenever it has subjects.
  const ofSubject = (more?: Params) => (): Params | undefined =>
    subjectActive.value && { subjectId: subjectActive.value.subjectId, majorId: info.value!.specialtyId, ...more }
  // Saved answers change what has been practised, so all seven figures are renewed by them.
  const options = { renewedBy: [ANSWERS_SAVED] }

  const chapters = useAnswer(knowledgeRecord, ofSubject(), options)
  const order = useAnswer(
    (params, flags) => getSequentialPaper({ ...params, id: params.subjectId }, flags),
    ofSubject({ paperType: PAPER_TYPE.sequential }),
    options,
  )
  const past = useAnswer(paperApi.getPaperCount, ofSubject({ paperType: PAPER_TYPE.past }), options)
  const mock = useAnswer(paperApi.getPaperCount, ofSubject({ paperType: PAPER_TYPE.mock }), options)
  const errors = useAnswer(getErrorCount, ofSubject(), options)
  const stars = useCount(totalOf(getMyQuestionPage), ofSubject({ type: 'star', ...FIRST }), options)
  const records = useCount(totalOf(paperApi.getExamHis), ofSubject(FIRST), options)
  // Asked by major alone: one answer holds the entries of all its subjects, and `menuList` picks
  // those of the active one.
  const menu = useAnswer(examMenu, () => info.value && { majorId: info.value.specialtyId })

  // A failed answer shows the dash as well, so a 0 does mean that the service has answered.
  const known = (answer: Loaded, figure: number | undefined): number | string => (answer.state === 'done' ? (figure ?? 0) : '–')
  // These depend on the subject and are asked again by a second tap on it. The menu joins them
  // only for `hasFailed` and `retry`.
  const figures = [chapters, order, past, mock, errors, stars, records]
  const answers = [...figures, menu]

  const days = useLearningDays(getMealStudyRecord, getMealStudyDays, () => info.value && { mealId: info.value.courseId, majorId: info.value.specialtyId })

  return reactive({
    ...owned,
    subjectCourses,
    subjectActive,
    selectSubject,
    /** What has been watched of the subject's courses, as the others a percentage. */
    learnRate: computed(() => {
      const courses = subjectActive.value?.courses ?? []
      // With 30 of 9000 watched, the share is 0.33 percent, which rounds to 0 and is lifted to 1.
      // Nothing watched, or no total, gives 0.
      const rate = percent(sum(courses.map(({ learnTimes }) => learnTimes)), sum(courses.map(({ totalTimes }) => totalTimes)))
      // A gift's rate shows at once; that of any other subject stays a dash until the logs are
      // there.
      return subjectActive.value?.isGift ? rate : known(courseLogs, rate)
    }),
    knowledgeDataRate: computed(() => known(chapters, chapters.data?.studyRate)),
    orderRate: computed(() => known(order, percent(order.data?.answerNum, order.data?.questionNum))),
    yearRate: computed(() => known(past, percent(past.data?.answerNum, past.data?.totalNum))),
    mockRate: computed(() => known(mock, percent(mock.data?.answerNum, mock.data?.totalNum))),
    errorNum: computed(() => known(errors, errors.data?.surplus)),
    collectNum: computed(() => known(stars, stars.data?.count)),
    hisNum: computed(() => known(records, records.data?.count)),
    /** The entries of the question bank that the subject has. */
    menuList: computed(() => rowsIn(menu.data?.[String(subjectActive.value?.subjectId)] as { dictValue: string; dictLabel: string }[]) ?? []),
    /** What stands below these entries waits for them, so that it isn't pushed away. */
    isPlaced: computed(() => courseLogs.state !== 'loading' && menu.state !== 'loading'),
    hasFailed: computed(() => [courseLogs, ...answers].some(({ state }) => state === 'failed')),
    // Only what has failed is loaded again; answers that have come stay as they are.
    retry: () => [courseLogs, ...answers].forEach((answer) => answer.state === 'failed' && answer.load()),
    days,
  })
}
