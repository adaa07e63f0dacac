import { computed, reactive, ref, shallowRef } from 'vue'
import type { Params } from '@/calls'
import { usePhoneToday, useRows, type Call } from '@/page'
import { usePage } from '@/runtime'
import { formatPhoneDate } from '@/utils/format-date'
import { LEARNED } from './learning-records'

const PER_WEEK = 7

export const daysAfter = (date: Date, days: number): Date => new Date(date.getFullYear(), date.getMonth(), date.getDate() + days)

/**
 * How much was studied, day by day; `<DaysPanel>` shows it. The days end today until the learner has chosen another one.
 * `ofWeek` answers the seconds of the seven days that end on `date`, `ofMonth` the days of the month `date`.
 */
export function useLearningDays(ofWeek: Call<{ time: number }[]>, ofMonth: Call<string[]>, asking: () => Params | undefined) {
  const today = usePhoneToday()
  const chosen = shallowRef<Date>()
  const weeksBack = ref(0)
  const isMonth = ref(false)

  const days = computed(() => {
    const last = daysAfter(chosen.value ?? today.value, -PER_WEEK * weeksBack.value)
    return Array.from({ length: PER_WEEK }, (_, index) => daysAfter(last, index + 1 - PER_WEEK))
  })

  /** Only what shows is asked for. */
  const until = (ofMonth: boolean) => (): Params | undefined => {
    const params = isMonth.value === ofMonth ? asking() : undefined
    return params && { ...params, date: formatPhoneDate(days.value.at(-1)!, ofMonth ? 'YYYYMM' : 'YYYYMMDD') }
  }
  // Whoever comes back to the page finds the newest days.
  usePage().onShow(() => (weeksBack.value = 0))
  const week = useRows(ofWeek, until(false), { renewedBy: [LEARNED] })
  const month = useRows(ofMonth, until(true), { renewedBy: [LEARNED] })

  function choose(day: Date): void {
    chosen.value = day.getTime() === today.value.getTime() ? undefined : day
    weeksBack.value = 0
  }

  function forward(): void {
    if (daysAfter(days.value.at(-1)!, PER_WEEK) < today.value) weeksBack.value--
    else choose(today.value)
  }

  function showWeek(last = chosen.value ?? today.value): void {
    isMonth.value = false
    choose(last)
  }

  return reactive({
    /** A month with its days marked; else the minutes of seven days. */
    isMonth,
    /** The seven days that show. In the month view the last of them tells the month. */
    days,
    /** Of each of them, with one decimal; none until the answer is there. */
    minutes: computed(() => week.rows.map(({ time }) => (time / 60).toFixed(1))),
    /** The days of the month on which something was studied, written YYYYMMDD. */
    marked: computed(() => new Set(month.rows.map((day) => String(day).replace(/\D/g, '')))),
    /** Of what shows. */
    answer: computed(() => (isMonth.value ? month : week)),
    /** They end today. */
    isLatest: computed(() => days.value.at(-1)! >= today.value),
    /** From the days that end today, or where the learner has chosen. */
    weeksBack,
    /** The seven days that follow, but none after today. */
    forward,
    /** Another month shows, by its first day. */
    showMonth: (first: Date) => {
      isMonth.value = true
      choose(first)
    },
    /** The seven days that end there, or where they ended before. */
    showWeek,
    /** As nobody has chosen anything yet. */
    reset: () => showWeek(today.value),
  })
}

export type LearningDays = ReturnType<typeof useLearningDays>
