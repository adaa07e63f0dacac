import { events, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'
import { endpoint, type Flags, type Reply } from './request'

/** How far a member has come in one lesson, and where they stopped. Times are in seconds. */
export interface VideoLog {
  id?: Id
  /** The lesson's `chapterId`. */
  moduleId: Id
  playTime: number
  totalTime: number
  /** The furthest place reached, as a percentage of the whole. */
  maxPlayProcess?: number
  /** 0 until the lesson has been finished once. */
  playEnd?: number
}

/** What the service is told of a member's studying. */
export interface LearningReport extends Pick<VideoLog, 'id' | 'moduleId' | 'playTime' | 'totalTime'> {
  /** The service counts each report once, however often it arrives. */
  reportId: string
  memberId: Id
  courseId: Id
  /** The package that the course was opened from. */
  mealId?: Id
  goodsId?: Id
  videoId?: Id | null
  definition: string
  /** Where the lesson was started. */
  initialTime: number
  /** The seconds studied since the last report. */
  countTimePlay: number
  /** 1: watched before the course was bought. */
  isAudition: number
}

/** An event: the service has answered a report, with its record of the lesson. `isLast`: it has heard of everything. */
export const LEARNING_REPORTED = 'learningReported'
export interface Reported {
  log?: VideoLog
  isLast: boolean
}

/** The records of a course, the last watched first. */
export const getLogByCourseId = endpoint<VideoLog[]>('GET', '/api-pro/school/member/videoLog/getLogByCourseId')
const addVideoLog = endpoint<VideoLog | null>('POST', '/api-pro/school/member/videoLog/addVideoLog')

/** Nothing may be awaited before the call: only then does it arrive although the app is being closed. */
const AT_ONCE: Flags = { quiet: true, noWait: true }

/** Where reports wait until the service has counted them. */
const KEY = 'learningReports'

const stored = (): LearningReport[] => rowsIn(storage.get<LearningReport[]>(KEY) || []) ?? []

const isOwn = ({ memberId }: LearningReport): boolean => sameId(memberId, useSession().uid)

/** What the service hasn't answered yet of the member who is signed in, the oldest first. */
export const waitingReports = (): LearningReport[] => stored().filter(isOwn)

/** Counted or refused. A lapsed login is no refusal, nor is what was said to another member who has signed in since. */
const isSettled = ({ code }: Reply, report: LearningReport): boolean =>
  typeof code === 'number' && code !== 401 && code !== 406 && isOwn(report)

async function send(report: LearningReport): Promise<void> {
  const reply = await addVideoLog({ ...report }, AT_ONCE)
  if (!isSettled(reply, report)) return
  storage.set(KEY, stored().filter(({ reportId }) => reportId !== report.reportId))
  const reported: Reported = { log: isRecord(reply.data) ? reply.data : undefined, isLast: waitingReports().length === 0 }
  events.emit(LEARNING_REPORTED, reported)
}

let isSending = false

/** Sends what waits, one after another. One that doesn't get through holds up none. */
export async function sendReports(): Promise<void> {
  if (isSending) return
  isSending = true
  const tried = new Set<string>()
  const next = (): LearningReport | undefined => waitingReports().find(({ reportId }) => !tried.has(reportId))
  for (let report = next(); report; report = next()) {
    tried.add(report.reportId)
    await send(report)
  }
  isSending = false
}

/** `isLeaving`: the page or the app is being left, and there may be no time for those before it. */
export function addReport(report: LearningReport, isLeaving: boolean): void {
  // One that arrives late must not take the learner back to where they were then.
  const { memberId, moduleId, playTime } = report
  const earlier = stored().map((other) => (sameId(other.memberId, memberId) && sameId(other.moduleId, moduleId) ? { ...other, playTime } : other))
  storage.set(KEY, [...earlier, report])
  // It goes once more in its turn, after those that are still on their way.
  if (isLeaving && earlier.some(isOwn)) void addVideoLog({ ...report }, AT_ONCE)
  void sendReports()
}
