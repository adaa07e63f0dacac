/*
 * Takes an attempt from its start through its question card and hand-in to its report. A start
 * without an id goes through wantedBy, which checks the request, and is then offered to the timed
 * exam, barrier, team contest and round joins before an ordinary start is made. The card and
 * hand-in routes find the attempt in the member's own practice, while a report may belong to
 * another member. Handing in needs an attempt that has been opened, and a report needs one that
 * has been handed in.
 */
import { isOfPoint, PAPER_TYPE } from '../../../src/services/question/paper-types'
import { findMember, needMember } from '../../account/access'
import { members, type Member } from '../../account/members'
import { flag, number, same, text } from '../../fields'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { contentOf, examTypeOf, handIn, isClosed, isExamOnly, keepAnswerTime, neededAttempt, start, timeLimit, timeUsed, type Wanted } from '../attempts'
import { joinBarrier } from '../barriers'
import { joinRound, takeOver } from '../held-answers'
import { practiceOf } from '../own-practice'
import { canUse, isOfPackage, neededPaper, type Paper } from '../papers'
import type { Attempt, Practice } from '../practice'
import { findPoint, findQuestion } from '../question-bank'
import { cardOf, viewAttempt, viewPaper, type View } from '../question-views'
import { reportOf } from '../reports'
import { joinTeamContest } from '../team-contests'
import { joinTimedExam } from '../timed-exams'

/** What a start asks for. What it says of names, numbers and scores is the service's own to know. */
function wantedBy({ data }: Call, member: Member, practice: Practice): Wanted {
  const asked = number(data.paperType)
  // The type sent along decides whether paperId names a knowledge point or a paper. A point
  // carries no paperType, so the checks for papers below pass it by.
  const about = isOfPoint(asked) ? findPoint(number(data.paperId)) : neededPaper(practice.papers, data.paperId)
  if (!about) throw new Refusal(404, '知识点不存在')
  const fromPackage = isOfPackage(member, about.subjectId, data.majorId)
  // For a paper its own type wins over the one sent, so a mislabelled request still starts it
  // under the paper's rules.
  const paperType = 'paperType' in about ? about.paperType : asked
  // Having the paper through a package is enough; canUse decides when it did not come that way.
  if ('paperType' in about && !fromPackage && !canUse(member, about)) throw new Refusal(403, '您还不能使用这份试卷')
  const examType = examTypeOf(paperType, number(data.examType))
  // Tested on the result of examTypeOf, not on the number sent: a course paper without a resulting
  // exam type is refused.
  if ('paperType' in about && about.courseId && !examType) throw new Refusal(403, '这份试卷只用于考试，不能练习')
  return {
    paperId: about.id,
    paperType,
    examType,
    isOriginal: same(data.filterType, 1),
    fromPackage,
  }
}

/** The newest answer, to go on from there. */
const lastAnswered = ({ answers }: Attempt): number | undefined => {
  // Sorts downwards by at, and by time where at is equal: of two answers with at 5 and times 3 and
  // 7, the one with 7 comes first. Without answers last is undefined, and so is the result.
  const [last] = [...answers].toSorted(([, one], [, other]) => other.at - one.at || other.time - one.time)
  const question = last && findQuestion(last[0])
  // A question that hangs under a stem is reached through that stem, so the stem's id is returned.
  return question && (question.stem ?? question).id
}

/** Of an exam nobody learns which questions it asks before they sit it. */
function cardFor(view: View, practice: Practice, paper?: Paper, opening?: number) {
  // The card is built before the check, so opened is read as it stands after cardOf has run. A
  // view without an attempt counts as not opened.
  const card = cardOf(view, practice, opening)
  if (paper && isExamOnly(paper) && !view.attempt?.opened) throw new Refusal(403, '您还不能参加这场考试')
  return card
}

