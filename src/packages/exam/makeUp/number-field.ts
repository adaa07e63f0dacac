import { reactive } from 'vue'
import { keptChoice } from '@/page'
import { usePage } from '@/runtime'

/** A whole number from 1 on, as near as can be to what was typed; empty when that is none. */
export function putRight(text: string, most: number): string {
  const typed = text.trim() ? Number(text) : NaN
  return Number.isNaN(typed) ? '' : String(Math.max(1, Math.min(most, Math.floor(typed))))
}

/** So long after the last key a number is put right, in ms. */
const PAUSE = 500

/** A field for such a number. */
export function useNumberField(name: string, most: number, initial: number) {
  const page = usePage()
  const text = keptChoice(name, String(initial))
  let stop = (): void => undefined

  function settle(): void {
    stop()
    text.value = putRight(text.value, most)
  }

  return reactive({
    text,
    typed(): void {
      stop()
      stop = page.after(PAUSE, settle)
    },
    /** Puts it right at once. */
    settle,
    clear(): void {
      stop()
      text.value = ''
    },
  })
}
