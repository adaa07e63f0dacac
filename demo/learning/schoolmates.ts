import { findMember } from '../account/access'
import { members, type Member } from '../account/members'
import { schoolOf } from '../school/catalogue'
import type { Call } from '../topic'

/** All who study at the caller's school, the caller too: those among whom a ranking has its places. */
export function schoolmates(call: Call): Member[] {
  const orgDeptId = findMember(call)?.orgDeptId ?? schoolOf(call).id
  return [...members(call).values()].filter((member) => member.orgDeptId === orgDeptId && !member.isGone)
}
