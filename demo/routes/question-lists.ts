/*
 * Shows a learner's question lists as an answer card and keeps the starred questions. Everything
 * hangs on the practice record of the member, in which a star is a time stored under the
 * question's id.
 */
import { needMember } from '../access'
import { flag, number, text } from '../fields'
import { practiceOf } from '../practised'
import { findQuestion, inOrder, type Question } from '../question-bank'
import { listed, needListType, openList } from '../question-lists'
import { cardOf, viewList } from '../question-views'
import { ok, Refusal, type Fields, type Routes } from '../topic'

function neededQuestion({ questionId }: Fields): Question {
  const question = findQuestion(number(questionId))
  if (!question) throw new Refusal(404, '试题不存在')
  // A part of a larger question stands for its stem, so starring any part stars the whole.
  return question.stem ?? question
}

/** The error book, favourites, and what learners say of a question. */
export const routes: Routes = {
  'GET /api-pro/exam/user/getMyQuestionCard': (call) => {
    const practice = practiceOf(needMember(call))
    const type = needListType(call.data.type)
    const isReview = flag(call.data.lookAnalysis)
    // A review skips this step; otherwise it comes before the list is read.
    if (!isReview) openList(practice, type)
    const questions = inOrder(listed(practice, type, call.data).map(({ question }) => question))
    return ok({ paperName: '', isClosed: 0, examTime: 0, answerTime: 0, ...cardOf(viewList(practice, questions, isReview), practice, number(call.data.questionId)) })
  },

  'POST /api-pro/exam/user/editStar': (call) => {
    const { stars } = practiceOf(needMember(call))
    const { id } = neededQuestion(call.data)
    const isStar = number(call.data.isStar) === 1
    // A repeated request changes nothing, so the time of the first starring stays. Taking a star
    // away leaves the id in place with 0, which reads as not starred.
    if (isStar !== Boolean(stars.get(id))) stars.set(id, isStar ? Date.now() : 0)
    return ok()
  },

  'POST /api-pro/exam/user/questionError': (call) => {
    needMember(call)
    neededQuestion(call.data)
    if (!text(call.data.content).trim()) throw new Refusal(500, '请输入纠错内容')
    return ok()
  },
}
