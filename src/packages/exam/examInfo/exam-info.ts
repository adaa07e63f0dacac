import { computed, reactive, ref, shallowRef } from 'vue'
import { toLogin } from '@/calls'
import { useAction, useAnswer, useRows } from '@/page'
import { modal, schoolNow, toast, usePage } from '@/runtime'
import { HAND_IN_WAITS, useHandedIn } from '@/services/question/handed-in'
import { ANSWERS_SAVED } from '@/services/question/kept-answers'
import { usePaperLock } from '@/services/question/paper-lock'
import { benefitFor, PAPER_TYPE } from '@/services/question/paper-types'
import { paperApi, type LastAttempt, type TimingExam } from '@/services/question/papers'
import { beginPaper, isUnfinished, openAttempt, startPaper, type StartedPaper } from '@/services/question/start'
import { stageOf } from '@/services/question/timed-exams'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'

interface ExamInfoQuery {
  id: string
  type: string
  isOriginal: string
  filterType: string
  isFromCourseInfo: string
  courseId: string
  timingId: string
  /** The major of the package that the paper was opened from. */
  componentSpecialtyId: string
}

/** A paper, the learner's latest attempt at it, and all that begins here. */
export function useExamInfo() {
  const page = usePage<ExamInfoQuery>()
  const session = useSession()
  const screen = useScreen()
  const { id = '', courseId, timingId: named, isOriginal, filterType, isFromCourseInfo, componentSpecialtyId: majorId } = givenIn(page.query)
  const lock = usePaperLock({ isFromPackage: isFromCourseInfo === '1', majorId })

  const paper = useAnswer(paperApi.getPaperInfo, () => (id ? { id, courseId, timingId: named, majorId } : undefined), {
    covers: true,
    renewedBy: [ANSWERS_SAVED],
  })
  const isOfExam = computed(() => paper.data?.paperType === PAPER_TYPE.timed)
  const exams = useRows(
    paperApi.getTimingList,
    () => (session.isLogin && isOfExam.value && !paper.data!.timing ? { subjectId: paper.data!.subjectId } : undefined),
    { renewedBy: [ANSWERS_SAVED] },
  )
  /** The exam that the paper is set for. A shared link doesn't name it; then the service may tell of it only among the others. */
  const timing = computed(() => paper.data?.timing ?? exams.rows.find(({ paperId }) => sameId(paperId, id)))
  /** Who looks a paper over before it is given out answers it as a mock exam. */
  const paperType = computed(() => (screen.examPreview ? PAPER_TYPE.mock : (paper.data?.paperType ?? 0)))

  const last = useAnswer(
    paperApi.getLastExamHis,
    () => (session.isLogin && paper.data && !isOfExam.value ? { paperId: id, paperType: paperType.value } : undefined),
    { renewedBy: [ANSWERS_SAVED] },
  )
  /** Begun here, with what the service told before: who comes back sooner than its next answer doesn't begin anew. */
  const begun = shallowRef<{ attempt: LastAttempt; known?: LastAttempt }>()

  const isHandedIn = useHandedIn()
  const shows = ref(0)
  page.onShow(() => shows.value++)
  /** What has been answered may still wait on this phone: each show looks anew. */
  const unfinished = computed(() => {
    void shows.value
    const isBegun = begun.value?.known === last.data
    const attempt = isBegun ? begun.value?.attempt : last.data
    return attempt?.id && !isHandedIn(attempt.id) && (isBegun || isUnfinished(attempt)) ? attempt : undefined
  })

  const now = ref(schoolNow())
  page.every(1000, () => (now.value = schoolNow()))
  /** An exam that has begun goes on, whatever day this phone believes it is. */
  const isSitting = ({ answerId, isEnd }: TimingExam): boolean => Boolean(answerId) && isEnd !== 1
  const stage = computed(() => timing.value && (isSitting(timing.value) ? '进行中' : stageOf(timing.value, now.value)))

  const origin = (examType: number) => ({
    examTime: examType ? paper.data!.suggestTime : undefined,
    isOriginal,
    isFromCourseInfo,
    timingId: timing.value?.timingId,
    majorId,
  })
  const open = (answerId: Id, examType: number): Promise<boolean> =>
    openAttempt(page.open, { answerId, paperId: id, paperType: paperType.value, examType }, origin(examType))

  const shown = (): StartedPaper => ({ ...paper.data!, paperType: paperType.value })
  const startedAs = (examType: number) => ({
    examType,
    logType: examType ? 'exam' : 'test',
    year: paper.data!.year || undefined,
    filterType,
    majorId,
  })
  const begin = (examType: number, own = {}): Promise<Id> => beginPaper(page.open, shown(), { ...startedAs(examType), ...own }, origin(examType))

  async function mayAnswer(): Promise<boolean> {
    if (session.isLogin) return lock.opens(paper.data!, paper.data!.subjectId)
    void toLogin()
    return false
  }

  /** In which way the paper is being begun: 0 practice, 1 exam. */
  const starting = ref<number>()
  const start = useAction(async (examType: number) => {
    starting.value = examType
    if (!(await mayAnswer())) return
    begun.value = { attempt: { id: await begin(examType), isEnd: 0, examType, answerNum: 0 }, known: last.data }
  })

  const goOn = useAction(async () => {
    const attempt = unfinished.value!
    if (await mayAnswer()) await open(attempt.id, attempt.examType)
  })

  const clear = useAction(async () => {
    if (!(await modal({ title: '确定清除做题记录？' }))) return
    await startPaper(shown(), startedAs(0))
    begun.value = undefined
    void toast('已清除做题记录！')
    await last.load()
  })

  /** The attempt at an exam of the school, also before the service's next answer names it. */
  const sitting = ref<Id>()
  const sittingId = computed(() => timing.value?.answerId ?? sitting.value)

  /** The service goes on with an attempt that has begun. */
  const sit = useAction(async () => {
    if (!(await lock.membership.allows(benefitFor(PAPER_TYPE.timed), paper.data!.subjectId))) return
    if (sittingId.value) await open(sittingId.value, 1)
    else sitting.value = await begin(1, { timingId: timing.value?.timingId })
  })

  const sitText = computed(() => (!sittingId.value ? '开始考试' : isHandedIn(sittingId.value) ? HAND_IN_WAITS : '继续考试'))

  /** What has to be known before anything can begin here. */
  const known = computed(() => (isOfExam.value ? exams : last))

  return reactive({ paper, paperType, timing, known, unfinished, stage, starting, start, goOn, clear, sit, sitText, membership: lock.membership })
}
