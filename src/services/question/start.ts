import type { Params } from '@/calls'
import type { Target } from '@/page'
import { navigation, type Page } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { waitingFor } from './kept-answers'
import { isOfPoint, PAPER_TYPE } from './paper-types'
import { paperApi, type LastAttempt, type PaperInfo } from './papers'
import type { AnsweringQuery } from './query'

/** Begins an attempt, while the page for its questions is on its way. Answers its id. */
export function startAttempt(fields: Params): Promise<Id> {
  void navigation.fetch('/packages/exam/begin/examBegin')
  return paperApi.newExam({ memberId: useSession().uid, ...fields })
}

export type StartedPaper = Pick<PaperInfo, 'id' | 'name' | 'paperType' | 'subjectId' | 'questionCount' | 'score'>

/** `examType`: 1 is an exam. The rest is what only this launcher tells of it. */
type Started = Params & { examType: number }

/** The same for a whole paper, without opening it. */
export const startPaper = (paper: StartedPaper, own: Started): Promise<Id> =>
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

/** Some kinds are answered at another address from so many questions on. Both are the same page. */
const LARGE = 301
const WITH_LARGE: number[] = [PAPER_TYPE.chapterPast, PAPER_TYPE.frequentErrors, PAPER_TYPE.sequential, PAPER_TYPE.condensed, PAPER_TYPE.random]

type OwnQuery = Partial<Record<keyof AnsweringQuery, unknown>>

/** Where an attempt is answered, from its start or from where it was left. */
export function answeringPage({ answerId, paperId, paperType, examType, questionNum = 0 }: Begun, own: OwnQuery = {}): Target {
  const query = isOfPoint(paperType)
    ? { examType: paperType === PAPER_TYPE.chapter ? 'chapter' : 'chapterTrue', knowledgeId: paperId, answerId }
    : { examType: examType === 1 ? 'exam' : 'test', paperKnowId: paperId, answerId, paperType }
  const isLarge = questionNum >= LARGE && WITH_LARGE.includes(paperType)
  const to = isLarge ? '/packages/exam/begin/examBeginMax' : '/packages/exam/begin/examBegin'
  return { to: paperType === PAPER_TYPE.assessment ? '/packages/exam/evaluating/exam/examBegin' : to, query: { ...query, ...own } }
}

/** Whether there is something to go on with. The last answers may still wait on this phone. */
export const isUnfinished = ({ id: answerId, isEnd, answerNum }: LastAttempt): boolean =>
  isEnd !== 1 && (answerNum > 0 || waitingFor({ answerId }).answers.length > 0)

/** Opens it by `page.open`, or by `page.replace` where nothing is to lead back to the page that it was begun on. */
export function openAttempt(open: Page['open'], begun: Begun, own?: OwnQuery): Promise<boolean> {
  const { to, query } = answeringPage(begun, own)
  return open(to, query)
}

/** Begins a whole paper and opens its questions. `started` is what this launcher tells the service, `own` what it tells the page. */
export async function beginPaper(open: Page['open'], paper: StartedPaper, started: Started, own?: OwnQuery): Promise<Id> {
  const answerId = await startPaper(paper, started)
  const { id: paperId, paperType, questionCount: questionNum } = paper
  await openAttempt(open, { answerId, paperId, paperType, questionNum, examType: started.examType }, own)
  return answerId
}
