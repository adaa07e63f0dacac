import { endpoint, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'

/** Whether somebody may register for an exam. */

/** One of the answers to a condition. */
export interface ConditionContent {
  contentId: Id
  contentName: string
}

export interface ProjectCondition {
  conditionId: Id
  conditionName: string
  type: number
  contentList: ConditionContent[]
}

/** What has to be answered for an exam. */
export interface ExamProject {
  projectId: Id
  conditions: ProjectCondition[]
}

export interface EligibilityResult {
  /** 1: they may; so for each condition. */
  pass: number
  results: { conditionName: string; contentName: string; pass: number }[]
  /** For whoever may not. */
  statement?: string
  /** HTML. */
  config?: string
  /** The exam, as it was called then. */
  majorName?: string
  /** What was answered, for whoever tries another answer. */
  picked?: Picked
}

/** Ids of answers, each under its exam and condition. */
export type Picked = Record<string, Id>

const project: Reads<ExamProject> = { conditions: [{ contentList: 'list' } satisfies Reads<ProjectCondition>] }

/** Nothing where the school hasn't written down the conditions. */
export const getProject = endpoint<ExamProject | null>('GET', '/api-pro/exam/project/getProject', { reads: project })
export const applyQuery = endpoint<EligibilityResult>('POST', '/api-pro/exam/project/applyQuery', {
  reads: { pass: 'number', results: [{ pass: 'number' }] },
  needed: true,
})

/** Where the newest verdict is kept for the page that shows it. */
export const VERDICT = 'result'
