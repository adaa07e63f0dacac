import { ref, watch } from 'vue'
import type { Loaded } from '@/page/answers'
import { usePage } from '@/runtime'

/** A block that needs longer no longer holds up those below it. */
const PATIENCE = 3000

/**
 * Blocks show from top to bottom, whichever answer comes first: a late one would push the others away from under the
 * finger. Returns whether it is that block's turn.
 */
export function useInTurn(answers: () => Loaded[]): (answer: Loaded) => boolean {
  const page = usePage()
  const isLate = ref(false)
  let stop = (): void => {}
  watch(
    () => answers().some(({ state }) => state === 'loading'),
    (isLoading) => {
      stop()
      isLate.value = false
      if (isLoading) stop = page.after(PATIENCE, () => (isLate.value = true))
    },
    { immediate: true },
  )
  return (answer) => isLate.value || answers().slice(0, answers().indexOf(answer)).every(({ state }) => state !== 'loading')
}
