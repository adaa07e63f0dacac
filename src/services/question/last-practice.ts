import { endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

/** What the learner last practised: the subject that a practice page begins with. */
export interface LastSubject {
  subjectId?: Id
  subjectName?: string | null
}

/** The last chapter practice, and how far the learner has come: with all of its subject, and with the point itself. */
export interface ChapterRecord extends LastSubject {
  /** The year of the tree that it was practised in. */
  eId?: Id
  /** Per cent, as is the accuracy. */
  studyRate: number
  studyNum: number
  totalNum: number
  knowledgeName: string
  knowledgeStudyNum: number
  knowledgeTotalNum: number
  knowledgePassRate: number
}

export interface DailyRecord extends LastSubject {
  /** On how many days the learner has practised. */
  clockDay: number
  /** -1: not yet today. */
  isClock: number
  /** Per cent. */
  accuracy: number
  /** 1: it is told when the exam is over that asks the same questions at the moment. */
  isHeldBack?: number
  /** How many learners have practised today. */
  memberNum: number
}

/** The last chapter practice of a major. */
export const knowledgeRecord = endpoint<ChapterRecord | null>('GET', '/api-pro/exam/know/KnowledgeRecord/:majorId')
export const getEveryDayData = endpoint<DailyRecord | null>('POST', '/api-pro/exam/everyday/getData', {
  reads: { isClock: 'number', isHeldBack: 'number' },
})
