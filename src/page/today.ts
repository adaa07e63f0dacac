import { computed, shallowRef, watch, type Ref } from 'vue'
import { schoolNow, usePage } from '@/runtime'
import { formatDate } from '@/utils/format-date'

/** What time it is, also on a page that has been open for longer: to the minute. */
function useTime(): Readonly<Ref<number>> {
  const page = usePage()
  const time = shallowRef(schoolNow())
  const look = (): void => void (time.value = schoolNow())
  page.onShow(look)
  page.every(60_000, look)
  watch(schoolNow, look)
  return time
}

/** The day that it is at the school, such as "2027-01-05". */
export function useToday(): Readonly<Ref<string>> {
  const time = useTime()
  return computed(() => formatDate(new Date(time.value), 'YYYY-MM-DD'))
}

/** The day that it is where the phone is, by its midnight. */
export function usePhoneToday(): Readonly<Ref<Date>> {
  const time = useTime()
  const midnight = computed(() => new Date(time.value).setHours(0, 0, 0, 0))
  return computed(() => new Date(midnight.value))
}
