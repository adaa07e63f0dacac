import { computed, ref, watch, type ComputedRef } from 'vue'
import type { Loaded } from '@/page'
import { usePage } from '@/runtime'

/** A block that needs longer no longer holds up the others, and comes below them. */
const PATIENCE = 3000

const isComing = ({ state }: Loaded): boolean => state === 'loading'

/**
 * Blocks show from top to bottom, whichever answer comes first: one that comes above others would push them away from under
 * the finger. Returns those that show, in their order. One that is tried again keeps its place.
 */
export function useInTurn(answers: () => Loaded[]): ComputedRef<Loaded[]> {
  const page = usePage()
  const isLate = ref(false)
  let stop = (): void => {}
  watch(
    () => answers().some(isComing),
    (isLoading) => {
      stop()
      isLate.value = false
      if (isLoading) stop = page.after(PATIENCE, () => (isLate.value = true))
    },
    { immediate: true },
  )
  return computed<Loaded[]>((before = []) => {
    const all = answers()
    // They are about something else from now on.
    if (all.every(({ state }) => state === 'loading' || state === 'idle')) return []
    const shown = before.filter((answer) => all.includes(answer))
    const others = all.filter((answer) => !shown.includes(answer))
    const isHeldUp = (place: number): boolean => !isLate.value && others.slice(0, place).some(isComing)
    return [...shown, ...others.filter((answer, place) => !isComing(answer) && !isHeldUp(place))]
  })
}
