import { RESULT } from '../../src/services/question/questions'
import { same, text } from '../fields'
import { findMajor, majorOfSubject } from '../school/catalogue'
import { Refusal, type Fields } from '../topic'
import { learn, secretsOf } from './attempts'
import type { SentAnswer } from './given-answers'
import { judgeAnswer, keepLatest, resultOf, type Practice } from './practice'
import { findQuestion, type Point, type Question } from './question-bank'

/** The learner's own lists: wrong questions, those that they have got right since, and favourites. */

const lists = {
  error: ({ mistakes }: Practice) => [...mistakes].filter(([, { isOpen }]) => isOpen).map(([id, { time }]) => ({ id, time })),
  myAllError: ({ mistakes }: Practice) => [...mistakes].filter(([, { isOpen }]) => !isOpen).map(([id, { time }]) => ({ id, time })),
  star: ({ stars }: Practice) => [...stars].filter(([, time]) => time).map(([id, time]) => ({ id, time })),
}

export type ListType = keyof typeof lists

export function needListType(type: unknown): ListType {
  const name = text(type)
  if (!Object.hasOwn(lists, name)) throw new Refusal(400, '参数校验失败')
  return name as ListType
}

export function isUnder(point: Point | undefined, id: unknown): boolean {
  return point !== undefined && (same(point.id, id) || isUnder(point.parent, id))
}

export interface Listed {
  question: Question
  /** When it came onto the list, in ms. */
  time: number
}

/** The newest first, of a major, a subject, a type of question, a knowledge point. */
export function listed(practice: Practice, type: ListType, { majorId, specialtyId, subjectId, questionType, knowledgeId }: Fields): Listed[] {
  const major = text(majorId) || text(specialtyId)
  return lists[type](practice)
    .toSorted((one, other) => other.time - one.time)
    .map(({ id, time }) => ({ question: findQuestion(id)!, time }))
    .filter(({ question }) => (text(subjectId) ? same(question.subjectId, subjectId) : !major || majorOfSubject(question.subjectId) === findMajor(major)))
    .filter(({ question }) => !Number(text(questionType)) || same(question.type, questionType))
    .filter(({ question }) => !text(knowledgeId) || isUnder(question.point, knowledgeId))
}

/** Whatever has once been on a list: a question may leave it while its page is open. */
export const questionsKnownTo = ({ mistakes, stars }: Practice): Question[] =>
  [...new Set([...mistakes.keys(), ...stars.keys()])].map((id) => findQuestion(id)!)

/** Each opening of a list begins anew, and each answer counts, but not when it arrives again. */
export function answerInList(practice: Practice, type: ListType, { questionId, answer, result, time, mark }: SentAnswer) {
  const { latest, counted, opened } = practice
  const question = findQuestion(questionId)
  const whole = question?.stem ?? question
  if (!question || !whole || !questionsKnownTo(practice).includes(whole)) return { questionId, answer: [], result: RESULT.open }
  const judged = judgeAnswer(question, answer, result)
  const key = `${questionId} ${mark}`
  if (judged !== RESULT.open && !counted.has(key)) {
    counted.add(key)
    keepLatest(practice, questionId, { answer, result: judged, time, at: Date.now(), isOwnVerdict: Boolean(result) })
    const results = (id: number): number | undefined => {
      if (id === questionId) return judged
      const given = latest.get(id)
      return given && given.at >= (opened.get(type) ?? 0) ? given.result : undefined
    }
    const ofWhole = resultOf(whole, results)
    if (ofWhole !== RESULT.open) learn(practice, whole, ofWhole, time)
  }
  return { questionId, answer, result: secretsOf(practice).has(whole) ? RESULT.answered : judged }
}

export const openList = ({ opened }: Practice, type: ListType): void => void opened.set(type, Date.now())
