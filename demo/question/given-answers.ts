import { RESULT } from '../../src/services/question/questions'
import { list, number, text } from '../fields'
import type { Fields } from '../topic'

/** Where an answer stands among those of the page that it was given on. */
export interface Turn {
  page: string
  turn: number
}

/** An answer as the app sends it. */
export interface SentAnswer extends Turn {
  questionId: number
  answer: string[]
  result?: number
  /** When it was given, in ms. */
  time: number
  /** The same whenever this answer is sent again, and only then. */
  mark: string
}

const LONGEST = 5000
const judged: number[] = [RESULT.right, RESULT.partly, RESULT.wrong]

function readAnswer(sent: Fields): SentAnswer {
  const time = number(sent.time) || Date.now()
  const mark = `${time} ${text(sent.sequence)}`
  // Such as "k3x9-12": the page, and its twelfth answer. One without stands for itself.
  const [, page = mark, turn = 0] = /^(.+)-(\d+)$/.exec(text(sent.sequence)) ?? []
  return {
    questionId: number(sent.questionId),
    answer: Array.isArray(sent.answer) ? list(sent.answer).map((words) => words.slice(0, LONGEST)) : [text(sent.answer)].filter(Boolean),
    result: judged.find((result) => result === number(sent.result)),
    // A phone's clock may run ahead: its answers must not count as newer than all that follow.
    time: Math.min(time, Date.now()),
    mark,
    page,
    turn: Number(turn),
  }
}

export const readAnswers = ({ answers }: Fields): SentAnswer[] => (Array.isArray(answers) ? (answers as Fields[]).map(readAnswer) : [])
