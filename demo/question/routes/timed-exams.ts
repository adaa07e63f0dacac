/*
 * Lists a subject's timed papers with the member's own state in them, and shows the ranking of one
 * among their schoolmates. Both routes take the state from `timingOf` and the member's practice.
 */
import { needMember } from '../../account/access'
import { number } from '../../fields'
import { schoolmates } from '../../learning/schoolmates'
import { ok, Refusal, type Routes } from '../../topic'
import { practiceOf } from '../own-practice'
import { questionsIn, scoreOf } from '../papers'
import { passScore } from '../reports'
import { findTimedPaper, rankingOf, timedPapersOf, timingOf } from '../timed-exams'

/** Exams that the school sets, and how all learners have done. */
export const routes: Routes = {
  'GET /api-pro/exam/timing/getTimingList': (call) => {
    const practice = practiceOf(needMember(call))
    return ok(timedPapersOf(number(call.data.subjectId)).map((paper) => timingOf(paper, practice)))
  },

  'GET /api-pro/exam/timing/getRanking/:timingId': (call) => {
    const member = needMember(call)
    const paper = findTimedPaper(number(call.params.timingId))
    // An unknown id is refused here, since the steps below need a paper.
    if (!paper) throw new Refusal(404, '考试不存在')
    // Full score and pass score are worked out from the same questions, so they fit together.
    const questions = questionsIn(paper)
    // The ranking is spread in last, so a key of the same name in it would replace one above.
    return ok({
      timing: timingOf(paper, practiceOf(member)),
      paperScore: scoreOf(questions),
      passScore: passScore(questions),
      ...rankingOf(paper, schoolmates(call), member.userId),
    })
  },
}
