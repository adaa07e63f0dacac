import { useAnswer } from '@/page'
import { schoolNow, usePage } from '@/runtime'
import { schoolTime } from '@/utils/dates'
import { formatDate } from '@/utils/format-date'
import { ANSWERS_SAVED } from './kept-answers'
import { paperApi, type TimingExam } from './papers'

export type ExamStage = '未开始' | '进行中' | '已完成' | '已结束'

/** What an exam of the school is to its learner at this moment. */
export function stageOf({ startTime, endTime, isEnd }: TimingExam, now = schoolNow()): ExamStage {
  if (Number(isEnd) === 1) return '已完成'
  if (now < schoolTime(startTime).getTime()) return '未开始'
  return now < schoolTime(endTime).getTime() ? '进行中' : '已结束'
}

/** From when to when it can be sat: the day once, where it is the same. */
export function periodText({ startTime, endTime }: Pick<TimingExam, 'startTime' | 'endTime'>): string {
  const [start, end] = [schoolTime(startTime), schoolTime(endTime)].map((time) => formatDate(time, 'MM-DD HH:mm')) as [string, string]
  return `${start} 至 ${start.slice(0, 5) === end.slice(0, 5) ? end.slice(6) : end}`
}

/** How the learner has done in the exam that a page was opened with, and how all others. */
export function useTimingRanking() {
  const { timingId } = usePage<{ timingId: string }>().query
  const ranking = useAnswer(paperApi.getRanking, () => (timingId ? { timingId } : undefined), { closes: true, renewedBy: [ANSWERS_SAVED] })
  return { ranking, timingId }
}
