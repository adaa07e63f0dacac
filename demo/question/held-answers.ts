import { isOfPoint } from '../../src/services/question/paper-types'
import { RESULT } from '../../src/services/question/questions'
import { isBegun, isClosed, latestAttempt, questionsOf, type Wanted } from './attempts'
import { resultOf, type Attempt, type Given, type Practice } from './practice'
import type { Question } from './question-bank'

/** By question. */
export type Held = Map<number, Given>

const idsOf = (questions: Question[]): number[] => questions.flatMap(({ id, parts }) => parts?.map((part) => part.id) ?? [id])

const isDone = (held: Held, questions: Question[]): boolean => questions.every((question) => resultOf(question, (id) => held.get(id)?.result) !== RESULT.open)

function hold(held: Held, answers: Held): void {
  for (const [id, given] of answers) if ((held.get(id)?.at ?? 0) <= given.at) held.set(id, given)
}

/**
 * What holds of a learner's answers in the knowledge tree. A question is the same one in its point and in the section above,
 * so it doesn't matter with which of them it was answered. `all`: what has been done stays done. `round`: since it was last
 * begun anew; an attempt begins with that, or with nothing when all was done, and stands for what was before it from its first
 * new answer on.
 */
export function heldAnswers(practice: Practice, type: number): { all: Held; round: Held } {
  const all: Held = new Map()
  const round: Held = new Map()
  for (const attempt of practice.attempts) {
    if (attempt.paperType !== type || !isBegun(attempt)) continue
    for (const id of idsOf(questionsOf(practice, attempt))) if ((round.get(id)?.at ?? Infinity) <= attempt.begun) round.delete(id)
    for (const held of [all, round]) hold(held, attempt.answers)
  }
  return { all, round }
}

/** From where these questions go on: as long as one was never answered, nothing that has been done is asked once more. */
export const heldOf = ({ all, round }: { all: Held; round: Held }, questions: Question[]): Held => (isDone(all, questions) ? round : all)

/** Who was interrupted while they did a finished point again goes on there: the tree shows it as finished, and so begins it anew. */
export function joinRound(practice: Practice, wanted: Wanted): Attempt | undefined {
  if (!isOfPoint(wanted.paperType)) return undefined
  const questions = questionsOf(practice, wanted)
  const { all, round } = heldAnswers(practice, wanted.paperType)
  if (!isDone(all, questions) || isDone(round, questions)) return undefined
  return goingOn(practice, round, wanted.paperId, wanted.paperType, questions)
}

/** Lets an attempt at a point or a section begin where the learner stands, unless they leave one behind that could go on. */
export function takeOver(practice: Practice, attempt: Attempt): Attempt {
  if (!isOfPoint(attempt.paperType) || attempt.opened) return attempt
  const questions = questionsOf(practice, attempt)
  const held = heldOf(heldAnswers(practice, attempt.paperType), questions)
  const others = { ...practice, attempts: practice.attempts.filter((other) => other !== attempt) }
  const isAnew = isDone(held, questions) || goingOn(others, held, attempt.paperId, attempt.paperType, questions)
  const known = isAnew ? [] : idsOf(questions).filter((id) => held.has(id))
  attempt.answers = new Map(known.map((id) => [id, held.get(id)!]))
  return attempt
}

/** The attempt at a point that can go on: it has all that holds of these questions. */
export function goingOn(practice: Practice, held: Held, pointId: number, type: number, questions: Question[]): Attempt | undefined {
  const attempt = latestAttempt(practice, pointId, type)
  const ids = idsOf(questions)
  const isCurrent = ids.some((id) => held.has(id)) && ids.every((id) => attempt?.answers.get(id) === held.get(id))
  return attempt && isCurrent && !isClosed(attempt) ? attempt : undefined
}
