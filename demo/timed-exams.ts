import { PAPER_TYPE } from '../src/services/answering/paper-types'
import { latestAttempt, type Attempt, type Wanted } from './attempts'
import { daysFromNow } from './dates'
import { findPaper, type Paper } from './papers'
import type { Practice } from './practice'
import { Refusal } from './topic'

/** Exams that the school sets for its learners, once for each, between two points in time. */

export const periodOf = ({ period }: Paper): [start: Date, end: Date] => [daysFromNow(...period![0]), daysFromNow(...period![1])]

/** Who has begun one goes on with it; nothing when the wanted attempt is of another kind, or is yet to begin. */
export function joinTimedExam(practice: Practice, { paperId, paperType }: Wanted): Attempt | undefined {
  if (paperType !== PAPER_TYPE.timed) return undefined
  const [start, end] = periodOf(findPaper(paperId)!)
  const own = latestAttempt(practice, paperId, paperType)
  if (own?.handIn) throw new Refusal(500, '您已参加过本场考试')
  if (Date.now() < start.getTime()) throw new Refusal(500, '考试还未开始')
  if (Date.now() > end.getTime()) throw new Refusal(500, '考试已结束')
  return own?.opened ? own : undefined
}
