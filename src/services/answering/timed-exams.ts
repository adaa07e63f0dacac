import { localTime } from '@/utils/dates'
import type { TimingExam } from './papers'

export type ExamStage = '未开始' | '进行中' | '已完成' | '已结束'

/** What an exam of the school is to its learner at this moment. */
export function stageOf({ startTime, endTime, isEnd }: TimingExam, now = Date.now()): ExamStage {
  if (Number(isEnd) === 1) return '已完成'
  if (now < localTime(startTime).getTime()) return '未开始'
  return now < localTime(endTime).getTime() ? '进行中' : '已结束'
}

/** From when to when it can be sat: the day once, where it is the same. */
export function periodText({ startTime, endTime }: Pick<TimingExam, 'startTime' | 'endTime'>): string {
  const [start, end] = [startTime, endTime].map((time) => time.slice(0, 16))
  return `${start} 至 ${start!.slice(0, 10) === end!.slice(0, 10) ? end!.slice(11) : end}`
}
