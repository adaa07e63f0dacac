import { shallowRef, watch, type Ref } from 'vue'
import { schoolNow, usePage } from '@/runtime'

const midnight = (): Date => new Date(new Date(schoolNow()).setHours(0, 0, 0, 0))

/** The day that it is at the school, also on a page that has been open for longer. */
export function useToday(): Readonly<Ref<Date>> {
  const page = usePage()
  const today = shallowRef(midnight())
  function look(): void {
    const now = midnight()
    if (now.getTime() !== today.value.getTime()) today.value = now
  }
  page.onShow(look)
  page.every(60_000, look)
  watch(schoolNow, look)
  return today
}
