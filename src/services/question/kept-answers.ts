import { createOutbox, isRefused, outcomeOf, type Flags, type Params, type Refusal } from '@/calls'
import { events, modal, schoolNow, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { ANSWER_DRAFTS } from '@/store/traces'
import { sameId, type Id } from '@/utils/ids'
import { paperApi, type GivenAnswer, type SavedAnswers } from './papers'

/** What is answered: an attempt, or one of the learner's own lists by its `type`. */
export interface Source {
  answerId?: Id
  type?: string
}

/** Something of an attempt that the service has to hear of: an answer, the hand-in, or only the time used. */
interface Step {
  source: Source
  /** The seconds used so far. */
  answerTime: number
  answer?: GivenAnswer
  handIn?: Params
  /** Until when the hand-in counts, by the phone's own clock; missing where any time will do. */
  until?: number
}

/** An event: the service has heard of answers. Pages that show what a member has done ask again. */
export const ANSWERS_SAVED = 'answersSaved'
export interface AnswersSaved {
  source: Source
  /** What holds now; undefined when the service has refused the answers for good. */
  saved?: SavedAnswers
  isHandedIn: boolean
}

/** So many travel in one call. */
const ANSWERS = 50

const nameOf = ({ answerId, type }: Source): string => String(answerId ?? type)

export const isSameSource = (one: Source, other: Source): boolean => nameOf(one) === nameOf(other)

/** A service in trouble is asked again for as long as it takes. */
const isFinal = (refusal: Refusal): boolean => isRefused(refusal) && Number(refusal.code) < 500

/** `refusal`: the answers have been taken, and the hand-in behind them refused for good. */
type Sent = SavedAnswers & { refusal?: Refusal }

/** The answers go before the hand-in, after which none counts. */
async function send(steps: Step[], flags: Flags): Promise<Sent> {
  const { source } = steps[0]!
  const answerTime = Math.max(...steps.map((step) => step.answerTime))
  const answers = steps.flatMap(({ answer }) => answer ?? [])
  const handIn = steps.find((step) => step.handIn)?.handIn
  const saved: SavedAnswers = { isClosed: 0, answers: [] }
  for (let start = 0; start < answers.length || !start; start += ANSWERS) {
    const held = await paperApi.saveAnswers({ ...source, answerTime, answers: answers.slice(start, start + ANSWERS) }, flags)
    saved.isClosed = held.isClosed
    saved.answers.push(...held.answers)
  }
  if (!handIn || saved.isClosed) return saved
  const { refusal } = await outcomeOf(paperApi.paperSubmit({ ...handIn, answerId: source.answerId, isEnd: 1, answerTime }, flags))
  if (refusal && !isFinal(refusal)) throw refusal
  return { ...saved, refusal }
}

/** How many answers count for nothing: the attempt had ended before the service heard of them. */
function countLate(steps: Step[], saved?: SavedAnswers): number {
  if (saved && !saved.isClosed) return 0
  const holds = ({ questionId, answer }: GivenAnswer): boolean =>
    Boolean(saved?.answers.some((held) => sameId(held.questionId, questionId) && String(held.answer) === String(answer)))
  return steps.filter(({ answer }) => answer && !holds(answer)).length
}

const outbox = createOutbox<Step, Sent>('answers', {
  together: ({ source }) => nameOf(source),
  send,
  refusal: (refusal) => (isFinal(refusal) ? 'final' : 'again'),
  isMinor: ({ answer, handIn }) => !answer && !handIn,
  settled(steps, { data: held, refusal = held?.refusal }) {
    const isHandedIn = !refusal && steps.some(({ handIn }) => handIn)
    events.emit(ANSWERS_SAVED, { source: steps[0]!.source, saved: refusal ? undefined : held, isHandedIn } satisfies AnswersSaved)
    const late = countLate(steps, held)
    if (late) void modal({ content: `答题已结束，有${late}题的答案送达太晚，没有计入`, confirmText: '知道了', showCancel: false })
  },
})

export const sendAnswers = outbox.sendAll
export const areAnswersSafe = outbox.isSafe

/** Of this tab: what another one has answered to the same question goes out too, and the service decides. */
const tab = Math.random().toString(36).slice(2)
let count = 0

function keep(id: string, step: Step, time = schoolNow()): void {
  outbox.keep(`${nameOf(step.source)}:${id}`, step, { memberId: useSession().studentId, time })
}

/** A phone's clock may be wrong, or be set: by its `sequence` the service knows which answer of a tab is the newer one. */
export function keepAnswer(source: Source, given: Omit<GivenAnswer, 'time' | 'sequence'>, answerTime: number): void {
  const answer = { ...given, time: schoolNow(), sequence: `${tab}-${++count}` }
  keep(`${answer.questionId}:${tab}`, { source, answer, answerTime }, answer.time)
}

/** It goes out with the next answer, or when the page is left. */
export const keepTime = (source: Source, answerTime: number): void => keep('time', { source, answerTime })

export const keepHandIn = (source: Source, handIn: Params, answerTime: number, until?: number): void => keep('handIn', { source, handIn, answerTime, until })

const stepsOf = (source?: Source): Step[] => outbox.waiting().filter((step) => !source || isSameSource(step.source, source))

/** What the service hasn't heard of yet, the oldest first; without a `source` of all that the member has answered. */
export function waitingFor(source?: Source): { answers: GivenAnswer[]; answerTime: number; isHandedIn: boolean; until?: number } {
  const steps = stepsOf(source)
  return {
    answers: steps.flatMap(({ answer }) => answer ?? []),
    answerTime: Math.max(0, ...steps.map(({ answerTime }) => answerTime)),
    isHandedIn: steps.some(({ handIn }) => handIn),
    until: steps.find(({ until }) => until)?.until,
  }
}

/** The attempts whose hand-in the service hasn't heard of yet. */
export const waitingHandIns = (): Id[] => outbox.waiting().flatMap(({ source, handIn }) => (handIn && source.answerId) || [])

/** Chosen or written, but not given yet. */
export interface Draft {
  questionId: Id
  answer: string[]
  /** The question on the answer card: of a part it is the stem. */
  cellId: Id
  /** A text that its learner is to compare with the model answer. */
  isToCompare: boolean
}

const draftKey = (source: Source, question: Id = ''): string => `${ANSWER_DRAFTS}${nameOf(source)}:${question}`

const readDraft = (key: string): Draft | undefined => {
  const draft = storage.get<Draft & { memberId: Id }>(key)
  return draft && sameId(draft.memberId, useSession().studentId) ? draft : undefined
}

export const draftOf = (source: Source, question: Id): Draft | undefined => readDraft(draftKey(source, question))

export const draftsOf = (source: Source): Draft[] => storage.keys(draftKey(source)).flatMap((key) => readDraft(key) ?? [])

export const keepDraft = (source: Source, draft: Draft): void => storage.set(draftKey(source, draft.questionId), { ...draft, memberId: useSession().studentId })

export const forgetDraft = (source: Source, question: Id): void => storage.remove(draftKey(source, question))
