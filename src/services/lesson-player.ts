import { shallowReactive, watch } from 'vue'
import { onNetworkChange, toast, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { newest, pause } from '@/utils/time'
import { ARTICLE, firstLesson, isLiveRoom, isVideo, lessonsOf, liveNow, nextLesson, playableLessons, refusal, type Viewer } from './chapters'
import { getVideoUrls, type Chapter, type PlayUrl } from './course-api'
import { getLogByCourseId, LEARNING_REPORTED, waitingReports, type Reported, type VideoLog } from './learning-reports'
import { mayOpenLive, openLive } from './live-rooms'
import { useStudyTime, type Studied } from './study-time'

/** The course whose lessons are played, as it is at the moment. */
export interface PlayedCourse extends Pick<Studied, 'goodsId' | 'mealId' | 'isAudition'> {
  /** The one whose chapters show: one of a package, or another year of the page's own. */
  courseId: Id
  /** The page's own. */
  pageCourseId: Id
  chapters: Chapter[]
  viewer: Viewer
  /** 2: a task course, in which nobody skips ahead. */
  objectType?: number
  /** Why nothing may start at the moment, whatever the lesson. */
  obstacle?: string
}

/** Where to go on in place of where the learner stopped last. */
export interface Wanted {
  moduleId?: Id
  /** In seconds; a record of that lesson goes before it. */
  playTime?: number
}

/** A film that has been watched to its end goes on shortly before that. */
const BEFORE_END = 2

const beforeEnd = ({ playTime, totalTime }: VideoLog): number => Math.min(playTime, (totalTime || Infinity) - BEFORE_END)

/** In ms. A film waits no longer for the records of where the learner stopped. */
const PATIENCE = 3000

/** Links and services may name anything. */
const toSecond = (value: unknown): number => (Number.isFinite(Number(value)) ? Math.max(0, Number(value)) : 0)

const logOf = (id: Id, logs: VideoLog[]): VideoLog | undefined => logs.find(({ moduleId }) => sameId(moduleId, id))

const timeOf = ({ studiedAt = 0 }: VideoLog): number => studiedAt

/** One for each lesson, the newest, whatever came last; and the last watched first. */
function merge(known: VideoLog[], others: (VideoLog & Pick<Studied, 'onlyForward'>)[]): VideoLog[] {
  let logs = known
  for (const { onlyForward, ...log } of others) {
    const former = logOf(log.moduleId, logs)
    if (former && (timeOf(former) > timeOf(log) || (onlyForward && former.playTime >= log.playTime))) continue
    const studiedAt = onlyForward && !former ? 0 : log.studiedAt
    logs = [...logs.filter((other) => other !== former), { ...former, ...log, studiedAt }]
  }
  return [...logs].sort((one, other) => timeOf(other) - timeOf(one))
}

/**
 * Plays the lessons of a page's course, and reports what the learner studies. The page hands on the player's events.
 * `resumeAt`: the second at which a lesson with a record goes on.
 */
export function useLessonPlayer(course: () => PlayedCourse, { resumeAt = beforeEnd }: { resumeAt?: (log: VideoLog) => number } = {}) {
  const page = usePage()
  const session = useSession()
  const askLogs = newest(getLogByCourseId)
  /** The course whose records have been read. */
  let recordedCourse: Id | undefined
  /** The member at whose place the lesson has begun. */
  let placedMember: Id | undefined
  /** The film can't be played from its address any more. */
  let isBroken = false
  /** No answer came when a lesson was to start. */
  let isUnheard = false
  /** The newest choice of a lesson, by the learner or by itself: answers to an earlier one come too late. */
  let latest = 0

  const state = shallowReactive({
    /** What the player plays. Title, ids, address and start change together. */
    lesson: undefined as ReturnType<typeof setUp> | undefined,
    /** Where the film is, and its length; 0 until that is known. */
    place: { playTime: 0, totalTime: 0 },
    /** The lesson that the list marks. */
    playChapterId: '' as Id,
    /** The one that has been chosen, while its address is on its way. */
    startingId: '' as Id,
    /** The course has been opened, and what it goes on with is being settled. */
    isResuming: false,
    /** Tries once more to start what couldn't. */
    startAgain: undefined as (() => void) | undefined,
    /** The live lesson that is on the air, or that the learner has opened last. */
    liveChapterIn: undefined as Chapter | undefined,
    /** The last lesson has ended. */
    playEnd: false,
    /** How far the learner has come in each lesson, as the service knows it. */
    videoLogs: [] as VideoLog[],
  })

  page.on<Reported>(LEARNING_REPORTED, ({ log }) => log && (state.videoLogs = merge(state.videoLogs, [log])))
  page.onUnload(onNetworkChange((type) => void (type !== 'none' && isUnheard && state.startAgain?.())))
  watch(
    () => session.studentId,
    () => {
      state.videoLogs = []
      recordedCourse = undefined
    },
  )

  /** With what the service hasn't heard of yet. */
  const logs = (): VideoLog[] =>
    merge(
      state.videoLogs,
      waitingReports().map(({ moduleId, playTime, totalTime, studiedAt, onlyForward }) => ({ moduleId, playTime, totalTime, studiedAt, onlyForward })),
    )

  const reportLesson = useStudyTime(() => {
    const studied = state.lesson?.studied
    if (!studied) return undefined
    const onlyForward = sameId(placedMember, session.studentId) ? undefined : true
    return { ...studied, ...state.place, onlyForward, id: logOf(studied.moduleId, state.videoLogs)?.id }
  })

  const isCurrent = ({ chapterId }: Chapter): boolean => state.lesson !== undefined && sameId(chapterId, state.lesson.videoParams.chapterId)

  function setUp(chapter: Chapter, { definition, playURL }: PlayUrl, playTime?: number) {
    const { chapterId, chapterName, courseId, ccVideoId, videoId } = chapter
    const { courseId: shown, goodsId, mealId, isAudition, objectType } = course()
    const log = logOf(chapterId, logs())
    const initialTime = toSecond(isCurrent(chapter) ? state.place.playTime : log ? resumeAt(log) : playTime)
    return {
      src: playURL,
      initialTime,
      videoParams: {
        title: chapterName,
        videoId: ccVideoId || videoId || null,
        chapterId,
        objectType,
        maxPlayProcess: ((log?.maxPlayProcess ?? 0) / 100) * (log?.totalTime ?? 0),
        playEnd: log?.playEnd ?? 0,
      },
      studied: { courseId: courseId || shown, goodsId, mealId, isAudition, moduleId: chapterId, videoId, definition, initialTime },
    }
  }

  const settled = { startingId: '', isResuming: false, startAgain: undefined, liveChapterIn: undefined, playEnd: false }

  /** Another lesson, or none, takes the place of the current one, once that has been reported. */
  function change(next?: () => ReturnType<typeof setUp>): void {
    reportLesson()
    const lesson = next?.()
    placedMember = sameId(recordedCourse, course().courseId) ? session.studentId : undefined
    isBroken = isUnheard = false
    const place = { playTime: lesson?.initialTime ?? 0, totalTime: 0 }
    Object.assign(state, settled, { lesson, place, playChapterId: lesson?.videoParams.chapterId ?? '' })
  }

  /** Returns why it can't be played; nothing when it plays, or when another lesson has been chosen meanwhile. */
  async function playVideo(chapter: Chapter, playTime?: number): Promise<string | undefined> {
    const own = ++latest
    // The player goes on where it is.
    if (isCurrent(chapter) && !isBroken) return void Object.assign(state, settled, { lesson: { ...state.lesson! } })
    const { chapterId, ccVideoId, videoId, serviceProvider } = chapter
    state.startingId = chapterId
    const { pageCourseId, mealId } = course()
    const asked = { userId: session.uid, videoId: ccVideoId || videoId, serviceProvider, courseId: mealId || pageCourseId }
    const reply = asked.videoId ? await getVideoUrls(asked, { noLoading: true, noPanel: true }) : undefined
    if (own !== latest) return undefined
    const urls = (reply?.code === 200 && rowsIn(reply.data)) || []
    const source = urls.find(({ definition }) => definition === 'SD') ?? urls[0]
    change(source?.playURL ? () => setUp(chapter, source, playTime) : undefined)
    if (source?.playURL) return undefined
    if (!reply) return '该视频没有上传'
    isUnheard = reply.code === 'fail'
    return (typeof reply.code === 'number' && reply.code !== 200 && reply.msg) || '视频暂时无法播放'
  }

  /** Says why a film can't start. The play button tries it `again`, as does the return of the network. */
  async function start(film: Chapter, again: () => unknown, playTime?: number): Promise<void> {
    const reason = course().obstacle || (await playVideo(film, playTime))
    if (!reason) return
    state.startAgain = () => void again()
    if (page.isFront()) void toast(reason)
  }

  async function enterLive(lesson: Chapter): Promise<void> {
    if (!(await mayOpenLive())) return
    latest++
    change()
    Object.assign(state, { liveChapterIn: lesson, playChapterId: lesson.chapterId })
    await openLive(lesson, page)
  }

  /** The learner chooses a lesson, and hears why it can't be watched. */
  async function playChapter(chapter: Chapter): Promise<void> {
    const { chapterId, type } = chapter
    const reason = course().obstacle || refusal(chapter, course().viewer)
    if (reason) return void toast(reason)
    if (isVideo(chapter)) return start(chapter, () => playChapter(chapter))
    if (isLiveRoom(chapter)) return enterLive(chapter)
    if (type !== ARTICLE) return void toast('该章节没有上传内容')
    await page.open('/packages/home/pages/newsDetail/newsDetail', { modelId: chapterId, newsId: chapterId })
  }

  /** Reads where the learner has stopped. What has been reported meanwhile is newer. */
  async function loadLogs(): Promise<void> {
    const { courseId } = course()
    const userId = session.uid
    const reply = session.isLogin && (await askLogs({ courseId, userId }, { quiet: true }))
    if (!reply || reply.code !== 200 || !sameId(userId, session.uid)) return
    state.videoLogs = merge(state.videoLogs, rowsIn(reply.data) ?? [])
    recordedCourse = courseId
  }

  /**
   * The course has been opened: goes on with the wanted lesson, else where the learner stopped, unless they choose one
   * meanwhile. A lesson that is on the air goes before all; `entersLive` takes them there at once.
   */
  async function resume(wanted: Wanted = {}, entersLive = false): Promise<void> {
    const own = ++latest
    change()
    const live = liveNow(course().chapters, course().viewer)
    if (live) state.liveChapterIn = live
    if (live && entersLive) void playChapter(live)
    state.isResuming = !live
    await Promise.race([loadLogs(), pause(PATIENCE)])
    if (own !== latest) return
    state.isResuming = false
    const { chapters, viewer } = course()
    const lessons = lessonsOf(chapters)
    const last = logs().find((log) => lessons.some(({ chapterId }) => sameId(chapterId, log.moduleId)))
    const begin = viewer.isOwner ? lessons[0]?.chapterId : undefined
    const first = firstLesson(chapters, viewer, wanted.moduleId || last?.moduleId || begin)
    if (first) await start(first, () => resume(wanted), wanted.playTime)
  }

  function videoTime({ detail }: { detail: { currentTime: number; duration: number } }): void {
    state.place = { playTime: Math.floor(detail.currentTime), totalTime: Math.floor(detail.duration) }
  }

  function videoError(): void {
    isBroken = true
  }

  /** The next lesson follows by itself, unless the learner has chosen one already. */
  function videoEnd(event: Parameters<typeof videoTime>[0]): void {
    videoTime(event)
    reportLesson()
    if (state.startingId) return
    const { chapters, viewer } = course()
    const next = nextLesson(playableLessons(chapters, viewer.isOwner), state.playChapterId)
    if (next) void playChapter(next)
    else state.playEnd = true
  }

  return Object.assign(state, { loadLogs, playChapter, resume, videoEnd, videoError, videoTime })
}

export type LessonPlayer = ReturnType<typeof useLessonPlayer>
