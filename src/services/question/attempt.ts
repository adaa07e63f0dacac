import { computed, reactive, ref, watch } from 'vue'
import { orNothing, tell, type Params } from '@/calls'
import { keptChoice, useAnswer } from '@/page'
import { toast, usePage } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { useAttemptClock } from './clock'
import { useGivenAnswers } from './given-answers'
import { useHandIn } from './hand-in'
import { ANSWERS_SAVED, isSameSource, keepTime, sendAnswers, waitingFor, type AnswersSaved } from './kept-answers'
import { useMembership } from './membership'
import { paperApi, type AnswerCard } from './papers'
import { benefitFor, PAPER_TYPE } from './paper-types'
import { isList, isTimedByService, sourceOf, wayOf, type AnsweringQuery } from './query'
import { useQuestionPages } from './question-pages'
import type { QuestionInfo } from './questions'

/** The questions that a page has been opened with, and all that a learner does with them. */
export function useAttempt() {
  const page = usePage<AnsweringQuery>()
  const learner = useLearner()
  const query = givenIn(page.query)
  const source = sourceOf(query)
  const asked = wayOf(query)
  const isOfList = isList(query)
  const isOfChapter = ['chapter', 'knowLookAnalysis'].includes(query.examType ?? '')
  const membership = useMembership()
  const clock = useAttemptClock(isTimedByService(query))
  const pages = useQuestionPages(() => ({ ...source, lookAnalysis: query.lookAnalysis }), turnBack)

  const place = ref(0)
  /** Where the learner stood before. */
  let former = 0
  /** Where a reload goes on: of an attempt the service knows only what has been answered. */
  const lastShown = keptChoice<Id>('question', '')
  const isBegun = ref(false)
  /** No more answers are taken: its solutions are open. */
  const isClosed = ref(false)
  const way = computed(() => (isClosed.value ? 'review' : asked))

  /** An address also says by 0 that nothing is filtered. */
  function asking(): Params | undefined {
    if (!source) return undefined
    if (!isOfList) return { ...query, isOriginal: Number(query.isOriginal) || undefined }
    const { examType: type, majorId = learner.curMajorId, subjectId, questionType, knowledgeId, lookAnalysis } = query
    return { type, majorId, subjectId, questionType: Number(questionType) || undefined, knowledgeId, lookAnalysis }
  }
  const card = useAnswer<AnswerCard>(isOfList ? paperApi.getMyQuestionCard : paperApi.getAnswerCard, asking, { closes: true, whenMissing: true })

  const current = computed(() => pages.questions.get(String(pages.cells.value[place.value]?.questionId)))
  const answers = useGivenAnswers({ source, pages, used: clock.used, way: () => (handIn.state.value ? 'review' : way.value) })
  const settle = (): void => answers.settle(current.value)
  const isRunning = computed(() => isBegun.value && pages.cells.value.length > 0 && way.value !== 'review' && !isOfList && !handIn.state.value)
  const handIn = useHandIn({ query, source, isExam: asked === 'exam', isRunning: () => isRunning.value, pages, clock, answers, go, renew })

  // Without a network its hand-in still waits.
  if (source && waitingFor(source).isHandedIn) handIn.state.value = 'kept'

  /** Sets the clock by the service's, and learns what another window has answered. */
  async function renew(): Promise<void> {
    const opened = await paperApi.getAnswerCard(asking(), { quiet: true, once: true }).catch(orNothing)
    if (!opened || !isRunning.value) return
    startClock(opened, isTimedByService(query) ? 0 : clock.used())
    const own = waitingFor(source!).answers
    pages.catchUp(opened, (id) => own.some(({ questionId }) => sameId(questionId, id)))
  }

  function startClock({ answerTime, examTime }: AnswerCard, known = 0): void {
    clock.start(Math.max(answerTime || 0, known), asked === 'exam' ? examTime || 0 : 0)
  }

  function begin(opened: AnswerCard): void {
    const waiting = source && waitingFor(source)
    const isEnded = opened.isClosed === 1
    isClosed.value = isEnded && asked === 'practice'
    pages.begin(opened)
    if (!pages.cells.value.length) return void (isBegun.value = true)
    // Of several answers to one question, in an exam the newest holds, in practice the first.
    const given = waiting?.answers ?? []
    for (const answer of asked === 'exam' ? given : given.toReversed()) pages.hold(answer)
    const wanted = lastShown.value || (query.questionId ?? opened.questionId)
    const found = pages.cells.value.findIndex(({ questionId }) => sameId(questionId, wanted))
    // It has left the list since that was drawn.
    if (found < 0 && isOfList && query.questionId && !lastShown.value) return void toast('该题已不在列表中').then(() => page.back())
    former = 0
    turn(Math.max(0, found))
    startClock(opened, waiting?.answerTime)
    if (waiting?.isHandedIn) handIn.state.value = 'kept'
    else if (isEnded && asked === 'exam') return handIn.end()
    isBegun.value = true
    void sendAnswers()
    if (!isRunning.value) return
    // The attempt learns how many questions it really has.
    const { answerId: id, paperKnowId, knowledgeId } = query
    const told = { paperId: paperKnowId ?? knowledgeId, id, questionNum: pages.cells.value.length }
    void paperApi.newExam(told, { quiet: true }).catch(orNothing)
  }

  watch(
    () => card.data,
    (opened) => opened && !isBegun.value && begin(opened),
  )

  if (isTimedByService(query)) page.onShow(() => isRunning.value && void renew())

  function turn(to: number): void {
    place.value = to
    lastShown.value = pages.cells.value[to]?.questionId ?? ''
    pages.approach(to)
  }

  let isPaidFor = false

  /** In chapter practice a membership opens what the service keeps back. */
  async function passes(to: number): Promise<boolean> {
    if (isPaidFor || !isOfChapter || !pages.isWithheld(to)) return true
    isPaidFor = await membership.allows(benefitFor(PAPER_TYPE.chapter), query.subjectId ?? current.value?.subjectId)
    return isPaidFor
  }

  async function go(to: number): Promise<void> {
    if (!pages.cells.value[to] || to === place.value || !(await passes(to))) return
    settle()
    former = place.value
    turn(to)
  }

  /** The service keeps back the question that shows: the learner stands where they came from, unless a membership opens it. */
  function turnBack(): void {
    const to = place.value
    if (!isOfChapter || isPaidFor || to === former) return void membership.refuse(query.subjectId, benefitFor(Number(query.paperType)))
    turn(former)
    // Whose membership it takes is known with a question.
    if (current.value) void go(to)
    else watch(current, () => void go(to), { once: true })
  }

  /** The service's answers: in practice the first one to a question holds, also one from another phone. */
  page.on<AnswersSaved>(ANSWERS_SAVED, ({ source: answered, saved, isHandedIn }) => {
    if (!source || handIn.isOver() || !isSameSource(answered, source)) return
    if (isHandedIn) return handIn.end()
    const newer = waitingFor(source).answers
    for (const held of saved?.answers ?? []) {
      if (newer.some(({ questionId }) => sameId(questionId, held.questionId))) continue
      pages.hold({ ...held, result: asked === 'exam' ? undefined : held.result })
    }
    if (isOfList || !isBegun.value || (saved && !saved.isClosed)) return
    void toast('本次答题已结束')
    handIn.end()
  })

  function keepUsed(): void {
    if (source && isRunning.value) keepTime(source, clock.used())
  }
  /** A tab that crashes gives back no more time than this, in ms. */
  page.every(10_000, keepUsed)

  /** The service learns how much time has been used. */
  function rest(): void {
    keepUsed()
    if (isRunning.value) void sendAnswers()
  }
  page.onHide(rest)
  page.onUnload(() => {
    settle()
    rest()
  })

  let starring: Promise<unknown> = Promise.resolve()
  /** As the service has them. */
  const stars = new Map<Id, number>()

  /** It changes at once, and back when the service refuses. One change goes out after another, so that the last one holds. */
  function star(question: QuestionInfo): void {
    const { id } = question
    const change = { isStar: question.isStar ? 0 : 1 }
    if (!stars.has(id)) stars.set(id, 1 - change.isStar)
    const flags = { memberId: useSession().uid }
    pages.change(question, change)
    const save = () => paperApi.editStar({ questionId: id, ...change }, flags).then(() => void stars.set(id, change.isStar))
    starring = starring.then(save).catch((refusal: unknown) => {
      tell(refusal)
      if (pages.questions.get(String(id))?.isStar === change.isStar) pages.change(question, { isStar: stars.get(id) })
    })
  }

  return reactive({
    query,
    source,
    card,
    way,
    place,
    isBegun,
    isRunning,
    membership,
    left: clock.left,
    go,
    star,
    cells: pages.cells,
    questions: pages.questions,
    failed: pages.failed,
    isWithheld: pages.isWithheld,
    retry: async () => (await passes(place.value)) && pages.approach(place.value),
    draftIn: answers.draftIn,
    give: answers.give,
    handedIn: handIn.state,
    isTimeUp: handIn.isTimeUp,
    countsUntil: handIn.countsUntil,
    askToHandIn: handIn.askToHandIn,
    leave: handIn.leave,
  })
}

export type Attempt = ReturnType<typeof useAttempt>
