import { endpoint, type Flags, type Params, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'
import { selfStudyVersion } from './subject-version'

/** A place in the tree of what has to be known of a subject: a chapter, one of its sections, or a point below that. */
export interface KnowledgeNode {
  id: Id
  knowledgeName: string
  /** 1 for a chapter, 2 for what lies below it, and so on. */
  knowLevel: number
  /** 1: there are others below it. */
  child: number
  /** With those below it, as are the next two. */
  questionNum: number
  answerNum: number
  rightNum: number
  /** The latest attempt, as long as it can go on. */
  answerId?: Id
  /** Practised last, or on the way to it. */
  isLastAnswer?: boolean
}

const reads: Reads<KnowledgeNode> = { child: 'number', questionNum: 'number', answerNum: 'number', rightNum: 'number' }
const getKnowList = endpoint<KnowledgeNode[]>('GET', '/api-pro/exam/know/getKnowList', { reads })
const getZkKnowList = endpoint<KnowledgeNode[]>('GET', '/api-pro/exam/know/zk/getKnowList', { reads })

/**
 * One level of a subject's tree: the chapters, or what lies below `knowledgeId`. With `isReal` 1 it counts the questions of
 * past exams and what the learner has made of them, which is practised by itself.
 */
export function getKnowledge(params: Params & { subjectId: Id }, flags?: Flags): Promise<KnowledgeNode[]> {
  const subjectVersionId = selfStudyVersion(params.subjectId)
  return subjectVersionId ? getZkKnowList({ subjectVersionId, ...params }, flags) : getKnowList(params, flags)
}

/** The years of a subject's knowledge points; those of the latest have no entry. */
export const getKnowYears = endpoint<{ id: Id; year: string }[]>('GET', '/api-pro/exam/know/knowYear/:subjectId')
