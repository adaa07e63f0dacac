import { restartApp, storage } from '@/runtime'
import type { UserInfo } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'

/** Another window has signed somebody in or out, or gone to another school, over what this one knows. */
export function isOvertaken(): boolean {
  const school = useSchool()
  const memberId = (storage.get<UserInfo>('userInfo') || {}).userId || storage.get<Id>('lapsedId')
  return (
    !sameId(memberId, useSession().studentId) || !(['orgDeptId', 'lockOrgId', 'childOrgId'] as const).every((id) => sameId(storage.get<Id>(id), school[id]))
  )
}

/**
 * What a member has begun, such as a call, ends with them: it does and changes nothing for the next one. Returns the way to ask
 * whether they are still there; a login that has only lapsed is theirs. A guest's doings become those of who signs in.
 */
export function begunBy(memberId = useSession().studentId): () => boolean {
  return () => {
    if (!isOvertaken()) return !memberId || sameId(memberId, useSession().studentId)
    void restartApp()
    return false
  }
}
