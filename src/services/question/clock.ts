import { computed, ref } from 'vue'
import { schoolNow, usePage } from '@/runtime'

/** The time that an attempt has used, in seconds. It stands still while the page isn't seen, unless the service measures it. */
export function useAttemptClock(isTimedByService: boolean) {
  const page = usePage()
  /** In seconds. The browser's own count only ever moves on, but misses the time that a phone has slept. */
  const now = (): number => (isTimedByService ? schoolNow() : performance.now()) / 1000
  const shown = ref(now())
  const limit = ref(0)
  /** Used before the clock was last started, which was at `since`. */
  let before: number | undefined
  let since: number | undefined

  /** When the limit has passed by the browser's own count. */
  let surelyOver = Infinity

  const usedAt = (time: number): number => (before ?? 0) + (since === undefined ? 0 : time - since)
  const left = computed(() => (limit.value ? Math.max(0, Math.ceil(limit.value - usedAt(shown.value))) : undefined))

  function run(): void {
    shown.value = now()
    if (before !== undefined) since ??= shown.value
  }
  function stop(): void {
    if (before !== undefined) before = usedAt(now())
    since = undefined
  }

  page.every(1000, () => (shown.value = now()))
  page.onShow(run)
  if (!isTimedByService) page.onHide(stop)

  return {
    /** What is left of the time limit; undefined without one. */
    left,
    /** Nothing is left, and that isn't only the belief of a phone whose clock was set ahead. */
    isOver: (): boolean => left.value === 0 && (!isTimedByService || performance.now() >= surelyOver),
    used: (): number => Math.round(usedAt(now())),
    /** Also once more, by what the service says. */
    start(used: number, minutes: number): void {
      before = used
      since = undefined
      limit.value = minutes * 60
      surelyOver = performance.now() + (limit.value - used) * 1000
      if (isTimedByService || page.isShown()) run()
    },
  }
}
