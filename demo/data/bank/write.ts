import type { Wording } from '../../../src/services/question/judge'
import { QUESTION_TYPE } from '../../../src/services/question/questions'
import type { Film } from '../lessons'

/** What the questions of the bank are written with. Texts are HTML; options keep their order, and are named A, B, C … */

export interface QuestionPlan {
  type: number
  title: string
  options?: string[]
  right?: string[]
  /** Of each blank what else is right in it. */
  synonyms?: string[][]
  /** What a text has to hold to be right in an exam, and how many of them where not all. */
  keyWords?: Wording[]
  enough?: number
  /** Of a stem with several questions. */
  parts?: QuestionPlan[]
  analysis: string
  /** It has been asked in a real exam. Where nothing is said, every other one has. */
  isOriginal?: boolean
  /** A teacher explains it; "missing": the film can't be fetched. */
  video?: Film | 'missing'
}

/** A place in the tree of what has to be known: it leads on to others, or holds questions. */
export interface PointPlan {
  name: string
  points: PointPlan[]
  questions: QuestionPlan[]
}

const choice =
  (type: number) =>
  (title: string, options: string[], right: string, analysis: string): QuestionPlan => ({ type, title, options, right: right.split(''), analysis })

export const single = choice(QUESTION_TYPE.single)
export const multiple = choice(QUESTION_TYPE.multiple)
export const indefinite = choice(QUESTION_TYPE.indefinite)

export const judgement = (title: string, isTrue: boolean, analysis: string): QuestionPlan =>
  choice(QUESTION_TYPE.judgement)(title, ['正确', '错误'], isTrue ? 'A' : 'B', analysis)

/** Each blank stands as ____ in the title. Of several words for it the first is the usual one. */
export const blanks = (title: string, right: Wording[], analysis: string): QuestionPlan => {
  const wordings = right.map((wording) => [wording].flat())
  return { type: QUESTION_TYPE.blanks, title, right: wordings.map(([usual]) => usual!), synonyms: wordings.map(([, ...others]) => others), analysis }
}

export const essay = (title: string, model: string, keyWords: Wording[], analysis: string, enough?: number): QuestionPlan => ({
  type: QUESTION_TYPE.text, title, right: [model], keyWords, enough, analysis,
})

export const group = (title: string, parts: QuestionPlan[], analysis: string): QuestionPlan => ({ type: QUESTION_TYPE.group, title, parts, analysis })

/** Several questions that choose from the same options. */
export const shared = (options: string[], questions: [title: string, right: string, analysis: string][]): QuestionPlan[] =>
  questions.map(([title, right, analysis]) => choice(QUESTION_TYPE.shared)(title, options, right, analysis))

export const filmed = (question: QuestionPlan, video: Film | 'missing' = 'exercises'): QuestionPlan => ({ ...question, video })

/** Makes as many questions for a point as are asked for, each with figures of its own. */
export type Drill = [point: string, make: (turn: number) => QuestionPlan]

export const point = (name: string, ...questions: QuestionPlan[]): PointPlan => ({ name, questions, points: [] })
export const chapter = (name: string, ...points: PointPlan[]): PointPlan => ({ name, points, questions: [] })

/** The first row holds the heads. */
export const table = (...[heads, ...rows]: string[][]): string => {
  const line = (tag: string, cells: string[]): string => `<tr>${cells.map((cell) => `<${tag}>${cell}</${tag}>`).join('')}</tr>`
  return `<table border="1" cellpadding="6">${line('th', heads!)}${rows.map((row) => line('td', row)).join('')}</table>`
}

/** Four amounts in the order that exam papers print them in. */
export function amounts(title: string, right: number, wrong: number[], unit: string, analysis: string): QuestionPlan {
  const others = [...wrong, right * 1.2, right * 0.8, right * 1.5].map(rounded).filter((amount) => amount !== rounded(right))
  const all = [rounded(right), ...[...new Set(others)].slice(0, 3)].sort((one, other) => one - other)
  return single(title, all.map((amount) => `${amount}${unit}`), 'ABCD'[all.indexOf(rounded(right))]!, analysis)
}

const rounded = (amount: number): number => Math.round(amount * 100) / 100

/** At most two decimals, and none that say nothing. */
export const plain = (amount: number): string => String(rounded(amount))
