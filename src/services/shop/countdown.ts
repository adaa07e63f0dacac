import { ref, watch, type Ref } from 'vue'
import { schoolNow, usePage } from '@/runtime'

/** The shop's clock is known to a second only: asked too early, it would say that nothing has changed. */
const GRACE_MS = 1000

/**
 * Milliseconds until `end`, which the shop tells in seconds; 0 or less once it is over. They go down with the clock as long
 * as the page is open. With `ended` the page asks again what has become of it, and ever more rarely until another end is
 * known: at that moment everybody asks, and an answer may fail to come.
 */
export function useTimeLeft(end: () => number | undefined, ended?: () => unknown): Readonly<Ref<number>> {
  const left = ref(0)
  /** So long after the end the page asks next. */
  let next = GRACE_MS
  const step = (): void => void (left.value = (end() ?? 0) * 1000 - schoolNow())
  watch(
    end,
    () => {
      step()
      next = left.value > -GRACE_MS ? GRACE_MS : Infinity
    },
    { immediate: true },
  )
  usePage().every(1000, () => {
    step()
    // The phone's clock may have been set back.
    if (left.value > 0) next = GRACE_MS
    if (-left.value < next) return
    next = -2 * left.value
    ended?.()
  })
  return left
}
