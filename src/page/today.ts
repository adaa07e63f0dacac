import { shallowRef, type Ref } from 'vue'
import { usePage } from '@/runtime'

const midnight = (): Date => new Date(new Date().setHours(0, 0, 0, 0))

/** The day that it is, also on a page that has been open for longer. */
export function useToday(): Readonly<Ref<Date>> {
  const page = usePage()
  const today = shallowRef(midnight())
  function look(): void {
    const now = midnight()
    if (now.getTime() !== today.value.getTime()) today.value = now
  }
  page.onShow(look)
  page.every(60_000, look)
  return today
}
