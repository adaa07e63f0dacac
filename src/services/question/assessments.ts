import { endpoint } from '@/calls/request'
import type { Id } from '@/utils/ids'

/** The smart assessment of a subject. */
export interface Assessment {
  id: Id
  name: string
  paperId: Id
  paperType: number
  paperName: string
  questionCount: number
  score: number
  /** The fields of the form that comes before it, as JSON. */
  formConfig: string
  /** 0: no tries are left. */
  isWrite: number
}

/** Nothing where the subject has none. */
export const getEval = endpoint<Assessment | null>('GET', '/api-pro/exam/eval/getEval', { reads: { isWrite: 'code' } })

/** Where the assessment that has been chosen is kept for its form. */
export const CHOSEN_ASSESSMENT = 'sevaluationData'
