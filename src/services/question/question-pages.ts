import { computed, shallowReactive, shallowRef, triggerRef } from 'vue'
import { orNothing, type Params } from '@/calls'
import { onNetworkChange, usePage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { judge, judgeGroup } from './judge'
import { paperApi, type AnswerCard } from './papers'
import { QUESTION_TYPE, RESULT, type QuestionInfo } from './questions'

/** So many are fetched at once, and lie ready behind the one that shows: practice goes on in a tunnel. */
const AHEAD = 50

/** A question's place on the answer card. */
export interface Cell {
  questionId: Id
  result: number
  /** The kind of its questions. */
  group: string
}

/** An answer that holds, whether the service has heard of it or not. */
export interface Held {
  questionId: Id
  answer: string[]
  result?: number
}

const keyOf = (id: Id): string => String(id)

/** The service's own result goes before ours. While an exam asks the same it tells none: then this page may still know it. */
function resultOf(question: QuestionInfo, { answer, result }: Held): number {
  if (result && result !== RESULT.answered) return result
  const known = result && String(answer) === String(question.answer) ? question.result : undefined
  const { questionType } = question
  // The words that a text must hold are known to the service alone.
  return judge(questionType === QUESTION_TYPE.text ? { questionType } : question, answer, known)
}

/**
 * The questions of a card, most of which are fetched only when the learner comes near them. `heldBack`: the service doesn't
 * give out the one that shows.
 */
export function useQuestionPages(source: () => Params, heldBack: () => void) {
  const page = usePage()
  const cells = shallowRef<Cell[]>([])
  const questions = shallowReactive(new Map<string, QuestionInfo>())
  const failed = shallowReactive(new Set<string>())
  /** Of those the ones that the service doesn't give to this member. */
  const withheld = shallowReactive(new Set<string>())
  const pending = new Set<string>()
  /** Answers to questions that aren't there yet. */
  const early = new Map<string, Held>()
  /** The stem that a question belongs to. */
  const stems = new Map<string, string>()
  let last = 0

  const cellOf = (id: string): Cell | undefined => cells.value.find(({ questionId }) => sameId(questionId, id))

  function mark(id: string, result: number): void {
    const cell = cellOf(id)
    if (!cell || cell.result === result) return
    cell.result = result
    triggerRef(cells)
  }

  function hold(held: Held): void {
    const id = keyOf(held.questionId)
    const stem = stems.get(id) ?? id
    const question = questions.get(stem)
    if (!question) {
      early.set(id, held)
      return mark(id, held.answer.length ? RESULT.answered : RESULT.open)
    }
    const answered = (one: QuestionInfo): QuestionInfo => (sameId(one.id, id) ? { ...one, answer: held.answer, result: resultOf(one, held) } : one)
    const parts = question.questions.map(answered)
    const next = parts.length ? { ...question, questions: parts, result: judgeGroup(parts.map(({ result = RESULT.open }) => result)) } : answered(question)
    questions.set(stem, next)
    mark(stem, next.result ?? RESULT.open)
  }

  function take(rows: QuestionInfo[]): void {
    for (const question of rows) {
      const id = keyOf(question.id)
      questions.set(id, question)
      for (const part of question.questions) stems.set(keyOf(part.id), id)
      for (const one of [question, ...question.questions]) {
        const held = early.get(keyOf(one.id))
        if (held) hold(held)
        early.delete(keyOf(one.id))
      }
    }
  }

  async function fetch(ids: string[]): Promise<void> {
    for (const id of ids) {
      pending.add(id)
      failed.delete(id)
    }
    const told = await paperApi.getQuestions({ ...source(), ids: ids.join(',') }, { quiet: true }).catch(orNothing)
    const isTold = told !== undefined
    if (isTold) take(told ?? [])
    for (const id of ids) {
      pending.delete(id)
      if (questions.has(id)) withheld.delete(id)
      else failed.add(id)
      if (isTold && !questions.has(id)) withheld.add(id)
    }
    const shown = keyOf(cells.value[last]?.questionId ?? '')
    if (isTold && ids.includes(shown) && !questions.has(shown)) heldBack()
  }

  /** The learner has come to this place. */
  function approach(place: number): void {
    last = place
    const idsFrom = (from: number, to: number): string[] =>
      cells.value
        .slice(Math.max(0, from), to)
        .map(({ questionId }) => keyOf(questionId))
        .filter((id) => !questions.has(id) && !pending.has(id))
    const isNeeded = idsFrom(place - 1, place + 2).length > 0
    const ids = idsFrom(place - 1, place + AHEAD)
    if (isNeeded || ids.length > AHEAD / 2) void fetch(ids.slice(0, AHEAD))
  }

  page.onUnload(onNetworkChange((type) => type !== 'none' && cells.value.length && approach(last)))

  return {
    cells,
    questions,
    failed,
    isWithheld: (place: number): boolean => withheld.has(keyOf(cells.value[place]!.questionId)),
    hold,
    approach,
    /** Of a part, the stem has the place on the card. */
    cellIdOf: (id: Id): Id => stems.get(keyOf(id)) ?? id,
    openNum: computed(() => cells.value.filter(({ result }) => result === RESULT.open).length),
    begin({ items, questions: first }: AnswerCard): void {
      cells.value = items.flatMap(({ name, questionItems }) => questionItems.map(({ questionId = '', result }) => ({ questionId, result, group: name })))
      take(first)
    },
    /** What has been answered elsewhere meanwhile is fetched once more, with its answer. `isOwn`: this window has something newer. */
    catchUp({ items }: AnswerCard, isOwn: (id: Id) => boolean): void {
      for (const [place, { questionId, result }] of items.flatMap(({ questionItems }) => questionItems).entries()) {
        const cell = cells.value[place]
        if (!result || cell?.result !== RESULT.open || !sameId(cell.questionId, questionId) || isOwn(cell.questionId)) continue
        cell.result = result
        questions.delete(keyOf(cell.questionId))
      }
      triggerRef(cells)
      approach(last)
    },
    /** Its star, say, has changed. */
    change(question: QuestionInfo, change: Partial<QuestionInfo>): void {
      const known = questions.get(keyOf(question.id))
      if (known) questions.set(keyOf(question.id), { ...known, ...change })
    },
  }
}
