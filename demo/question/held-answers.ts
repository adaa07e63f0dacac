import { isOfPoint } from '../../src/services/question/paper-types'
import { RESULT } from '../../src/services/question/questions'
import { isBegun, isClosed, latestAttempt, questionsOf, type Attempt } from './attempts'
import { resultOf, type Given, type Practice } from './practice'
import type { Question } from './question-bank'

/** By question. */
export type Held = Map<number, Given>

const idsOf = (questions: Question[]): number[] => questions.flatMap(({ id, parts }) => parts?.map((part) => part.id) ?? [id])

/**
 * What holds of a learner's answers in the knowledge tree. A question is the same one in its point and in the section above,
 * so it doesn't matter with which of them it was answered. An attempt begins with what holds, or with nothing when all was
 * done: from its first new answer on it stands for what was before it.
 */
export function heldAnswers(practice: Practice, type: number): Held {
  const held: Held = new Map()
  for (const attempt of practice.attempts) {
    if (attempt.paperType !== type || !isBegun(attempt)) continue
    for (const id of idsOf(questionsOf(practice, attempt))) if ((held.get(id)?.at ?? Infinity) <= attempt.begun) held.delete(id)
    for (const [id, given] of attempt.answers) if ((held.get(id)?.at ?? 0) <= given.at) held.set(id, given)
  }
  return held
}

/** Lets an attempt at a point or a section begin where the learner stands, unless they leave one behind that could go on. */
export function takeOver(practice: Practice, attempt: Attempt): Attempt {
  if (!isOfPoint(attempt.paperType) || attempt.opened) return attempt
  const held = heldAnswers(practice, attempt.paperType)
  const questions = questionsOf(practice, attempt)
  const isDone = questions.every((question) => resultOf(question, (id) => held.get(id)?.result) !== RESULT.open)
  const others = { ...practice, attempts: practice.attempts.filter((other) => other !== attempt) }
  const isAnew = isDone || goingOn(others, held, attempt.paperId, attempt.paperType, questions)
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
