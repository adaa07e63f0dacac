import { asMember, change, endpoint, type Endpoint, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'
import { questionReads, type CardGroup, type QuestionInfo } from './questions'

/** What the answering page begins with. */
export interface AnswerCard {
  answerId?: Id
  paperName: string
  /** 1: no more answers are taken. */
  isClosed: number
  /** Minutes; 0 for none. */
  examTime: number
  /** Seconds used. */
  answerTime: number
  /** Where to open. */
  questionId?: Id
  /** The first ones from there. */
  questions: QuestionInfo[]
  items: CardGroup[]
}

export interface ExamReport {
  answerId: Id
  paperId: Id
  paperName: string
  paperType: number
  /** 0 practice, 1 exam. */
  examType: number
  /** Of the hand-in. */
  createTime: string
  /** In seconds. */
  answerTime: number
  answerScore: number
  paperScore: number
  passScore?: number
  totalNum: number
  answerNum: number
  rightNum: number
  partNum: number
  errorNum: number
  notNum: number
  /** 1: how it went is told when the exam is over that asks the same questions at the moment. */
  isHeldBack?: number
  items: CardGroup[]
  /** Of a smart assessment. */
  knowledges?: { knowledgeName: string; totalNum: number; rightNum: number }[]
}

/** One attempt in the practice records. */
export interface ExamRecord {
  answerId: Id
  paperId: Id
  paperName: string
  paperType: number
  examType: number
  subjectId: Id
  majorId: Id
  isOriginal?: string
  createTime: string
  questionNum: number
  answerNum: number
  rightNum: number
  answerScore: number
  paperScore: number
  /** 1: handed in. */
  isEnd: number
  /** As in its report. */
  isHeldBack?: number
}

/** An exam that the school sets for its learners, once for each. */
export interface TimingExam {
  timingId: Id
  paperId: Id
  name: string
  startTime: string
  endTime: string
  /** Minutes. */
  limitTime: number
  /** The learner's own attempt. */
  answerId?: Id
  isEnd?: number
}

/** A place in the ranking of a timed exam. */
export interface TimingPlace {
  ranking: number
  nickName: string
  avatar: string
  answerScore: number
  /** In seconds. */
  answerTime: number
}

export interface TimingRanking {
  timing: TimingExam
  paperScore: number
  passScore: number
  /** The learner's own, once they have handed in. */
  own: TimingPlace | null
  /** All, the own one too. */
  rows: TimingPlace[]
}

export interface PaperInfo {
  id: Id
  name: string
  paperType: number
  year?: string
  subjectId: Id
  questionCount: number
  score: number
  passScore?: number
  /** Minutes. */
  suggestTime: number
  /** "1": a genuine past paper. */
  isOriginal?: string
  peopleNum: number
  titleItems: { name: string; remark?: string }[]
  canUse: boolean
  /** 2: opened by a membership; else by a purchase. */
  isFree?: number
  /** One for each earlier attempt of this learner, unfinished ones included. */
  history: object[]
  timing?: TimingExam
}

/** A paper in a list. */
export interface PaperRow extends Pick<PaperInfo, 'id' | 'name' | 'peopleNum' | 'questionCount' | 'canUse' | 'isFree'> {
  /** 1: practised last. */
  isLast?: number
  /** The latest attempt, and whether it was handed in. */
  answerId?: Id
  isEnd?: number
}

/** The learner's latest attempt at a paper. */
export interface LastAttempt {
  id: Id
  isEnd: number
  examType: number
  answerNum: number
}

/** An answer as the service is told of it. */
export interface GivenAnswer {
  questionId: Id
  answer: string[]
  /** What the learner says of a text in practice. */
  result?: number
  /** When it was given, in ms. */
  time: number
  /** Who gave it, and the how manieth of theirs it is: "k3x9-12". */
  sequence: string
}

/** What holds after it. */
export interface SavedAnswers {
  isClosed: number
  answers: { questionId: Id; answer: string[]; result: number }[]
}

const cells: Reads<CardGroup> = { questionItems: [{ result: 'number' }] }
const record: Reads<ExamRecord> = {
  paperType: 'number',
  examType: 'number',
  questionNum: 'number',
  answerNum: 'number',
  rightNum: 'number',
  isEnd: 'number',
  isHeldBack: 'number',
}
const paper: Reads<PaperInfo> = {
  paperType: 'number',
  questionCount: 'number',
  isOriginal: 'text',
  isFree: 'number',
  titleItems: 'list',
  history: 'list',
  timing: { isEnd: 'number' },
}
export const paperRow: Reads<PaperRow> = { isFree: 'number', isLast: 'number', isEnd: 'number' }
/** Whoever lacks its list of questions doesn't know whether there are any. */
const card: Endpoint<AnswerCard> = {
  reads: { isClosed: 'number', examTime: 'number', answerTime: 'number', questions: [questionReads], items: [cells] },
  needed: 'items',
}
const report: Reads<ExamReport> = {
  paperType: 'number',
  examType: 'number',
  answerTime: 'number',
  totalNum: 'number',
  answerNum: 'number',
  rightNum: 'number',
  isHeldBack: 'number',
  items: [cells],
  knowledges: [{ totalNum: 'number', rightNum: 'number' }],
}

export const paperApi = {
  getPaperInfo: asMember(
    endpoint<PaperInfo>('GET', '/api-pro/exam/paper/getPaperInfo/:id', { reads: paper, needed: true }),
    ({ data }) => data?.canUse === false,
  ),
  /** Nothing when there is none. */
  getLastExamHis: endpoint<LastAttempt | null>('GET', '/api-pro/exam/paper/getLastExamHis/:paperId/:paperType', {
    reads: { isEnd: 'number', examType: 'number', answerNum: 'number' },
  }),
  getReport: endpoint<ExamReport | null>('GET', '/api-pro/exam/paper/getReport/:answerId', { reads: report }),
  /** Begins an attempt, and answers its id. One that was begun without its learner stays empty. */
  newExam: change<Id>('POST', '/api-pro/exam/paper/startAnswer', { needed: true, repeats: true }),
  /** Code 404 once the attempt isn't this member's. So for all that follow. */
  getAnswerCard: endpoint<AnswerCard>('GET', '/api-pro/exam/paper/getAnswerCard', card),
  /** Blank; with `lookAnalysis` "true" it holds the newest answers, and so does `getQuestions` for a list. */
  getMyQuestionCard: endpoint<AnswerCard>('GET', '/api-pro/exam/user/getMyQuestionCard', card),
  /** Those that the member may not have are missing, here and on the card: null where they may have none. */
  getQuestions: endpoint<QuestionInfo[] | null | undefined>('GET', '/api-pro/exam/paper/getQuestions', { reads: questionReads }),
  saveAnswers: endpoint<SavedAnswers>('POST', '/api-pro/exam/paper/saveAnswers', {
    reads: { isClosed: 'number', answers: [{ result: 'number', answer: 'texts' }] },
    needed: true,
  }),
  paperSubmit: endpoint('POST', '/api-pro/exam/paper/paperSubmit'),
  getExamHis: endpoint<ExamRecord[]>('GET', '/api-pro/exam/user/getExamHis', { reads: record }),
  getPaperList: endpoint<PaperRow[]>('GET', '/api-pro/exam/paper/getPaperList', { reads: paperRow }),
  /** What a locked paper comes with; some are sold nowhere. */
  getExamGoods: endpoint<{ courseId?: Id; goodsId?: Id | null } | null>('GET', '/api-pro/exam/paper/getExamGoods/:id'),
  /** How many papers of a kind there are, and how many of them the learner has done. */
  getPaperCount: endpoint<{ totalNum: number; answerNum: number } | null>('GET', '/api-pro/exam/paper/getPaperCount'),
  getPaperYearList: endpoint<string[]>('GET', '/api-pro/exam/paper/getPaperYearList'),
  editStar: change('POST', '/api-pro/exam/user/editStar', { repeats: true }),
  getTimingList: endpoint<TimingExam[]>('GET', '/api-pro/exam/timing/getTimingList', { reads: { isEnd: 'number' } }),
  /** By the id of the exam. */
  getRanking: endpoint<TimingRanking>('GET', '/api-pro/exam/timing/getRanking/:timingId', { reads: { rows: 'list' }, needed: 'timing' }),
}
