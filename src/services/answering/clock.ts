import { computed, ref } from 'vue'
import { usePage } from '@/runtime'

/**
 * The time that an attempt has used, in seconds. It stands still while the page isn't seen, unless the service measures it.
 * Read from the clock: the timers of a locked phone stop.
 */
export function useAttemptClock(isTimedByService: boolean) {
  const page = usePage()
  const now = ref(Date.now())
  const limit = ref(0)
  /** Used before the clock was last started, which was at `since`. */
  let before: number | undefined
  let since: number | undefined

  const usedAt = (time: number): number => (before ?? 0) + (since === undefined ? 0 : Math.max(0, time - since) / 1000)

  function run(): void {
    now.value = Date.now()
    if (before !== undefined) since ??= now.value
  }
  function stop(): void {
    if (before !== undefined) before = usedAt(Date.now())
    since = undefined
  }

  page.every(1000, () => (now.value = Date.now()))
  page.onShow(run)
  if (!isTimedByService) page.onHide(stop)

  return {
    /** What is left of the time limit; undefined without one. */
    left: computed(() => (limit.value ? Math.max(0, Math.ceil(limit.value - usedAt(now.value))) : undefined)),
    used: (): number => Math.round(usedAt(Date.now())),
    start(used: number, minutes: number): void {
      before = used
      since = undefined
      limit.value = minutes * 60
      if (isTimedByService || page.isShown()) run()
    },
  }
}
