import { ref } from 'vue'
import { usePage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { ANSWERS_SAVED, waitingHandIns, type AnswersSaved } from './kept-answers'

/** In place of the way on. */
export const HAND_IN_WAITS = '等待交卷'

/**
 * Tells whether an attempt is over that the page's answers still show as open: its hand-in waits on the phone for the network,
 * or has just got through.
 */
export function useHandedIn(): (answerId?: Id | null) => boolean {
  const page = usePage()
  const ids = ref<Id[]>([])
  const others = (id?: Id): Id[] => ids.value.filter((known) => !sameId(known, id))

  // At the next show the page's answers know better: practice may go on after a hand-in.
  page.onHide(() => void (ids.value = []))
  page.onShow(() => void (ids.value = [...ids.value, ...waitingHandIns()]))
  page.on<AnswersSaved>(ANSWERS_SAVED, ({ source: { answerId }, isHandedIn }) => {
    ids.value = isHandedIn ? [...others(answerId), answerId!] : others(answerId)
  })
  return (answerId) => ids.value.some((id) => sameId(id, answerId))
}
