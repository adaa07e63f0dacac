import type { Target } from '@/page'
import type { PageAddress } from '@/runtime'
import type { LastSubject } from './last-practice'

/** A practice page begins with the subject that the learner has practised last. */
const withSubject = (to: PageAddress, { subjectId, subjectName }: LastSubject = {}): Target =>
  subjectId ? { to, query: { curSubjectId: subjectId, curSubjectName: subjectName ?? undefined } } : { to }

export const chapterPractice = (last?: LastSubject): Target => withSubject('/packages/exam/chapter/chapter', last)
export const dailyPractice = (last?: LastSubject): Target => withSubject('/packages/exam/everyDay/everyDay', last)
