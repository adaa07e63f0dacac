import { RESULT } from '../src/services/answering/questions'
import { list, number, text } from './fields'
import type { Fields } from './topic'

/** An answer as the app sends it. */
export interface SentAnswer {
  questionId: number
  answer: string[]
  result?: number
  time: number
}

const LONGEST = 5000
const judged: number[] = [RESULT.right, RESULT.partly, RESULT.wrong]

/** A phone's clock may run ahead: its answers must not count as newer than all that follow. */
export const readAnswers = ({ answers }: Fields): SentAnswer[] =>
  (Array.isArray(answers) ? (answers as Fields[]) : []).map((sent) => ({
    questionId: number(sent.questionId),
    answer: Array.isArray(sent.answer)
      ? list(sent.answer).map((words) => words.slice(0, LONGEST))
      : [text(sent.answer)].filter(Boolean),
    result: judged.find((result) => result === number(sent.result)),
    time: Math.min(number(sent.time) || Date.now(), Date.now()),
  }))
