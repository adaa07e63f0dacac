/*
 * Maps the type of a handed-in paper to the page that shows its outcome and the query that page is
 * opened with.
 */
import type { PageAddress } from '@/runtime'
import { PAPER_TYPE } from './paper-types'
import type { AnsweringQuery } from './query'

/** Where an attempt that has been handed in leads. */
export function resultPage(query: Partial<AnsweringQuery>): { to: PageAddress; query: Record<string, string | undefined> } {
  const { answerId: logId, examType, paperType, isFromCourseInfo, arcadeDetailsId, battierId, timingId } = query
  // `Number` lets a type given as text match the numeric constants. A missing one becomes NaN,
  // matches no case and so leads to the general report.
  switch (Number(paperType)) {
    case PAPER_TYPE.barrier:
      return { to: '/packages/exam/competition/result/result', query: { logId, examType: 'test', arcadeDetailsId, battierId } }
    case PAPER_TYPE.timed:
      return { to: '/packages/exam/examRankingInfo/examRankingInfo', query: { timingId } }
    case PAPER_TYPE.assessment:
      return { to: '/packages/exam/evaluating/report/report', query: { logId } }
    default:
      return { to: '/packages/exam/report/report', query: { logId, examType, paperType, isFromCourseInfo } }
  }
}
