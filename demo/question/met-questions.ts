import type { Member } from '../account/members'
import { number } from '../fields'
import { Refusal } from '../topic'
import { practiceOf } from './own-practice'
import { papersOf } from './papers'
import { findQuestion, type Question } from './question-bank'
import { questionsKnownTo } from './question-lists'
import { viewAttempt, viewPaper } from './question-views'

/** Whether a member has come across a question: in one of their lists or attempts, or in a paper that they may look at. */
function hasMet(member: Member, question: Question): boolean {
  const practice = practiceOf(member)
  if (questionsKnownTo(practice).includes(question)) return true
  const views = [
    ...practice.attempts.map((attempt) => viewAttempt(member, practice, attempt)),
    ...papersOf(question.subjectId).map((paper) => viewPaper(member, practice, paper)),
  ]
  return views.some(({ questions, isOpenTo }) => {
    const place = questions.indexOf(question)
    return place >= 0 && isOpenTo(question, place)
  })
}

/** A single question that a member names; of one that stands below a stem, the whole. */
export function metQuestion(member: Member, id: unknown): Question {
  const found = findQuestion(number(id))
  const question = found?.stem ?? found
  if (!question || !hasMet(member, question)) throw new Refusal(404, '试题不存在')
  return question
}
