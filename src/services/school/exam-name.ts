import { useLearner } from '@/store/learner'
import { isCurrentMajor } from './majors'

/** What the learner prepares for, as their intentions call it. Guests have none. */
export function examName(): string {
  const { favorMajors, curMajor } = useLearner()
  return favorMajors.findLast(isCurrentMajor)?.label ?? curMajor.label ?? ''
}
