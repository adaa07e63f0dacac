import { computed, reactive, shallowRef } from 'vue'
import { endpoint, isLoginDue, isRefused, outcomeOf, tellOfNoRoom, type Reads } from '@/calls'
import { events, isOffline, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { filled } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'
import { pick } from '@/utils/pick'
import { isRecord, rowsIn } from '@/utils/records'
import { pause } from '@/utils/time'
import { ONE_MINUTE } from './study-time'

/**
 * How far members have come in their lessons. The phone keeps one record of each, which whatever plays the lesson writes, with
 * a network and without. When it speaks with the school the two are merged: phones share no clock, so a place that the school
 * has neither told this phone nor heard from it is that of another one.
 */

/** How far a member has come in one lesson, and where they stopped, in seconds. */
export interface VideoLog {
  id?: Id
  /** The lesson's `chapterId`. */
  moduleId: Id
  playTime: number
  totalTime: number
  /** How much of it they have studied, as a percentage. */
  playProcess?: number
  /** The furthest place reached, as a percentage of the whole. */
  maxPlayProcess?: number
  /** 0 until the lesson has been finished once. */
  playEnd?: number
}

/** What a report says of a lesson besides. */
export interface Studied {
  courseId: Id
  /** The package that the course was opened from. */
  mealId?: Id
  goodsId?: Id
  videoId?: Id | null
  definition: string
  /** Where the lesson was started. */
  initialTime: number
  /** 1: watched before the course was bought. */
  isAudition: number
}

interface LessonRecord extends VideoLog {
  studied?: Studied
  /** The place that the school has told last, and the one that it was told since, until it answers. */
  heard?: number
  told?: number
  /** How far the learner has got since: they may have gone back. */
  furthest?: number
  /** The seconds studied here that the school hasn't been told of, and those that are on their way. */
  seconds?: number
  sent?: number
  /** Since when, in ms; 0 once their report has failed. */
  sentAt?: number
}

/** An event: the service has heard of all that was studied of a course. */
export const LEARNED = 'learned'

/** An event: a lesson was watched on another phone meanwhile. Without a `former` record this one knew nothing of it. */
export const MOVED = 'movedElsewhere'
export interface Moved {
  log: VideoLog
  former?: VideoLog
}

const reads: Reads<VideoLog> = { playTime: 'number', totalTime: 'number', playProcess: 'number', maxPlayProcess: 'number', playEnd: 'number' }

/** Schools tell much more of each lesson than the phone has room for. */
const FIELDS = ['id', 'moduleId', 'playTime', 'totalTime', 'playProcess', 'maxPlayProcess', 'playEnd'] as const

/** The records of a course, the last watched first. */
export const getLogByCourseId = endpoint<VideoLog[]>('GET', '/api-pro/school/member/videoLog/getLogByCourseId', { reads, quiet: true })
const addVideoLog = endpoint<VideoLog | null>('POST', '/api-pro/school/member/videoLog/addVideoLog', { reads, quiet: true, once: true, noWait: true })

/** In ms. A film waits no longer for the place where the learner stopped. */
const PATIENCE = 3000

/** In ms. So long a report may be on its way, also from another window, or from before a reload. */
const ON_ITS_WAY = 10_000

/** In ms. No call takes so long: the phone has stood still, and what it reads now is no news any more. */
const STANDSTILL = 60_000

/** Under which the records of a member's course lie, the last watched first. */
const keyOf = (memberId: Id, courseId: Id): string => `lessonRecords:${memberId}:${courseId}`

/** What shows records follows it. */
const changes = shallowRef(0)

function read(key: string): LessonRecord[] {
  void changes.value
  return storage.get<LessonRecord[]>(key) || []
}

function write(key: string, records: LessonRecord[]): void {
  storage.set(key, records, true)
  changes.value++
}

const find = <Log extends VideoLog>(logs: Log[], id: Id): Log | undefined => logs.find(({ moduleId }) => sameId(moduleId, id))

/** The school has yet to be told. */
const isDue = ({ studied, playTime, heard, told = heard, seconds }: LessonRecord): boolean => Boolean(seconds || (studied && playTime !== told))

/** Lessons of which the school has refused to hear. It is told again at the app's next start, or once they are studied on. */
const refused = new Set<string>()

const dueOf = (key: string): LessonRecord[] => read(key).filter((record) => isDue(record) && !refused.has(`${key} ${record.moduleId}`))

function change(key: string, id: Id, changed: (record: LessonRecord) => Partial<LessonRecord>): void {
  write(
    key,
    read(key).map((record) => (sameId(record.moduleId, id) ? { ...record, ...changed(record) } : record)),
  )
}

/** The phone's record of a lesson, once the school has told its own, if it has one. */
function merge(own: LessonRecord, row?: VideoLog): LessonRecord {
  const { heard, told = heard, furthest = 0, seconds = 0, sent = 0, sentAt } = own
  // A lesson that a school lists under another course, or no more, stands where it was.
  const there = row?.playTime ?? heard
  const hasFailed = sentAt === 0
  // The school has moved from where it was, if at all, only as far as somebody who has gone on from there.
  const isUntold = there === heard ? told !== heard || (hasFailed && sent > 0) : hasFailed && there! > (heard ?? 0) && there! < (told ?? 0)
  if (isUntold && Math.abs(Date.now() - (sentAt ?? 0)) < ON_ITS_WAY) return { ...own, ...filled(row), playTime: own.playTime, heard }
  const isOthers = there !== undefined && there !== heard && there !== told
  // Who hasn't moved here since may have gone back there; else nobody loses what they have watched. The app that is closed never
  // hears the answer to its last report, which has arrived all the same.
  const hasMoved = own.playTime !== heard && (isUntold || own.playTime !== told)
  const playTime = isOthers ? (hasMoved ? Math.max(own.playTime, there) : there) : own.playTime
  const untold = isUntold ? { furthest: Math.max(furthest, told ?? 0), seconds: seconds + sent } : {}
  return { ...own, ...filled(row), playTime, heard: there, told: undefined, sent: 0, ...untold }
}

/** Courses of which the school has been asked, and has answered all that it was told since. */
const agreed = new Set<string>()

async function hear(key: string): Promise<boolean> {
  agreed.delete(key)
  const [, memberId, courseId] = key.split(':')
  const [asked, askedAt] = [read(key), Date.now()]
  const { data, refusal } = await outcomeOf(getLogByCourseId({ courseId, userId: memberId }, { memberId }))
  if (Date.now() - askedAt > STANDSTILL) return hear(key)
  const rows = refusal ? undefined : rowsIn(data)?.map((row): VideoLog => pick(row, FIELDS))
  if (!rows) return false
  const before = read(key)
  // What another window has heard since is newer.
  const own = before.map((record) => (find(asked, record.moduleId)?.heard === record.heard ? merge(record, find(rows, record.moduleId)) : record))
  const told = rows.map((row) => find(own, row.moduleId) ?? { ...row, heard: row.playTime })
  // What was watched here last, and the school has yet to hear of, goes before all else.
  const known = own.findIndex((record) => !isDue(record))
  const records = uniqueBy([...own.slice(0, known < 0 ? own.length : known), ...told, ...own], ({ moduleId }) => String(moduleId))
  write(key, records)
  if (own.every(({ told }) => told === undefined)) agreed.add(key)
  for (const log of records) {
    const former = find(before, log.moduleId)
    if (log.playTime !== former?.playTime) events.emit(MOVED, { log, former } satisfies Moved)
  }
  return true
}

/** Returns whether the school has answered, be it with a refusal. */
async function send(key: string, moduleId: Id): Promise<boolean> {
  if (isOffline()) return false
  const [, memberId] = key.split(':')
  const { id, playTime: stopped, furthest = 0, totalTime, seconds = 0, studied } = find(read(key), moduleId)!
  // What was watched to its end is finished, also if it was begun once more since.
  const playTime = Math.max(stopped, furthest)
  change(key, moduleId, ({ sent = 0 }) => ({ told: playTime, furthest: 0, sent: sent + seconds, sentAt: Date.now(), seconds: 0 }))
  const report = { ...studied, id, memberId, moduleId, playTime, totalTime, countTimePlay: seconds }
  const { data, refusal } = await outcomeOf(addVideoLog(report, { memberId }))
  const isCounted = !refusal
  const hasLapsed = isLoginDue(refusal)
  const isAnswered = isCounted || hasLapsed || isRefused(refusal)
  if (hasLapsed || !isAnswered) agreed.delete(key)
  if (!isAnswered) {
    // Unless it has arrived by now, it never will.
    change(key, moduleId, () => ({ sentAt: 0 }))
    return false
  }
  const row = isCounted && isRecord(data) ? pick(data, FIELDS) : undefined
  const heard = row?.playTime ?? playTime
  change(key, moduleId, (own) => ({
    ...filled(row),
    ...(isCounted
      ? { heard, playTime: own.playTime === playTime ? heard : own.playTime }
      : { furthest: Math.max(own.furthest ?? 0, playTime), seconds: (own.seconds ?? 0) + seconds }),
    told: own.told === playTime ? undefined : own.told,
    sent: Math.max(0, (own.sent ?? 0) - seconds),
  }))
  if (!isCounted && !hasLapsed) refused.add(`${key} ${moduleId}`)
  if (!isCounted) return !hasLapsed
  // Where the phone has no room for the answer, what it has stored before would count once more at the next start.
  if (!storage.isKept(key) && !read(key).some((record) => isDue(record) || record.sent)) storage.set(key, read(key))
  // What goes to the school at the same time may arrive in another order, and the last to arrive holds there.
  const now = find(read(key), moduleId)!
  return isDue(now) && !now.sent && now.told === undefined ? send(key, moduleId) : true
}

/** Where the learner stands still, another phone may have gone on: that one's place isn't to be lost. */
const mayTell = (key: string): boolean => agreed.has(key) && !dueOf(key).some(({ playTime, heard }) => playTime === heard)

/** The oldest first. */
async function tell(key: string): Promise<void> {
  if (!mayTell(key) && !(await hear(key))) return
  // While nobody can tell whether a report has arrived, the next one about that lesson waits.
  const untold = dueOf(key).filter(({ told }) => agreed.has(key) || told === undefined)
  const since = Date.now()
  for (const { moduleId } of untold.reverse()) if (Date.now() - since > STANDSTILL || !(await send(key, moduleId))) return
  // The school takes what it hears of last for what was watched last.
  const [last] = read(key)
  const isTold = last?.studied && !isDue(last) && !untold.some(({ moduleId }) => moduleId === last.moduleId)
  if (untold.length && isTold) await send(key, last.moduleId)
  events.emit(LEARNED)
}

/** The calls about a course go one after another: an older answer would undo a newer one. */
const calls = new Map<string, Promise<unknown>>()

function inTurn<Answer>(key: string, call: () => Promise<Answer>, atOnce = false): Promise<Answer> {
  const before = calls.get(key)
  const answer = before && !atOnce ? before.then(call) : call()
  const all = Promise.all([before, answer])
  calls.set(key, all)
  void all.then(() => calls.get(key) === all && calls.delete(key))
  return answer
}

const waiting = new Set<string>()

/** Tells the school what the phone knows and it doesn't, of all courses that the member has studied. */
export function sendReports(): void {
  // By the time that it is back another phone may have gone on.
  if (isOffline()) return agreed.clear()
  const { uid } = useSession()
  for (const key of uid ? storage.keys(keyOf(uid, '')) : []) {
    const isInDoubt = !agreed.has(key) && read(key).some(({ told }) => told !== undefined)
    if (waiting.has(key) || !(isInDoubt || dueOf(key).length)) continue
    waiting.add(key)
    // A last report arrives although the app is being closed, but only if nothing is awaited before it. Of a lesson that the school
    // has no record of yet, a second one would make another.
    const mayOvertake = mayTell(key) && dueOf(key).every(({ id }) => id)
    void inTurn(key, () => (waiting.delete(key), tell(key)), mayOvertake)
  }
}

interface Place {
  moduleId: Id
  /** Without it the learner stays where they had stopped. */
  playTime?: number
  totalTime: number
}

/** The learner has studied a lesson of the course for so many `seconds` more. `isSilent`: the school hears of it later. */
export function keepPlace(courseId: Id, place: Place, studied: Studied, seconds: number, isSilent = false): void {
  const key = keyOf(useSession().studentId, courseId)
  const records = read(key)
  const former = find(records, place.moduleId)
  const playTime = place.playTime ?? former?.playTime ?? studied.initialTime
  const playProcess = Math.max(former?.playProcess ?? 0, Math.floor((playTime / place.totalTime) * 100))
  const playEnd = former?.playEnd || Number(playTime >= place.totalTime)
  const furthest = Math.max(former?.furthest ?? 0, playTime)
  const sum = (former?.seconds ?? 0) + seconds
  const record = { ...former, ...place, playTime, playProcess, playEnd, furthest, studied, seconds: sum }
  write(key, [record, ...records.filter((other) => other !== former)])
  refused.delete(`${key} ${place.moduleId}`)
  // Who has studied on for a minute hears first whether another phone has gone further.
  if (isSilent || seconds >= ONE_MINUTE) agreed.delete(key)
  if (!isSilent) sendReports()
  if (!storage.isKept(key)) void tellOfNoRoom(() => storage.isKept(key) || !read(key).some(isDue))
}

/** A lesson has gone on to that second where the phone couldn't follow; `withinFilm`: only if it isn't over by then. */
export function goOnTo(memberId: Id, moduleId: Id, second: number, withinFilm: boolean): void {
  for (const key of storage.keys(keyOf(memberId, '')))
    if (find(read(key), moduleId))
      change(key, moduleId, ({ totalTime, furthest = 0 }) => {
        if (withinFilm && second > totalTime) return {}
        const playTime = Math.min(second, totalTime)
        return { playTime, furthest: Math.max(furthest, playTime) }
      })
}

/** How far the learner has come in a course, the lesson watched last first. */
export const learningRecords = (courseId: Id): VideoLog[] => read(keyOf(useSession().studentId, courseId))

/** The same of a page's course, which can be asked for anew. */
export function useLearningRecords(courseId: () => Id) {
  const session = useSession()
  const key = computed(() => keyOf(session.studentId, courseId()))
  const heardOf = shallowRef('')
  const videoLogs = computed(() => learningRecords(courseId()))

  /** The school has told what it knows. */
  const isRead = (): boolean => heardOf.value === key.value

  let latest: { inTime: Promise<unknown>; isOver: boolean } | undefined

  function load(): Promise<unknown> {
    const asked = key.value
    const answered = session.isLogin && courseId() ? inTurn(asked, () => hear(asked)) : Promise.resolve(false)
    const call = { inTime: Promise.race([answered, pause(PATIENCE)]), isOver: false }
    void answered.then((isHeard) => {
      call.isOver = true
      if (isHeard) heardOf.value = asked
    })
    latest = call
    return call.inTime
  }

  return reactive({
    videoLogs,
    find: (lesson: Id) => find(videoLogs.value, lesson),
    isRead,
    /** Nobody waits for them longer than `PATIENCE`, nor twice for the same call. */
    load,
    inTime: () => (isRead() ? undefined : latest?.inTime),
    /** Once they have been asked for: anew, since the learner may have gone on somewhere else, or only if that has failed. */
    loadAgain: (onlyIfFailed = false) => void (latest && (!onlyIfFailed || (latest.isOver && !isRead())) && load()),
  })
}

/** Of how many lessons the school has yet to be told. */
export const untoldLessons = (): number => storage.keys(keyOf(useSession().studentId, '')).flatMap(dueOf).length