function attemptCard(call: Call, member: Member, practice: Practice) {
  const { answerId, lookAnalysis, questionId } = call.data
  const attempt = neededAttempt(practice, answerId)
  const { name, paper } = contentOf(practice, attempt)
  // A question asked for by id comes first. Looking at the analysis sets no resuming point, and
  // otherwise the card opens at the last answered question. An id of 0 counts as none.
  const opening = number(questionId) || (flag(lookAnalysis) ? undefined : lastAnswered(attempt))
  const card = cardFor(viewAttempt(member, practice, attempt), practice, paper, opening)
  return {
    answerId: attempt.answerId,
    paperName: name,
    isClosed: isClosed(attempt) ? 1 : 0,
    examTime: timeLimit(practice, attempt),
    answerTime: timeUsed(practice, attempt),
    ...card,
  }
}

/**
 * The card of a paper without an attempt: it reads as closed with both times at 0, and an
 * exam-only paper is refused in cardFor.
 */
function paperCard(call: Call, member: Member, practice: Practice) {
  const paper = neededPaper(practice.papers, call.data.paperKnowId)
  return {
    paperName: paper.name,
    isClosed: 1,
    examTime: 0,
    answerTime: 0,
    ...cardFor(viewPaper(member, practice, paper), practice, paper, number(call.data.questionId)),
  }
}

/** The attempt of a report, and whether it is the caller's own. */
function reported(call: Call): { practice: Practice; attempt: Attempt; isOwner: boolean } {
  const reader = findMember(call)
  // The reader is searched first, so their own attempt is found before anyone else's. Meeting the
  // reader again among the members does no harm, as the same attempt gives the same outcome.
  for (const member of reader ? [reader, ...members(call).values()] : members(call).values()) {
    const practice = practiceOf(member)
    const attempt = practice.attempts.find(({ answerId }) => same(answerId, call.params.answerId))
    if (!attempt) continue
    const isOwner = member === reader
    // A contest offers its report in place of a way back to its questions.
    if (isOwner && attempt.paperType === PAPER_TYPE.contest && attempt.opened && !attempt.handIn) handIn(practice, attempt)
    // Read after the possible hand-in above, so a contest closed just now already has its report.
    // An attempt still open is passed over and ends in the same 404 as an unknown id.
    if (attempt.handIn) return { practice, attempt, isOwner }
  }
  throw new Refusal(404, '报告不存在')
}

/** Attempts at papers and knowledge points, from their start to their report. */
export const routes: Routes = {
  'POST /api-pro/exam/paper/startAnswer': (call) => {
    // A request with an id starts nothing new: it marks that attempt as received and gives its id
    // back. For a barrier this is the moment a revive card is spent.
    const member = needMember(call)
    const practice = practiceOf(member)
    // The answering page tells how many questions it has loaded; the service knows.
    if (text(call.data.id)) return ok(Object.assign(neededAttempt(practice, call.data.id), { isReceived: true }).answerId)
    const wanted = wantedBy(call, member, practice)
    // The joins are tried in this order and the first attempt returned ends the search. When none
    // takes the request, an ordinary attempt is started and passed through takeOver.
    const joined =
      joinTimedExam(practice, wanted, call.data.timingId) ??
      joinBarrier(member, practice, wanted) ??
      joinTeamContest(call, member, practice, wanted) ??
      joinRound(practice, wanted)
    return ok((joined ?? takeOver(practice, start(practice, wanted))).answerId)
  },

  'GET /api-pro/exam/paper/getAnswerCard': (call) => {
    const member = needMember(call)
    const practice = practiceOf(member)
    return ok(text(call.data.answerId) ? attemptCard(call, member, practice) : paperCard(call, member, practice))
  },

  'POST /api-pro/exam/paper/paperSubmit': (call) => {
    const practice = practiceOf(needMember(call))
    const attempt = neededAttempt(practice, call.data.answerId)
    // Checked before anything is written, so a refused hand-in leaves the answer time as it was.
    if (!attempt.opened) throw new Refusal(403, '答题还未开始')
    // The time goes in first, so that the attempt already holds it when it is handed in.
    keepAnswerTime(attempt, number(call.data.answerTime))
    handIn(practice, attempt)
    return ok()
  },

  'GET /api-pro/exam/paper/getReport/:answerId': (call) => {
    const { practice, attempt, isOwner } = reported(call)
    return ok(reportOf(practice, attempt, isOwner))
  },
}
