import { findDownload } from '@/services/downloads/lists'
import { useDownloads } from '@/store/downloads'
import type { Chapter } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import type { VideoLog } from './learning-reports'

/** At which second a lesson goes on that has been watched before. */

const BEFORE_END = 2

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

/** Where the learner has stopped in a lesson, as the phone notes it beside the film that lies there. */
export function keptLog(lesson: Chapter): VideoLog {
  const { initialTime: playTime = 0, playProgress: playProcess } = findDownload(lesson) ?? {}
  return { moduleId: lesson.chapterId, playTime, playProcess, totalTime: 0 }
}

/** Where a member has stopped in lessons that they watched last without a network. */
export const offlineLogs = (memberId: Id): VideoLog[] =>
  useDownloads().downloadArr.flatMap(({ chapterId: moduleId, initialTime: playTime = 0, playProgress: playProcess, offline }) =>
    offline && sameId(offline.memberId, memberId) ? { moduleId, playTime, playProcess, totalTime: offline.totalTime, studiedAt: offline.studiedAt } : [],
  )
