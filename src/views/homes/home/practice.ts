import type { PracticeSubject } from './home-api'

export interface Target {
  to: string
  query?: Record<string, unknown>
}

/** A practice page begins with the subject that the learner has practised last. */
const withSubject = (to: string, { subjectId, subjectName }: PracticeSubject): Target =>
  subjectId ? { to, query: { curSubjectId: subjectId, curSubjectName: subjectName } } : { to }

export const chapterPractice = (last: PracticeSubject): Target => withSubject('/packages/exam/chapter/chapter', last)
export const dailyPractice = (last: PracticeSubject): Target => withSubject('/packages/exam/everyDay/everyDay', last)
