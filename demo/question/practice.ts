import { judge, judgeGroup } from '../../src/services/question/judge'
import { RESULT } from '../../src/services/question/questions'
import type { Paper } from './papers'
import type { Question } from './question-bank'

/** What a learner has answered, and what their error book has learnt from it. */

export interface Given {
  answer: string[]
  /** One of `RESULT`. */
  result: number
  /** When it was given, and when it arrived, in ms. */
  time: number
  at: number
  /** The learner has compared their text with the model answer. */
  isOwnVerdict?: boolean
}

/** One go at a paper or a knowledge point. */
export interface Attempt {
  answerId: number
  /** A paper, or a knowledge point of the two kinds that practise one. */
  paperId: number
  paperType: number
  /** 0 practice, 1 exam. */
  examType: number
  /** Only what has been asked in real exams. */
  isOriginal: boolean
  /** Begun from a bought package, which opens all of it. */
  fromPackage: boolean
  begun: number
  /** When its questions were first given out. */
  opened?: number
  /** The app has said that they have come. */
  isReceived?: boolean
  /** Seconds, as the app has counted them. */
  answerTime: number
  /** By question. */
  answers: Map<number, Given>
  /** Of an exam: the last turn that has arrived, by question and by the page that it was given on. */
  turns: Map<string, number>
  handIn?: HandIn
}

interface HandIn {
  at: number
  answerTime: number
  results: Map<number, number>
}

/** A question that has once been answered wrong. */
interface Mistake {
  count: number
  isOpen: boolean
  time: number
}

/** What became of a question. */
interface Outcome {
  questionId: number
  result: number
  time: number
}

export interface Practice {
  /** The newest last. */
  attempts: Attempt[]
  /** Made for this learner alone. */
  papers: Paper[]
  /** By question; so is what follows. */
  mistakes: Map<number, Mistake>
  /** The newest outcomes that may be told. */
  outcomes: Map<number, Outcome>
  /** What the error book is yet to learn: it would tell results while an exam asks for them. */
  unlearnt: Outcome[]
  /** Questions that have been given out, to be answered or marked. */
  seen: Set<number>
  /** When each was marked; one that no longer is has 0. */
  stars: Map<number, number>
  /** The newest answers, wherever they were given. */
  latest: Map<number, Given>
  /** Answers to the learner's own lists that have been counted. */
  counted: Set<string>
  /** When each of these lists was last opened. */
  opened: Map<string, number>
}

export const emptyPractice = (): Practice => ({
  attempts: [],
  papers: [],
  mistakes: new Map(),
  outcomes: new Map(),
  unlearnt: [],
  seen: new Set(),
  stars: new Map(),
  latest: new Map(),
  counted: new Set(),
  opened: new Map(),
})

/** A question's own result, or that of its parts. */
export const resultOf = (question: Question, results: (id: number) => number | undefined): number =>
  question.parts ? judgeGroup(question.parts.map(({ id }) => results(id) ?? RESULT.open)) : (results(question.id) ?? RESULT.open)

export const judgeAnswer = ({ type, right, ...more }: Question, answer: string[], result?: number): number =>
  judge({ ...more, questionType: type, rightAnswer: right }, answer, result)

/** The newer answer stays, whichever arrives last: the error book goes by the same. */
export function keepLatest({ latest }: Practice, questionId: number, given: Given): void {
  if (given.time >= (latest.get(questionId)?.time ?? 0)) latest.set(questionId, given)
}

/** The error book takes in a question that is wrong, and lets go of one that is right at last. A late answer only counts. */
export function learnFrom({ mistakes, outcomes }: Practice, outcome: Outcome): void {
  const { questionId, result, time } = outcome
  const known = mistakes.get(questionId)
  const newest = outcomes.get(questionId)
  const isLate = newest !== undefined && time < newest.time
  if (!isLate) outcomes.set(questionId, outcome)
  if (result === RESULT.wrong) {
    const count = (known?.count ?? 0) + 1
    const isOpen = isLate ? (known?.isOpen ?? newest.result !== RESULT.right) : true
    mistakes.set(questionId, { count, isOpen, time: isLate && known ? known.time : time })
  } else if (result === RESULT.right && known?.isOpen && !isLate) mistakes.set(questionId, { ...known, isOpen: false, time })
}
