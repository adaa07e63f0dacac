import { rightsTo } from '../course/lessons'
import type { Course } from '../data/courses'
import { agreementsOf, isWaiting } from './agreements'
import { unsignedContracts } from './contracts'
import type { Member } from './members'

/** Nothing with which the member has got the course may be studied before they have signed for it. */
export function mustSign(member: Member, course: Course): boolean {
  const rights = rightsTo(member, course)
  if (!rights.length) return false
  const unsigned = [
    ...agreementsOf(member)
      .filter(isWaiting)
      .map((agreement) => agreement.course),
    ...unsignedContracts(member),
  ]
  return rights.every((right) => unsigned.some(({ courseId }) => courseId === right.courseId))
}
