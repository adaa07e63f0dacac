import { toLogin } from '@/calls/to-login'
import { useAnswer } from '@/page/answers'
import { schoolNow, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { localTime } from '@/utils/dates'
import { formatDate } from '@/utils/format-date'
import { followAnswers } from './follow'
import { paperApi, type TimingExam, type TimingRanking } from './papers'

export type ExamStage = '未开始' | '进行中' | '已完成' | '已结束'

/** What an exam of the school is to its learner at this moment. */
export function stageOf({ startTime, endTime, isEnd }: TimingExam, now = schoolNow()): ExamStage {
  if (Number(isEnd) === 1) return '已完成'
  if (now < localTime(startTime).getTime()) return '未开始'
  return now < localTime(endTime).getTime() ? '进行中' : '已结束'
}

/** From when to when it can be sat: the day once, where it is the same. */
export function periodText({ startTime, endTime }: Pick<TimingExam, 'startTime' | 'endTime'>): string {
  const [start, end] = [localTime(startTime), localTime(endTime)].map((time) => formatDate(time, 'MM-DD HH:mm')) as [string, string]
  return `${start} 至 ${start.slice(0, 5) === end.slice(0, 5) ? end.slice(6) : end}`
}

/** How the learner has done in the exam that a page was opened with, and how all others. */
export function useTimingRanking() {
  const page = usePage<{ timingId: string }>()
  const session = useSession()
  const { timingId } = page.query
  const ranking = useAnswer<TimingRanking>(
    (_, flags) => paperApi.getRanking(timingId!, {}, flags),
    () => (timingId && session.isLogin ? { timingId } : undefined),
  )
  followAnswers(() => session.isLogin && ranking.load())
  if (!session.isLogin) void toLogin()
  return { ranking, timingId }
}
