import { change, endpoint, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'
import { QUESTION_TYPE_NAMES } from './questions'

/** The learner's own lists of questions: those still wrong, those that they have got right since, and favourites. */
export type ListType = 'error' | 'myAllError' | 'star'

/** What such lists can be filtered by; the place is the type of question, and 0 is all. */
export const typeArrList = ['全部', ...[1, 2, 3, 4, 5].map((type) => QUESTION_TYPE_NAMES[type]!)]

/** A question in a list, in the service's own spelling. */
export interface MyQuestionRow {
  questionId: Id
  subjectId: Id
  questionType: number
  /** HTML. */
  titleContent: string
  createTime: string
  /** How many per cent of all learners got it wrong, and how often this one did. */
  worngRate: number
  worngNum: number
  /** Its video analysis. */
  materialId?: Id
}

/** How many of a list's questions lie in a chapter, and in each of its parts. */
export interface KnowledgeStatRow {
  knowledgeId: Id
  knowledgeName: string
  subjectName: string
  num: number
  child: KnowledgeStatRow[]
}

/** A paper of all that a list shows. */
export interface TempPaper {
  id: Id
  paperType: number
  name: string
  num: number
  score: number
}

const chapter: Reads<KnowledgeStatRow> = {
  num: 'number',
  get child() {
    return [chapter] as const
  },
}

export const getMyQuestionPage = endpoint<MyQuestionRow[]>('GET', '/api-pro/exam/user/getMyQuestionPage')
export const getMyQuestionKnowledgeStatistics = endpoint<KnowledgeStatRow[]>('POST', '/api-pro/exam/user/getMyQuestionKnowledgeStatistics', { reads: chapter })
/** How many of the wrong questions are left, and how many the learner has got right since. */
export const getErrorCount = endpoint<{ surplus: number; vanish: number }>('POST', '/api-pro/exam/user/getErrorCount')
/** One that nobody has begun is seen by nobody. */
export const createTemp = change<TempPaper>('POST', '/api-pro/exam/user/createTemp', { reads: { paperType: 'number' }, needed: true, repeats: true })
