import { computed, watch, type ComputedRef } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'

/**
 * For a page that only makes sense to the member who has opened it, with what it was opened for. It closes where that is missing,
 * and when somebody else has signed in; until then whose login has lapsed finds it as it was. Returns whether it may show.
 */
export function useOwnPage(isThere: boolean): ComputedRef<boolean> {
  const page = usePage()
  const session = useSession()
  const owner = session.studentId
  const isOwn = computed(() => isThere && sameId(owner, session.studentId))
  watch(() => page.isShown() && !isOwn.value, (isOver) => void (isOver && page.back()), { immediate: true })
  return isOwn
}
