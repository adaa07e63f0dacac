import { useLearner } from '@/store/learner'
import { sameId, type Id } from '@/utils/ids'

/**
 * By which the calls for self-study know a subject of the learner's specialty. Undefined for any other subject, such as one of
 * a package for another exam: the ordinary calls know that by its id.
 */
export function selfStudyVersion(subjectId: Id): Id | undefined {
  const { isZk, zkMajorData } = useLearner()
  return isZk ? zkMajorData.children?.find(({ value }) => sameId(value, subjectId))?.subjectVersionId : undefined
}
