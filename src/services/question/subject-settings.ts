import { change, type Flags, type Params } from '@/calls'
import type { Id } from '@/utils/ids'

/** One subject of an exam as the learner wants it; its place in the list is its place everywhere. */
export interface SubjectSetting {
  subjectId: Id
  /** 0 shown, 1 hidden. */
  isShow: number
}

/** Keeps all subjects of the exam `majorId`, in their order. `getSubject()` loads them. */
export const updateSubjects: (params: Params & { settings: SubjectSetting[] }, flags?: Flags) => Promise<unknown> = change(
  'POST',
  '/api-pro/school/member/mySubject/status/update',
  { repeats: true },
)
