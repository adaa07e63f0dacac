import { shallowRef, watch, type ShallowRef } from 'vue'

/**
 * The last answer that there was. What is the same for everybody stays on the screen while it is asked for anew for somebody
 * who has signed in: without it, the page would lose the learner's place.
 */
export function useLast<Answer>(answer: () => Answer | undefined): ShallowRef<Answer | undefined> {
  const last = shallowRef(answer())
  watch(answer, (now) => (last.value = now ?? last.value))
  return last
}
