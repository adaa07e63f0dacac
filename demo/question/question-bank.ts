import { randomInt } from 'node:crypto'
import { bankFor, type Bank } from '../data/bank'
import type { PointPlan, QuestionPlan } from '../data/bank/write'
import type { Subject } from '../data/majors'
import { majorOfSubject } from '../school/catalogue'
import { spread } from '../spread'

/** The questions of every subject, each under its place in the tree of what has to be known. */

export interface Question extends Omit<QuestionPlan, 'parts'> {
  id: number
  subjectId: number
  point: Point
  score: number
  isOriginal: boolean
  parts?: Question[]
  /** The stem that it stands under. */
  stem?: Question
}

export interface Point {
  id: number
  subjectId: number
  name: string
  parent?: Point
  children: Point[]
  /** With those of its children. */
  questions: Question[]
}

interface SubjectBank {
  /** The first level of the tree. */
  chapters: Point[]
  points: Map<number, Point>
  questions: Question[]
  byId: Map<number, Question>
  drills: NonNullable<Bank['drills']>
}

// Ids begin with the subject's. Of a subject's questions the parts and the drills have numbers of their own.
const POINTS = 1000
const QUESTIONS = 10_000
const FIRST_PART = 700
const FIRST_DRILL = 1000

const SCORES: Record<number, number> = { 1: 1, 2: 2, 3: 1, 4: 2, 5: 5, 7: 1, 8: 2 }

export function findSubject(subjectId: number): Subject | undefined {
  return majorOfSubject(subjectId)?.subjects.find((subject) => subject.subjectId === subjectId)
}

function plansFor(subjectId: number): Bank {
  const major = majorOfSubject(subjectId)
  return major ? bankFor(major, subjectId) : { tree: [] }
}

function questionOf(plan: QuestionPlan, number: number, point: Point): Question {
  const { parts: _, ...own } = plan
  return {
    ...own,
    id: point.subjectId * QUESTIONS + number,
    subjectId: point.subjectId,
    point,
    score: SCORES[plan.type] ?? 0,
    isOriginal: plan.isOriginal ?? number % 2 === 1,
  }
}

function readBank(subjectId: number): SubjectBank {
  const { tree, drills = [] } = plansFor(subjectId)
  const bank: SubjectBank = { chapters: [], points: new Map(), questions: [], byId: new Map(), drills }
  let parts = FIRST_PART

  function addQuestion(plan: QuestionPlan, point: Point): Question {
    const question = questionOf(plan, bank.questions.length + 1, point)
    if (plan.parts) {
      question.parts = plan.parts.map((part) => ({ ...questionOf(part, parts++, point), stem: question }))
      question.score = question.parts.reduce((sum, { score }) => sum + score, 0)
    }
    for (const known of [question, ...(question.parts ?? [])]) bank.byId.set(known.id, known)
    bank.questions.push(question)
    return question
  }

  function addPoint({ name, points, questions }: PointPlan, parent?: Point): Point {
    const point: Point = { id: subjectId * POINTS + bank.points.size + 1, subjectId, name, parent, children: [], questions: [] }
    bank.points.set(point.id, point)
    point.children = points.map((plan) => addPoint(plan, point))
    point.questions = [...questions.map((plan) => addQuestion(plan, point)), ...point.children.flatMap((child) => child.questions)]
    return point
  }

  bank.chapters = tree.map((plan) => addPoint(plan))
  return bank
}

const read = new Map<number, SubjectBank>()

export function bankOf(subjectId: number): SubjectBank {
  const known = read.get(subjectId) ?? readBank(subjectId)
  read.set(subjectId, known)
  return known
}

export const findPoint = (id: number): Point | undefined => bankOf(Math.floor(id / POINTS)).points.get(id)

/** One of the calculations that a subject has without end. */
function drillOf(subjectId: number, number: number): Question | undefined {
  const { drills, points, byId } = bankOf(subjectId)
  const [name, make] = drills[number % drills.length] ?? []
  const point = [...points.values()].find((known) => known.name === name)
  if (!make || !point) return undefined
  const question = questionOf(make(Math.floor(number / drills.length)), FIRST_DRILL + number, point)
  byId.set(question.id, question)
  return question
}

export function findQuestion(id: number): Question | undefined {
  const subjectId = Math.floor(id / QUESTIONS)
  const number = (id % QUESTIONS) - FIRST_DRILL
  return bankOf(subjectId).byId.get(id) ?? (number >= 0 ? drillOf(subjectId, number) : undefined)
}

/** How many per cent of all learners answer it rightly. */
export const rightRateOf = ({ id }: Question): number => spread(id, 38, 91)

/** From 1 to 5. */
export const difficultyOf = ({ id }: Question): number => spread(id, 1, 5)

/** So many of them, or all where there are fewer, by lot. */
export function drawn(questions: Question[], count: number): Question[] {
  const pool = [...questions]
  return Array.from({ length: Math.min(count, pool.length) }, () => pool.splice(randomInt(pool.length), 1)[0]!)
}

/** In the order of their types, as papers and answer cards have them. */
export const inOrder = (questions: Question[]): Question[] => questions.toSorted((one, other) => one.type - other.type)

/** So many of a subject's questions, from each chapter in turn, with calculations where there aren't enough. */
export function manyOf(subjectId: number, count: number): Question[] {
  const { questions, chapters, drills } = bankOf(subjectId)
  const turns = new Map(chapters.flatMap((chapter) => chapter.questions.map((question, turn) => [question, turn])))
  const taken = new Set(questions.toSorted((one, other) => turns.get(one)! - turns.get(other)!).slice(0, count))
  const missing = drills.length ? Math.max(0, count - questions.length) : 0
  const more = Array.from({ length: missing }, (_, number) => findQuestion(subjectId * QUESTIONS + FIRST_DRILL + number)!)
  return inOrder([...questions.filter((question) => taken.has(question)), ...more])
}

/** A share of each type, beginning at another place for each `turn`. */
export function mixOf(subjectId: number, turn: number, shares: Record<number, number>): Question[] {
  const { questions } = bankOf(subjectId)
  return Object.entries(shares).flatMap(([type, count]) => {
    const alike = questions.filter((question) => question.type === Number(type))
    return alike.map((_, place) => alike[(place + turn * count) % alike.length]!).slice(0, count)
  })
}
