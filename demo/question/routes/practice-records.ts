import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { needMember } from '../../account/access'
import { same, text } from '../../fields'
import { findMajor } from '../../school/catalogue'
import { page, type Routes } from '../../topic'
import { contentOf, isBegun, isClocked, lastUsed, latestAttempt } from '../attempts'
import { practiceOf } from '../own-practice'
import type { Attempt, Practice } from '../practice'
import { recordOf } from '../reports'

const { mock, past, prediction, sequential, assembled } = PAPER_TYPE

/** Of a paper that can be cleared, a newer start has put an unfinished attempt aside. */
const isCleared = (practice: Practice, attempt: Attempt): boolean =>
  !attempt.handIn &&
  [mock, past, prediction, sequential].some((type) => type === attempt.paperType) &&
  latestAttempt(practice, attempt.paperId, attempt.paperType) !== attempt

/** An assembled paper has cost its learner a use, so it can be found before anything is answered: by its newest attempt. */
const isWaiting = (practice: Practice, attempt: Attempt): boolean =>
  attempt.paperType === assembled &&
  latestAttempt(practice, attempt.paperId, assembled) === attempt &&
  !practice.attempts.some((other) => other.paperId === attempt.paperId && isBegun(other))

/** The attempts that have become a record. Those on the service's clock do so at their end. */
const recordedAttempts = (practice: Practice): Attempt[] =>
  practice.attempts.filter(
    (attempt) => isWaiting(practice, attempt) || ((isClocked(attempt.paperType) ? attempt.handIn : isBegun(attempt)) && !isCleared(practice, attempt)),
  )

/** What a learner has practised, the newest first. */
export const routes: Routes = {
  'GET /api-pro/exam/user/getExamHis': (call) => {
    const practice = practiceOf(needMember(call))
    const { subjectId, majorId, paperType, isEnd } = call.data
    const rows = recordedAttempts(practice)
      .filter((attempt) => !text(subjectId) || same(contentOf(practice, attempt).subjectId, subjectId))
      .toSorted((one, other) => lastUsed(other) - lastUsed(one))
      .map((attempt) => recordOf(practice, attempt))
      .filter((row) => !text(majorId) || findMajor(row.majorId) === findMajor(majorId))
      .filter((row) => !text(paperType) || same(row.paperType, paperType))
      .filter((row) => !text(isEnd) || same(row.isEnd, isEnd))
    return page(call, rows)
  },
}
