import { computed, watch, type ComputedRef } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { keptChoice } from './kept-choice'

/**
 * For a page that only makes sense to the member who has opened it, and with `what` it was opened for. It closes where that is
 * missing, and when somebody else has signed in; until then whose login has lapsed finds it as it was. Returns whether it may show.
 * `leave`: where it leads then, if not back.
 */
export function useOwnPage(what: unknown, leave?: () => unknown): ComputedRef<boolean> {
  const page = usePage()
  const session = useSession()
  // Over a reload somebody else may come back to it.
  const owner = keptChoice('owner', session.studentId)
  const isOwn = computed(() => Boolean(what) && sameId(owner.value, session.studentId))
  watch(
    () => page.isShown() && !isOwn.value,
    (isOver) => void (isOver && (leave ? leave() : page.back())),
    { immediate: true },
  )
  return isOwn
}
