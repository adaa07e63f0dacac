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
  /** The place that the school has told last. */
  heard?: number
  /** How far the learner has got since: they may have gone back. */
  furthest?: number
  /** The seconds studied here that the school hasn't been told of. */
  seconds?: number
  /** A report without an answer, and since when, in ms; 0 once it has failed. */
  sent?: { playTime: number; seconds: number; at: number }
}

/** An event: the service has heard of all that was studied of a course. */
export const LEARNED = 'learned'

const reads: Reads<VideoLog> = { playTime: 'number', totalTime: 'number', playProcess: 'number', maxPlayProcess: 'number', playEnd: 'number' }

/** Schools tell much more of each lesson than the phone has room for. */
const FIELDS = ['id', 'moduleId', 'playTime', 'totalTime', 'playProcess', 'maxPlayProcess', 'playEnd'] as const

/** The records of a course, the last watched first. */
export const getLogByCourseId = endpoint<VideoLog[]>('GET', '/api-pro/school/member/videoLog/getLogByCourseId', { reads, quiet: true })
const addVideoLog = endpoint<VideoLog | null>('POST', '/api-pro/school/member/videoLog/addVideoLog', { reads, quiet: true, once: true, noWait: true })

/** In ms. A film waits no longer for the place where the learner stopped. */
const PATIENCE = 3000

/**
 * In ms. After that nothing is on its way any more, and what the school has said is no news: another phone may have gone on. A film
 * that runs asks each minute, and waits a little for the answer.
 */
const OLD = (ONE_MINUTE + 10) * 1000
const isRecent = (time = 0): boolean => Math.abs(Date.now() - time) < OLD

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

/** The school has yet to be told, or to say whether it has been. */
const isDue = (record: LessonRecord): boolean => Boolean(record.seconds) || hasMoved(record)
const hasMoved = ({ studied, playTime, heard, sent }: LessonRecord): boolean => Boolean(sent || (studied && playTime !== heard))

/** Lessons of which the school has refused to hear. It is told again at the app's next start, or once they are studied on. */
const refused = new Set<string>()

/** The seconds of a film that stood still wait until it goes on, unless it was watched last: the school takes what it hears of last for that. */
const dueOf = (key: string): LessonRecord[] =>
  read(key).filter((record, index) => (index ? hasMoved(record) : isDue(record)) && !refused.has(`${key} ${record.moduleId}`))

function change(key: string, id: Id, changed: (record: LessonRecord) => Partial<LessonRecord>): void {
  write(
    key,
    read(key).map((record) => (sameId(record.moduleId, id) ? { ...record, ...changed(record) } : record)),
  )
}

/** What a report that has come to nothing was to tell is to be told once more. */
const takenBack = ({ furthest = 0, seconds = 0, sent }: LessonRecord): Partial<LessonRecord> =>
  sent ? { furthest: Math.max(furthest, sent.playTime), seconds: seconds + sent.seconds, sent: undefined } : {}

/** The phone's record of a lesson, once the school has told its own, if it has one. */
function merge(own: LessonRecord, row?: VideoLog): LessonRecord {
  const { heard, sent, playTime } = own
  // A lesson that a school lists under another course, or no more, stands where it was.
  const there = row?.playTime ?? heard
  const told = sent?.playTime ?? heard
  const known = { ...own, ...filled(row), playTime }
  if (there === told) return { ...known, heard: there, sent: undefined }
  if (sent && there === heard && isRecent(sent.at)) return known
  // Somebody who has gone on from before a report that has failed shows, too, that it never arrived.
  const isLost = there === heard || (sent?.at === 0 && there! > (heard ?? 0) && there! < sent.playTime)
  if (isLost) return merge({ ...own, ...takenBack(own) }, row)
  // Who hasn't moved here since may have gone back there; else nobody loses what they have watched.
  return { ...known, playTime: playTime === told ? there! : Math.max(playTime, there!), heard: there, sent: undefined }
}

/** When the school was last asked about a course, in ms. */
const asked = new Map<string, number>()

/** Without asking first. Where the learner stands still, another phone may have gone on: that one's place isn't to be lost. */
const mayTell = (key: string): boolean => isRecent(asked.get(key)) && dueOf(key).every(({ playTime, heard, sent }) => playTime !== heard && !sent)

