import { atOnceFor, createOutbox } from '@/calls/outbox'
import type { Reads } from '@/calls/reads'
import { endpoint } from '@/calls/request'
import { events } from '@/runtime'
import type { Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'
import { keepLastPlace } from './last-places'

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
  /** How much of it they have studied, as a percentage. */
  playProcess?: number
  /** The furthest place reached, as a percentage of the whole. */
  maxPlayProcess?: number
  /** 0 until the lesson has been finished once. */
  playEnd?: number
}

/** What the service is told of a member's studying. */
export interface LearningReport extends Omit<Place, 'playTime'> {
  /** Missing when they haven't moved in the film since the last report: another phone may tell a newer place. */
  playTime?: number
  /** The service counts each report once, however often it arrives. */
  reportId: string
  /** Of the service's record of the lesson. */
  id?: Id
  /** The lesson began before anybody knew where the member had stopped: the place may only move on, not back. */
  onlyForward?: boolean
  memberId: Id
  studiedAt: number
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

/** An event: the service has heard of all that was studied. */
export const LEARNED = 'learned'

const reads: Reads<VideoLog> = {
  playTime: 'number', totalTime: 'number', studiedAt: 'number', playProcess: 'number', maxPlayProcess: 'number', playEnd: 'number',
}

/** The records of a course, the last watched first. Without a list nobody knows whether there are any. */
export const getLogByCourseId = endpoint<VideoLog[]>('GET', '/api-pro/school/member/videoLog/getLogByCourseId', { reads, needed: true })
const addVideoLog = endpoint<VideoLog | null>('POST', '/api-pro/school/member/videoLog/addVideoLog', { reads })

/** What the service has refused at so many starts of the app is given up. */
const REFUSALS = 3

const reports = createOutbox<LearningReport>('learningReports', {
  send: ([report], flags) => addVideoLog({ ...report }, flags),
  refusal: (_, starts) => (starts >= REFUSALS ? 'final' : 'start'),
  settled([report], { data }) {
    const log = isRecord(data) ? ({ studiedAt: report!.studiedAt, ...data } as VideoLog) : undefined
    const reported: Reported = { log, isLast: !reports.hasDue() }
    events.emit(LEARNING_REPORTED, reported)
    if (reported.isLast) events.emit(LEARNED)
  },
})

/** What the service hasn't counted yet of the member who studies, the oldest first. */
export const waitingReports = reports.waiting

/** Sends what waits, one after another. */
export const sendReports = reports.sendAll

/** `isLeaving`: the page or the app is being left, and there may be no time for those before it. */
export function addReport(report: LearningReport, isLeaving: boolean): void {
  const hasEarlier = reports.hasDue()
  const { playTime } = report
  if (playTime !== undefined) keepLastPlace({ ...report, playTime })
  reports.keep(report.reportId, report, { memberId: report.memberId, time: report.studiedAt })
  // It goes once more in its turn, after those that are still on their way.
  if (isLeaving && hasEarlier) void addVideoLog({ ...report }, atOnceFor(report.memberId))
  void sendReports()
}
