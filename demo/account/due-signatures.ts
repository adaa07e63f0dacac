import type { Purchase } from '../course/purchases'
import { agreementsOf, isWaiting } from './agreements'
import { unsignedContracts } from './contracts'
import type { Member } from './members'

/** Whether all that gives the member a course still waits for their signature. */
export function mustSign(member: Member, rights: Purchase[]): boolean {
  if (!rights.length) return false
  const unsigned = [
    ...agreementsOf(member)
      .filter(isWaiting)
      .map((agreement) => agreement.course),
    ...unsignedContracts(member),
  ]
  return rights.every((right) => unsigned.some(({ courseId }) => courseId === right.courseId))
}
