import { computed, reactive, watch } from 'vue'
import { useAnswer, usePhoneToday, type Loaded, type Pager } from '@/page'
import { useSession } from '@/store/session'
import { formatPhoneDate } from '@/utils/format-date'
import { daysAfter } from './learning-days'
import { LEARNED } from './learning-records'
import { getStatistics } from './my-courses'

/**
 * How much the member has learnt, today first. Until that is known, another try at what stands `beside` it is one at it too.
 * `shown`: the days that the page is about, in place of the last seven.
 */
export function useLearningInfo(beside: () => { state: Loaded['state'] | Pager<unknown>['state'] }, shown?: () => Date[]) {
  const session = useSession()

  const today = usePhoneToday()
  const dayText = (day: Date): string => formatPhoneDate(day, 'YYYY-MM-DD')
  const span = computed(() => {
    const days = shown?.() ?? [daysAfter(today.value, -6), today.value]
    return { startTime: dayText(days[0]!), endTime: dayText(days.at(-1)!) }
  })

  // On another day yesterday's minutes aren't today's. But the figures stay while other days are asked for.
  const info = useAnswer(
    (params, flags) => getStatistics({ ...params, ...span.value }, flags),
    () => (session.isLogin ? { userId: session.uid, endTime: dayText(today.value) } : undefined),
    { renewedBy: [LEARNED] },
  )
  watch(() => JSON.stringify(span.value), info.load)

  const per = (unit: number, seconds?: number): string => ((seconds ?? 0) / unit).toFixed(1)
  const figures = computed(() => {
    const { todayTime, endCourse, totalTime, consecutiveDay } = info.data ?? {}
    return [
      { label: '今日学习', value: per(60, todayTime), unit: '分钟' },
      { label: '完成课程', value: String(endCourse ?? 0), unit: '节' },
      { label: '累计学习', value: per(3600, totalTime), unit: '小时' },
      { label: '总计学习', value: String(consecutiveDay ?? 0), unit: '天' },
    ].map((figure) => (info.data ? figure : { ...figure, value: '–' }))
  })

  watch(
    () => beside().state,
    (state) => state === 'loading' && !info.data && void info.load(),
  )

  return reactive({ figures })
}
