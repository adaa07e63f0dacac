import type { VideoLog } from './learning-records'

/** At which second a lesson goes on that has been watched before. */

const BEFORE_END = 2

/** Value of `objectType` of a course in which nobody gets further in a lesson than they have watched it, until it is finished. */
export const TASK = 2
export const NO_SKIPPING = '课程完成前，禁止拖动！'

/** A film that has been watched to its end goes on shortly before that. */
export const beforeEnd = ({ playTime, totalTime }: VideoLog): number => Math.min(playTime, (totalTime || Infinity) - BEFORE_END)

/** As a percentage, and in seconds. */
const NEARLY_OVER = 90
const LEAD = 10

/** Where a course is studied, a lesson that is nearly over goes on some time before. */
export function beforeNearlyOver({ playTime, totalTime, playProcess = 0 }: VideoLog): number {
  const process = totalTime ? Math.floor((playTime / totalTime) * 100) : playProcess
  return process > NEARLY_OVER ? playTime - LEAD : playTime
}
