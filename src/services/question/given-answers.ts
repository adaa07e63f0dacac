import { shallowReactive } from 'vue'
import { toast } from '@/runtime'
import { isAnswered } from './judge'
import { draftOf, keepAnswer, keepDraft, sendAnswers, type Source } from './kept-answers'
import type { Way } from './query'
import type { useQuestionPages } from './question-pages'
import { QUESTION_TYPE, type QuestionInfo } from './questions'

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

/** Takes what a learner answers: it is on the phone before it shows, and then on its way to the service. */
export function useGivenAnswers({ source, pages, way, used }: Options) {
  /** Chosen or written, but not given yet, by question. */
  const drafts = shallowReactive(new Map<string, string[]>())
  let writing: ReturnType<typeof setTimeout> | undefined

  function draftIn({ id, result }: QuestionInfo): string[] | undefined {
    return result || !source ? undefined : (drafts.get(String(id)) ?? draftOf(source, id))
  }

  function give({ question: { id, result: known }, answer, isFinal, result }: Given): void {
    if (!source || way() === 'review') return
    if (way() === 'practice') {
      // Its solution is on the screen.
      if (known) return
      if (!isFinal) {
        drafts.set(String(id), answer)
        return keepDraft(source, id, answer)
      }
      if (!isAnswered(answer, result)) return
    }
    keepAnswer(source, { questionId: id, answer, result }, used())
    pages.hold({ questionId: id, answer, result })
    drafts.delete(String(id))
    keepDraft(source, id)
    clearTimeout(writing)
    writing = setTimeout(() => void sendAnswers(), isFinal ? 0 : WRITING)
  }

  /** What has been chosen counts when the learner leaves the question. A text has to be compared first. */
  function settle(question?: QuestionInfo): void {
    if (way() !== 'practice' || !question) return
    for (const part of [question, ...question.questions]) {
      const answer = draftIn(part)
      if (!answer || !isAnswered(answer)) continue
      if (part.questionType === QUESTION_TYPE.text) void toast('简答题还没有对照答案自评')
      else give({ question: part, answer, isFinal: true })
    }
  }

  return { draftIn, give, settle }
}
