import { events, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'
import { endpoint, type Flags, type Reply } from './request'

/** Where a member is in a lesson. Times are in seconds. */
interface Place {
  /** The lesson's `chapterId`. */
  moduleId: Id
  playTime: number
  totalTime: number
  /** When they were there, in ms: of several places the newest holds. */
  studiedAt?: number
}

/** How far a member has come in one lesson, and where they stopped. */
export interface VideoLog extends Place {
  id?: Id
  /** Where they stopped, as a percentage of the whole. */
  playProcess?: number
  /** The furthest place reached, as a percentage of the whole. */
  maxPlayProcess?: number
  /** 0 until the lesson has been finished once. */
  playEnd?: number
}

/** What the service is told of a member's studying. */
export interface LearningReport extends Place {
  /** The service counts each report once, however often it arrives. */
  reportId: string
  /** Of the service's record of the lesson. */
  id?: Id
  /** The lesson began before anybody knew where the member had stopped: the place may only move on, not back. */
  onlyForward?: boolean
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

/** A service in trouble may refuse what it counts later. What it has refused at so many starts of the app is given up. */
const REFUSALS = 3

interface Waiting extends LearningReport {
  refusals?: number
}

/** What has been refused since the app was started. */
const refused = new Set<string>()

const stored = (): Waiting[] => rowsIn(storage.get<Waiting[]>(KEY) || []) ?? []

/** What the service hasn't counted yet of the member who studies, the oldest first. */
export const waitingReports = (): LearningReport[] => stored().filter(({ memberId }) => sameId(memberId, useSession().studentId))

const isOwn = ({ memberId }: LearningReport): boolean => sameId(memberId, useSession().uid)

/** What is still to be sent. While a login has lapsed that is nothing. */
const dueReports = (): LearningReport[] => stored().filter((report) => isOwn(report) && !refused.has(report.reportId))

/** A lapsed login is no answer, nor is what was said to another member who has signed in since. */
const isAnswer = ({ code }: Reply): boolean => typeof code === 'number' && code !== 401 && code !== 406

/** What stays of a refused report. */
function refuse(report: Waiting): Waiting[] {
  refused.add(report.reportId)
  const refusals = (report.refusals ?? 0) + 1
  return refusals < REFUSALS ? [{ ...report, refusals }] : []
}

async function send(report: LearningReport): Promise<void> {
  const reply = await addVideoLog({ ...report, refusals: undefined }, AT_ONCE)
  if (!isAnswer(reply) || !isOwn(report)) return
  const isCounted = reply.code === 200 || reply.code === 0
  const kept = isCounted ? [] : refuse(report)
  storage.set(KEY, stored().flatMap((other) => (other.reportId === report.reportId ? kept : other)))
  const log = isRecord(reply.data) ? { studiedAt: report.studiedAt, ...reply.data } : undefined
  const reported: Reported = { log, isLast: dueReports().length === 0 }
  events.emit(LEARNING_REPORTED, reported)
}

let isSending = false

/** Sends what waits, one after another. One that doesn't get through holds up none. */
export async function sendReports(): Promise<void> {
  if (isSending) return
  isSending = true
  const tried = new Set<string>()
  const next = (): LearningReport | undefined => dueReports().find(({ reportId }) => !tried.has(reportId))
  for (let report = next(); report; report = next()) {
    tried.add(report.reportId)
    await send(report)
  }
  isSending = false
}

/** `isLeaving`: the page or the app is being left, and there may be no time for those before it. */
export function addReport(report: LearningReport, isLeaving: boolean): void {
  const hasEarlier = dueReports().length > 0
  storage.set(KEY, [...stored(), report])
  // It goes once more in its turn, after those that are still on their way.
  if (isLeaving && hasEarlier) void addVideoLog({ ...report }, AT_ONCE)
  void sendReports()
}
