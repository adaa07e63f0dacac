import { computed, reactive, watch } from 'vue'
import { useAnswer, type Loaded } from '@/page/answers'
import { useToday } from '@/page/today'
import { useSession } from '@/store/session'
import { formatDate } from '@/utils/format-date'
import type { Pager } from '@/utils/pager'
import { getStatistics } from './my-courses'

const DAY = 86_400_000

interface Figure {
  label: string
  value: string
  unit: string
}

const UNKNOWN = '–'

/** How much the member has learnt, today first. Until that is known, another try at what stands `beside` it is one at it too. */
export function useLearningInfo(beside: () => { state: Loaded['state'] | Pager<unknown>['state'] }): { figures: Figure[]; load(): void } {
  const session = useSession()

  const today = useToday()
  const daysAgo = (ago: number): string => formatDate(new Date(today.value.getTime() - ago * DAY), 'YYYY-MM-DD')

  // The figures count all days, whichever the call names. On another day yesterday's minutes aren't today's.
  const info = useAnswer(
    getStatistics,
    () => (session.isLogin ? { userId: session.uid, startTime: daysAgo(6), endTime: daysAgo(0) } : undefined),
  )

  const known = (text: string): string => (info.data ? text : UNKNOWN)
  const per = (unit: number, seconds?: number): string => known(((seconds ?? 0) / unit).toFixed(1))
  const count = (number?: number): string => known(String(number ?? 0))
  const figures = computed(() => {
    const { todayTime, endCourse, totalTime, consecutiveDay } = info.data ?? {}
    return [
      { label: '今日学习', value: per(60, todayTime), unit: '分钟' },
      { label: '完成课程', value: count(endCourse), unit: '节' },
      { label: '累计学习', value: per(3600, totalTime), unit: '小时' },
      { label: '总计学习', value: count(consecutiveDay), unit: '天' },
    ]
  })

  watch(
    () => beside().state,
    (state) => state === 'loading' && !info.data && void info.load(),
  )

  return reactive({ figures, load: () => void info.load() })
}
