import type { Id } from '@/utils/ids'
import { endpoint, request, type Flags, type Params, type Reply } from '../request'
import type { CardGroup, QuestionInfo } from './questions'

/** What an attempt is of. */
export const PAPER_TYPE = {
  chapter: 1,
  mock: 2,
  past: 3,
  prediction: 4,
  chapterPast: 6,
  daily: 8,
  timed: 9,
  contest: 10,
  barrier: 11,
  frequentErrors: 13,
  assessment: 14,
  sequential: 15,
  assembled: 100,
  errors: 101,
  favourites: 102,
  condensed: 103,
  random: 104,
} as const

export const PAPER_TYPE_NAMES: Record<number, string> = {
  1: '章节练习',
  2: '模拟考试',
  3: '历年真题',
  4: '考前押题',
  6: '章节真题',
  8: '每日一练',
  9: '定时考试',
  10: '模考大赛',
  11: '刷题闯关',
  13: '高频错题',
  14: '智能评测',
  15: '顺序练习',
  100: '智能组卷',
  101: '错题练习',
  102: '收藏试题',
  103: '精简试题',
  104: '随机组题',
}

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
  /** "2": opened by a membership; else by a purchase. */
  isFree?: string
  /** All earlier attempts of this learner, unfinished ones included. */
  history: ExamRecord[]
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
}

/** What holds after it. */
export interface SavedAnswers {
  isClosed: number
  answers: { questionId: Id; answer: string[]; result: number }[]
}

/** A call whose address ends with an id. */
const about =
  <Data>(path: string) =>
  (id: Id, data: Params = {}, flags: Flags = {}): Promise<Reply<Data | null>> =>
    request<Data | null>(`/api-pro/exam/${path}/${encodeURIComponent(id)}`, { data }, flags)

const getPaper = about<PaperInfo>('paper/getPaperInfo')

export const paperApi = {
  getPaperInfo: ({ id, ...others }: Params & { id: Id }, flags?: Flags) => getPaper(id, { id, ...others }, flags),
  /** Nothing when there is none. */
  getLastExamHis: ({ paperId, paperType }: { paperId: Id; paperType: number }, flags?: Flags) =>
    request<LastAttempt | null>(`/api-pro/exam/paper/getLastExamHis/${encodeURIComponent(paperId)}/${paperType}`, { data: { paperId, paperType } }, flags),
  getReport: about<ExamReport>('paper/getReport'),
  /** Begins an attempt, and answers its id. */
  newExam: endpoint<Id>('POST', '/api-pro/exam/paper/startAnswer'),
  getAnswerCard: endpoint<AnswerCard | null>('GET', '/api-pro/exam/paper/getAnswerCard'),
  getMyQuestionCard: endpoint<AnswerCard | null>('GET', '/api-pro/exam/user/getMyQuestionCard'),
  getQuestions: endpoint<QuestionInfo[]>('GET', '/api-pro/exam/paper/getQuestions'),
  saveAnswers: endpoint<SavedAnswers>('POST', '/api-pro/exam/paper/saveAnswers'),
  paperSubmit: endpoint('POST', '/api-pro/exam/paper/paperSubmit'),
  getExamHis: endpoint<ExamRecord[]>('GET', '/api-pro/exam/user/getExamHis'),
  getPaperList: endpoint<PaperRow[]>('GET', '/api-pro/exam/paper/getPaperList'),
  getPaperYearList: endpoint<string[]>('GET', '/api-pro/exam/paper/getPaperYearList'),
  editStar: endpoint('POST', '/api-pro/exam/user/editStar'),
  questionError: endpoint('POST', '/api-pro/exam/user/questionError'),
  getTimingList: endpoint<TimingExam[]>('GET', '/api-pro/exam/timing/getTimingList'),
}
