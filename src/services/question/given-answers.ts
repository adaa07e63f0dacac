import { shallowReactive } from 'vue'
import { toast } from '@/runtime'
import { isAnswered } from './judge'
import { draftOf, draftsOf, forgetDraft, keepAnswer, keepDraft, sendAnswers, type Draft, type Source } from './kept-answers'
import type { Way } from './query'
import type { Held, useQuestionPages } from './question-pages'
import { QUESTION_TYPE, RESULT, type QuestionInfo } from './questions'

/** What a question component tells of a learner's tap. */
export interface Given {
  question: QuestionInfo
  answer: string[]
  /** False while they are still choosing or writing. */
  isFinal: boolean
  /** What they say of their own text. */
  result?: number
}

/** In ms: who writes isn't followed letter by letter. */
const WRITING = 800

interface Options {
  source?: Source
  pages: ReturnType<typeof useQuestionPages>
  /** "review": nothing is answered. */
  way: () => Way
  used: () => number
}

/** Of a text whose model answer may be told, the learner says how it went. */
const isToCompare = ({ questionType, rightAnswer }: QuestionInfo): boolean => questionType === QUESTION_TYPE.text && rightAnswer.length > 0

/** Takes what a learner answers: it is on the phone before it shows, and then on its way to the service. */
export function useGivenAnswers({ source, pages, way, used }: Options) {
  /** Chosen or written, but not given yet, by question. */
  const drafts = shallowReactive(new Map<string, string[]>())
  let writing: ReturnType<typeof setTimeout> | undefined

  /** A text stays readable where it has come to nothing, since another phone has handed in before. */
  function draftIn({ id, result, questionType }: QuestionInfo): string[] | undefined {
    if (result || !source || (way() === 'review' && questionType !== QUESTION_TYPE.text)) return undefined
    return drafts.get(String(id)) ?? draftOf(source, id)?.answer
  }

  function take(given: Held, delay = 0): void {
    keepAnswer(source!, given, used())
    pages.hold(given)
    drafts.delete(String(given.questionId))
    forgetDraft(source!, given.questionId)
    clearTimeout(writing)
    writing = setTimeout(() => void sendAnswers(), delay)
  }

  function give({ question, answer, isFinal, result }: Given): void {
    if (!source || way() === 'review') return
    const { id: questionId, result: known } = question
    if (way() === 'practice') {
      // Its solution is on the screen.
      if (known) return
      if (!isFinal) {
        drafts.set(String(questionId), answer)
        if (!isAnswered(answer)) return forgetDraft(source, questionId)
        return keepDraft(source, { questionId, answer, cellId: pages.cellIdOf(questionId), isToCompare: isToCompare(question) })
      }
      if (!isAnswered(answer, result)) return
    }
    take({ questionId, answer, result }, isFinal ? 0 : WRITING)
  }

  /** What has been chosen counts when the learner leaves the question. A text has to be compared first. */
  function settle(question?: QuestionInfo): void {
    if (way() !== 'practice' || !question) return
    for (const part of [question, ...question.questions]) {
      const answer = draftIn(part)
      if (!answer || !isAnswered(answer)) continue
      if (isToCompare(part)) void toast('简答题还没有对照答案自评')
      else give({ question: part, answer, isFinal: true })
    }
  }

  const draftsLeft = (): Draft[] => (source && way() === 'practice' ? draftsOf(source) : [])

  /** The same for the whole attempt, also for what was left before a reload. `withTexts`: of those the service is the judge then. */
  function settleAll(withTexts = false): void {
    for (const { questionId, answer, isToCompare } of draftsLeft()) if (withTexts || !isToCompare) take({ questionId, answer })
  }

  /** Where texts wait to be compared: places on the answer card. */
  function toCompare(): number[] {
    const cells = new Set(
      draftsLeft()
        .filter((draft) => draft.isToCompare)
        .map(({ cellId }) => String(cellId)),
    )
    return pages.cells.value.flatMap(({ questionId, result }, place) => (result === RESULT.open && cells.has(String(questionId)) ? place : []))
  }

  return { draftIn, give, settle, settleAll, toCompare }
}
