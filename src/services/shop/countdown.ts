import { ref, watch, type Ref } from 'vue'
import { schoolNow, usePage } from '@/runtime'

/**
 * Milliseconds until `end`, which the shop tells in seconds; 0 or less once it is over. They go down with the clock as long
 * as the page is open: `timeLeft()` and `seckillLeft()` make days, hours and so on of them.
 */
export function useTimeLeft(end: () => number | undefined): Readonly<Ref<number>> {
  const left = ref(0)
  const step = (): void => void (left.value = (end() ?? 0) * 1000 - schoolNow())
  watch(end, step, { immediate: true })
  usePage().every(1000, step)
  return left
}
