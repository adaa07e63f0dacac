import { endpoint } from '@/calls'
import type { Id } from '@/utils/ids'
import type { PaperInfo } from './papers'

/** The paper with all questions of a subject, and how far the learner has come with it. */
export interface SequentialPaper extends Omit<PaperInfo, 'id' | 'titleItems' | 'history'> {
  /** Missing where the subject has no such paper; then all else may be missing, too. */
  id?: Id
  questionNum: number
  answerNum: number
  errorNum: number
  /** Per cent. */
  accuracy: number
}

/** A shorter one in its place. */
export type VariantPaper = Pick<PaperInfo, 'id' | 'name' | 'questionCount' | 'score'>

/** By the `id` of the subject. */
export const getSequentialPaper = endpoint<Partial<SequentialPaper> | null>('GET', '/api-pro/exam/paper/order/:id', {
  reads: { questionNum: 'number', questionCount: 'number', answerNum: 'number' },
})

/** By the `paperId` of the whole one: the school's own choice of questions, or with `random` 1 a new one drawn by lot. */
export const getOrderSimple = endpoint<VariantPaper | null>('GET', '/api-pro/exam/paper/orderSimple', { reads: { questionCount: 'number' } })
