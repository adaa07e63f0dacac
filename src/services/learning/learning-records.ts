import { shallowReactive, shallowRef, watch } from 'vue'
import { schoolNow, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { newest } from '@/utils/time'
import { lastPlaces } from './last-places'
import { getLogByCourseId, LEARNING_REPORTED, waitingReports, type LearningReport, type Reported, type VideoLog } from './learning-reports'
import { offlineLogs } from './resume'

const logOf = (id: Id, logs: VideoLog[]): VideoLog | undefined => logs.find(({ moduleId }) => sameId(moduleId, id))

const timeOf = ({ studiedAt = 0 }: VideoLog): number => studiedAt

/** One for each lesson, the newest, whatever came last; and the last watched first. */
function merge(known: VideoLog[], others: (VideoLog & Pick<LearningReport, 'onlyForward'>)[]): VideoLog[] {
  let logs = known
  for (const { onlyForward, ...log } of others) {
    const former = logOf(log.moduleId, logs)
    if (former && (timeOf(former) > timeOf(log) || (onlyForward && former.playTime >= log.playTime))) continue
    const studiedAt = onlyForward && !former ? 0 : log.studiedAt
    logs = [...logs.filter((other) => other !== former), { ...former, ...log, studiedAt }]
  }
  return [...logs].sort((one, other) => timeOf(other) - timeOf(one))
}

/** Without a network a lesson may have begun anew because the phone knew no better, so it only moves on. */
function withOffline(known: VideoLog[], memberId: Id): VideoLog[] {
  const further = offlineLogs(memberId).flatMap((log) => {
    const former = logOf(log.moduleId, known)
    return former && former.playTime >= log.playTime ? [] : { ...log, ...former, playTime: log.playTime, studiedAt: log.studiedAt }
  })
  return further.length ? merge(known, further) : known
}

/** How far the learner has come in the lessons of a page's course. */
export function useLearningRecords(courseId: () => Id) {
  const page = usePage()
  const session = useSession()
  const ask = newest(getLogByCourseId)
  /** The course whose records have been read. */
  const readCourse = shallowRef<Id>()

  const records = shallowReactive({
    /** As the service knows them, the last watched first. */
    videoLogs: [] as VideoLog[],
  })

  const take = (logs: VideoLog[]): void => void (records.videoLogs = merge(records.videoLogs, logs))

  page.on<Reported>(LEARNING_REPORTED, ({ log }) => log && take([log]))
  watch(
    () => session.studentId,
    () => {
      records.videoLogs = []
      readCourse.value = undefined
    },
  )

  /** What has been reported while they were on their way is newer. */
  async function load(): Promise<void> {
    const asked = { courseId: courseId(), userId: session.uid }
    // A service that doesn't say when has heard of all but what waits.
    const studiedAt = waitingReports().length ? 0 : schoolNow()
    const reply = session.isLogin && (await ask(asked, { quiet: true }))
    if (!reply || reply.code !== 200 || !sameId(asked.userId, session.uid)) return
    take((rowsIn(reply.data) ?? []).map((log) => ({ studiedAt, ...log })))
    readCourse.value = asked.courseId
  }

  const isRead = (): boolean => readCourse.value !== undefined && sameId(readCourse.value, courseId())

  /** With what the service hasn't heard of yet; until it has told what it knows, also with what the phone remembers. */
  function all(): VideoLog[] {
    const waiting = waitingReports().flatMap(({ moduleId, playTime, totalTime, studiedAt, onlyForward }) =>
      playTime === undefined ? [] : { moduleId, playTime, totalTime, studiedAt, onlyForward },
    )
    const known = withOffline(merge(records.videoLogs, waiting), session.studentId)
    return isRead() ? known : [...known, ...lastPlaces(session.studentId).filter(({ moduleId }) => !logOf(moduleId, known))]
  }

  return Object.assign(records, {
    load,
    all,
    /** Where the learner has stopped in a lesson. */
    find: (lesson: Id) => logOf(lesson, all()),
    /** Until then nobody knows whether there are any. */
    isRead,
  })
}
