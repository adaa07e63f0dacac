import { useLearner } from '@/store/learner'

/** What the learner prepares for, as their intentions call it. Guests have none. */
export function examName(): string {
  const { favorMajors, curMajor, isCurrent } = useLearner()
  return favorMajors.findLast(isCurrent)?.label ?? curMajor.label ?? ''
}
