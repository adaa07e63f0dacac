import { findMember } from './access'
import { schoolOf } from './catalogue'
import { members, type Member } from './members'
import type { Call } from './topic'

/** All who study at the caller's school, the caller too: those among whom a ranking has its places. */
export function schoolmates(call: Call): Member[] {
  const orgDeptId = findMember(call)?.orgDeptId ?? schoolOf(call).id
  return [...members(call).values()].filter((member) => member.orgDeptId === orgDeptId)
}
