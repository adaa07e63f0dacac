/*
 * Hands out questions and takes answers, for an attempt or one of the learner's own lists;
 * questions can also be read by paper. Both routes work on the practice of the signed-in member.
 * Reading picks a view in `viewAsked` and turns it into records. Saving to an attempt runs through
 * `keepAnswers` and then `held`, so the reply tells what is stored and not what was sent.
 */
import { RESULT } from '../../../src/services/question/questions'
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { list, number, text } from '../../fields'
import { ok, type Call, type Routes } from '../../topic'
import { answer, isClosed, keepAnswerTime, neededAttempt, questionsOf, tellable } from '../attempts'
import { readAnswers, type SentAnswer } from '../given-answers'
import { practiceOf } from '../own-practice'
import { neededPaper } from '../papers'
import type { Attempt, Practice } from '../practice'
import { findQuestion } from '../question-bank'
import { answerInList, needListType, questionsKnownTo } from '../question-lists'
import { recordsIn, viewAttempt, viewList, viewPaper, type View } from '../question-views'

/** How many questions one call may ask for. */
const MOST = 50

/**
 * The order of the checks is the precedence: answerId, then paperId, then a list. A call that
 * names neither id must pass `needListType`. Solutions in a list need lookAnalysis as the text
 * 'true'.
 */
function viewAsked({ data }: Call, member: Member, practice: Practice): View {
  if (text(data.answerId)) return viewAttempt(member, practice, neededAttempt(practice, data.answerId))
  if (text(data.paperId)) return viewPaper(member, practice, neededPaper(practice.papers, data.paperId))
  needListType(data.type)
  return viewList(practice, questionsKnownTo(practice), text(data.lookAnalysis) === 'true')
}

/** What holds of a question after an answer to it has arrived. */
function held(practice: Practice, attempt: Attempt, questionId: number) {
  const given = attempt.answers.get(questionId)
  const question = findQuestion(questionId)
  // Whether a part may be told is decided by its stem. While it is secret, right and wrong both
  // become `answered`, but an open question stays open.
  const isSecret = question && !tellable(practice, attempt)(question.stem ?? question)
  const result = given?.result ?? RESULT.open
  return { questionId, answer: given?.answer ?? [], result: result !== RESULT.open && isSecret ? RESULT.answered : result }
}

function keepAnswers(practice: Practice, attempt: Attempt, sent: SentAnswer[]): void {
  // Nothing is thrown for an attempt that is unopened or closed; the caller learns of it from
  // isClosed and the held answers.
  if (!attempt.opened || isClosed(attempt)) return
  // Who answers what was kept back from them would be given it with its solution.
  const asked = new Set(questionsOf(practice, attempt).filter(({ id }) => practice.seen.has(id)))
  for (const given of sent) {
    const question = findQuestion(given.questionId)
    // Unknown ids and questions with parts are passed over, and a part counts as asked when its
    // stem was.
    if (question && !question.parts && asked.has(question.stem ?? question)) answer(practice, attempt, question, given)
  }
}

/** Questions as they are asked for, and the answers to them: of an attempt, or of one of the learner's own lists. */
export const routes: Routes = {
  'GET /api-pro/exam/paper/getQuestions': (call) => {
    const member = needMember(call)
    const practice = practiceOf(member)
    return ok(recordsIn(viewAsked(call, member, practice), practice, list(call.data.ids).slice(0, MOST).map(Number)))
  },

  'POST /api-pro/exam/paper/saveAnswers': (call) => {
    const practice = practiceOf(needMember(call))
    const sent = readAnswers(call.data)
    if (!text(call.data.answerId)) {
      const type = needListType(call.data.type)
      return ok({ isClosed: 0, answers: sent.map((given) => answerInList(practice, type, given)) })
    }
    const attempt = neededAttempt(practice, call.data.answerId)
    keepAnswerTime(attempt, number(call.data.answerTime))
    keepAnswers(practice, attempt, sent)
    // Built from the ids sent, after the saving, so an answer that was not taken comes back as the
    // older one or as empty.
    return ok({ isClosed: isClosed(attempt) ? 1 : 0, answers: sent.map(({ questionId }) => held(practice, attempt, questionId)) })
  },
}
