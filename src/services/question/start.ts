import type { Params } from '@/calls/request'
import type { Target } from '@/page/links'
import { navigation } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { isOfPoint, PAPER_TYPE } from './paper-types'
import { paperApi, type PaperInfo } from './papers'
import type { AnsweringQuery } from './query'

/** Begins an attempt, while the page for its questions is on its way. Answers its id, or nothing after a refusal, which the learner has read. */
export async function startAttempt(fields: Params): Promise<Id | undefined> {
  void navigation.fetch('/packages/exam/begin/examBegin')
  const { code, data } = await paperApi.newExam({ memberId: useSession().uid, ...fields }, { noLoading: true })
  return code === 200 ? data : undefined
}

export type StartedPaper = Pick<PaperInfo, 'id' | 'name' | 'paperType' | 'subjectId' | 'questionCount' | 'score'>

/** The same for a whole paper. `own`: what this launcher adds. */
export const startPaper = (paper: StartedPaper, own: Params & { examType: number }): Promise<Id | undefined> =>
  startAttempt({
    paperId: paper.id,
    paperType: paper.paperType,
    paperName: paper.name,
    subjectId: paper.subjectId,
    questionNum: paper.questionCount,
    paperScore: paper.score,
    isEnd: 0,
    isOver: 0,
    rightNum: 0,
    partNum: 0,
    errorNum: 0,
    answerScore: 0,
    answerTime: 0,
    ...own,
  })

interface Begun {
  answerId: Id
  paperId: Id
  paperType: number
  /** 1: an exam. */
  examType?: number
  questionNum?: number
}

/** Up to so many questions a paper is answered at the one address, larger ones at the other. Both are the same page. */
const ORDINARY = 300

/** Where an attempt is answered, from its start or from where it was left. */
export function answeringPage({ answerId, paperId, paperType, examType, questionNum = 0 }: Begun, own: Partial<Record<keyof AnsweringQuery, unknown>> = {}): Target {
  const query = isOfPoint(paperType)
    ? { examType: paperType === PAPER_TYPE.chapter ? 'chapter' : 'chapterTrue', knowledgeId: paperId, answerId }
    : { examType: examType === 1 ? 'exam' : 'test', paperKnowId: paperId, answerId, paperType }
  const isLarge = questionNum > ORDINARY && paperType !== PAPER_TYPE.chapter
  const to = isLarge ? '/packages/exam/begin/examBeginMax' : '/packages/exam/begin/examBegin'
  return { to: paperType === PAPER_TYPE.assessment ? '/packages/exam/evaluating/exam/examBegin' : to, query: { ...query, ...own } }
}
