import { ref, watch, type Ref } from 'vue'
import { schoolNow, usePage } from '@/runtime'

/** The shop's clock is known to a second only: asked too early, it would say that nothing has changed. */
const GRACE_MS = 1000

/**
 * Milliseconds until `end`, which the shop tells in seconds; 0 or less once it is over. They go down with the clock as long
 * as the page is open. With `ended` the page asks again what has become of it.
 */
export function useTimeLeft(end: () => number | undefined, ended?: () => unknown): Readonly<Ref<number>> {
  const left = ref(0)
  const step = (): void => void (left.value = (end() ?? 0) * 1000 - schoolNow())
  watch(end, step, { immediate: true })
  usePage().every(1000, () => {
    const isDue = left.value > -GRACE_MS
    step()
    if (isDue && left.value <= -GRACE_MS) ended?.()
  })
  return left
}
