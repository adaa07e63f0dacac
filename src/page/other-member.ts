import { watch } from 'vue'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'

/**
 * Calls `forget` once somebody else has signed in on the phone: what is private to a member, or half written, is no business
 * of the next one's. Whose login has only lapsed finds it again.
 */
export function onOtherMember(forget: () => void): void {
  const session = useSession()
  let last = session.uid
  watch(
    () => session.uid,
    (uid) => {
      if (!uid || sameId(uid, last)) return
      last = uid
      forget()
    },
  )
}