async function hear(key: string): Promise<boolean> {
  const [, memberId, courseId] = key.split(':')
  const [before, at] = [read(key), Date.now()]
  const { data, refusal } = await outcomeOf(getLogByCourseId({ courseId, userId: memberId }, { memberId }))
  // No call takes so long: the phone has stood still.
  if (!isRecent(at)) return hear(key)
  const rows = refusal ? undefined : rowsIn(data)?.map((row): VideoLog => pick(row, FIELDS))
  if (!rows) return false
  asked.set(key, at)
  // What another window has heard since is newer.
  const own = read(key).map((record) => (find(before, record.moduleId)?.heard === record.heard ? merge(record, find(rows, record.moduleId)) : record))
  const told = rows.map((row) => find(own, row.moduleId) ?? { ...row, heard: row.playTime })
  // What was watched here last, and the school has yet to hear of, goes before all else.
  const known = own.findIndex((record) => !hasMoved(record))
  write(
    key,
    uniqueBy([...own.slice(0, known < 0 ? own.length : known), ...told, ...own], ({ moduleId }) => String(moduleId)),
  )
  return true
}

/** Returns whether the school can be told more. */
async function send(key: string, moduleId: Id): Promise<boolean> {
  if (isOffline() || !isRecent(asked.get(key))) return false
  const [, memberId] = key.split(':')
  const { id, playTime: stopped, furthest = 0, totalTime, seconds = 0, studied, sent: former } = find(read(key), moduleId)!
  // While nobody can tell whether a report has arrived, the next one waits.
  if (former) return true
  // What was watched to its end is finished, also if it was begun once more since.
  const playTime = Math.max(stopped, furthest)
  const sent = { playTime, seconds, at: Date.now() }
  change(key, moduleId, () => ({ sent, furthest: 0, seconds: 0 }))
  const report = { ...studied, id, memberId, moduleId, playTime, totalTime, countTimePlay: seconds }
  const { data, refusal } = await outcomeOf(addVideoLog(report, { memberId }))
  const row = isRecord(data) ? pick(data, FIELDS) : undefined
  const now = row?.playTime ?? playTime
  change(key, moduleId, (own) => {
    // The school has told of it meanwhile.
    if (own.sent?.at !== sent.at) return {}
    if (!refusal) return { ...filled(row), heard: now, playTime: own.playTime === playTime ? now : own.playTime, sent: undefined }
    // Unless it has arrived by now, it never will.
    return isRefused(refusal) || isLoginDue(refusal) ? takenBack(own) : { sent: { ...sent, at: 0 } }
  })
  if (isRefused(refusal)) refused.add(`${key} ${moduleId}`)
  if (refusal) return isRefused(refusal)
  // Where the phone has no room for the answer, what it has stored before would count once more at the next start.
  if (!storage.isKept(key) && !read(key).some(isDue)) storage.set(key, read(key))
  return isDue(find(read(key), moduleId)!) ? send(key, moduleId) : true
}

/** The oldest first. */
async function tell(key: string, asks: boolean): Promise<void> {
  if (!dueOf(key).length || (asks && !(await hear(key)))) return
  const untold = dueOf(key)
  for (const { moduleId } of untold.reverse()) if (!(await send(key, moduleId))) return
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

/**
 * Tells the school what the phone knows and it doesn't, of all courses that the member has studied. `isLeaving`: the app may be
 * about to end.
 */
export function sendReports(isLeaving = false): void {
  const { uid } = useSession()
  for (const key of uid && !isOffline() ? storage.keys(keyOf(uid, '')) : []) {
    // A last report arrives although the app is being closed, but only if nothing is awaited before it.
    const isLast = isLeaving && mayTell(key)
    if (!dueOf(key).length || (waiting.has(key) && !isLast)) continue
    waiting.add(key)
    void inTurn(key, () => (waiting.delete(key), tell(key, !isLast)), isLast)
  }
}

interface Place {
  moduleId: Id
  /** Without it the learner stays where they had stopped. */
  playTime?: number
  totalTime: number
}

/** The learner has studied a lesson of the course for so many `seconds` more. The school hears of it by `sendReports()`. */
export function keepPlace(courseId: Id, place: Place, studied: Studied, seconds: number): void {
  const key = keyOf(useSession().studentId, courseId)
  const records = read(key)
  const former = find(records, place.moduleId)
  const playTime = place.playTime ?? former?.playTime ?? studied.initialTime
  const playProcess = Math.max(former?.playProcess ?? 0, Math.floor((playTime / place.totalTime) * 100))
  const playEnd = former?.playEnd || Number(playTime >= place.totalTime)
  const furthest = playTime === former?.playTime ? former.furthest : Math.max(former?.furthest ?? 0, playTime)
  const sum = (former?.seconds ?? 0) + seconds
  const record = { ...former, ...place, playTime, playProcess, playEnd, furthest, studied, seconds: sum }
  const isStill = former && place.playTime === undefined
  write(key, isStill ? records.map((other) => (other === former ? record : other)) : [record, ...records.filter((other) => other !== former)])
  refused.delete(`${key} ${place.moduleId}`)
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
