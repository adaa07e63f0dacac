import { useAnswer, type Call, type Target } from '@/page'
import { navigation, usePage, type ShareCard } from '@/runtime'
import { pageCard } from '@/services/school/share-link'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { ANSWERS_SAVED, sendAnswers, waitingFor } from './kept-answers'
import { PASS_SHARE } from './paper-rules'
import { PAPER_TYPE } from './paper-types'
import { paperApi, type ExamReport } from './papers'

interface ReportQuery {
  logId: string
  examType: string
  paperType: string
  isFromCourseInfo: string
}

/** In place of figures that would tell solutions of an exam under way. */
export const HELD_BACK = '考试结束后可查看成绩'

/** How many per cent are right, of all questions. */
export const accuracyOf = ({ answerNum, rightNum, totalNum }: Pick<ExamReport, 'answerNum' | 'rightNum' | 'totalNum'>): number =>
  answerNum ? Math.round((rightNum / (totalNum || 1)) * 100) : 0

export const isPassed = ({ answerScore, paperScore, passScore }: Pick<ExamReport, 'answerScore' | 'paperScore' | 'passScore'>): boolean =>
  Number(answerScore) >= (Number(passScore) || Number(paperScore) * PASS_SHARE)

/** The questions of an attempt with their solutions, from one of them on. */
export function reviewOf(
  { answerId, paperId, paperType }: Pick<ExamReport, 'answerId' | 'paperId' | 'paperType'>,
  isFromCourseInfo?: string,
  questionId?: Id,
): Target {
  const of =
    paperType === PAPER_TYPE.chapter
      ? { examType: 'knowLookAnalysis', knowledgeId: paperId }
      : paperType === PAPER_TYPE.chapterPast
        ? { examType: 'chapterTrue', knowledgeId: paperId }
        : { examType: 'test', paperKnowId: paperId }
  return {
    to: paperType === PAPER_TYPE.assessment ? '/packages/exam/evaluating/exam/examBegin' : '/packages/exam/begin/examBegin',
    query: { ...of, answerId, lookAnalysis: 'true', paperType, isFromCourseInfo, questionId },
  }
}

/** A report for others: it shows them its figures and nothing that is the learner's own. */
const reportCard = (paperName: string, logId: Id): ShareCard =>
  pageCard(paperName, '/packages/exam/report/report', { userId: useSession().uid, logId, examType: 'test' })

const CHAPTERS = '/packages/exam/chapter/chapter'

function isWaiting(answerId: Id): boolean {
  const { answers, isHandedIn } = waitingFor({ answerId })
  return answers.length > 0 || isHandedIn
}

/** What still waits on this phone for an attempt goes out before anything is asked about it. Returns whether all has gone. */
export async function sendWaiting(answerId: Id): Promise<boolean> {
  if (isWaiting(answerId)) await sendAnswers()
  return !isWaiting(answerId)
}

/** The report that a page was opened with. */
export function useReport() {
  const page = usePage<ReportQuery>()
  const { logId = '', examType, paperType, isFromCourseInfo } = page.query

  const ask: Call<ExamReport | null> = async (params, flags) => {
    const isSent = await sendWaiting(logId)
    // The report of a contest ends it: what came later wouldn't count.
    if (!isSent && Number(paperType) === PAPER_TYPE.contest) throw '答案还没有交上，请稍后再试'
    return paperApi.getReport(params, flags)
  }
  const report = useAnswer(ask, () => (logId ? { answerId: logId } : undefined), { closes: true, renewedBy: [ANSWERS_SAVED] })
  page.onShare(() => reportCard(report.data?.paperName ?? '', logId))

  return {
    report,
    isFromCourseInfo,
    /** Chapter practice walks on from here to the next knowledge point. */
    hasNext: examType === 'chapter' && navigation.beneath() === CHAPTERS,
    isOwn: (): boolean => !sameId(report.data?.paperId, undefined),
  }
}
