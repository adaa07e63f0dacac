import type { Id } from '@/utils/ids'
import type { Source } from './kept-answers'
import { PAPER_TYPE } from './paper-types'

/** What a page that shows questions is opened with. */
export interface AnsweringQuery {
  /** Which questions, and in which way they are looked at. */
  examType: string
  /** "true": the solutions are open, and nothing is answered. */
  lookAnalysis: string
  answerId: string
  paperKnowId: string
  knowledgeId: string
  questionId: string
  questionType: string
  subjectId: string
  majorId: string
  isOriginal: string
  /** Minutes. */
  examTime: string
  /** One of `PAPER_TYPE`. */
  paperType: string
  /** Of the course that ends with the exam. */
  courseId: string
  battierId: string
  arcadeDetailsId: string
  timingId: string
  /** "1": opened from a package that the learner has bought. */
  isFromCourseInfo: string
}

/** Practice tells at once what was right; an exam after the hand-in; a review shows it all. */
export type Way = 'practice' | 'exam' | 'review'

export function wayOf({ examType = '', lookAnalysis }: Partial<AnsweringQuery>): Way {
  if (lookAnalysis === 'true' || examType.endsWith('LookAnalysis')) return 'review'
  return examType === 'exam' ? 'exam' : 'practice'
}

/** The learner's wrong, cleared and favourite questions. */
const LISTS = ['error', 'myAllError', 'star']

export const isList = ({ examType = '' }: Partial<AnsweringQuery>): boolean => LISTS.includes(examType)

/** A paper can be looked at without an attempt. */
export function sourceOf(query: Partial<AnsweringQuery>): (Source & { paperId?: Id }) | undefined {
  const { examType, answerId, paperKnowId } = query
  if (isList(query)) return { type: examType }
  if (answerId) return { answerId }
  return examType === 'paperLookAnalysis' && paperKnowId ? { paperId: paperKnowId } : undefined
}

/** Of these the service measures the time, whatever the app does. */
export const isTimedByService = ({ paperType }: Partial<AnsweringQuery>): boolean =>
  ([PAPER_TYPE.timed, PAPER_TYPE.contest, PAPER_TYPE.barrier] as number[]).includes(Number(paperType))
