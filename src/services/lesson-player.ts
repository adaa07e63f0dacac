import { shallowReactive } from 'vue'
import { toast, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { newest } from '@/utils/time'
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
}

/** Where to go on in place of where the learner stopped last. */
export interface Wanted {
  moduleId?: Id
  /** In seconds; a record of that lesson goes before it. */
  playTime?: number
}

/** A film that has been watched to its end goes on shortly before that. */
const BEFORE_END = 2

const startOf = ({ playTime, totalTime }: VideoLog): number =>
  Math.max(0, Number(playTime) === Number(totalTime) ? Number(playTime) - BEFORE_END : Number(playTime))

const putFirst = (logs: VideoLog[], log: VideoLog): VideoLog[] => {
  const known = logs.find(({ moduleId }) => sameId(moduleId, log.moduleId))
  return [{ ...known, ...log }, ...logs.filter((other) => other !== known)]
}

const logOf = (id: Id, logs: VideoLog[]): VideoLog | undefined => logs.find(({ moduleId }) => sameId(moduleId, id))

/** Plays the lessons of a page's course, and reports what the learner studies. The page hands on the player's events. */
export function useLessonPlayer(course: () => PlayedCourse) {
  const page = usePage()
  const session = useSession()
  const askLogs = newest(getLogByCourseId)
  let videoLogs: VideoLog[] = []
  let place = { playTime: 0, totalTime: 0 }
  /** The newest choice of a lesson, by the learner or by itself: answers to an earlier one come too late. */
  let latest = 0

  const state = shallowReactive({
    /** What the player plays. Title, ids, address and start change together. */
    lesson: undefined as ReturnType<typeof setUp> | undefined,
    /** The lesson that the list marks. */
    playChapterId: '' as Id,
    /** The one that has been chosen, while its address is on its way. */
    startingId: '' as Id,
    /** The live lesson that is on the air, or that the learner has opened last. */
    liveChapterIn: undefined as Chapter | undefined,
    /** The last lesson has ended. */
    playEnd: false,
  })

  page.on<Reported>(LEARNING_REPORTED, ({ log }) => log && (videoLogs = putFirst(videoLogs, log)))

  /** The last watched first. What the service hasn't heard of yet goes over its own records. */
  const logs = (): VideoLog[] =>
    waitingReports().reduce((known, { moduleId, playTime, totalTime }) => putFirst(known, { moduleId, playTime, totalTime }), videoLogs)

  const reportLesson = useStudyTime(() => {
    const studied = state.lesson?.studied
    return studied && { ...studied, ...place, id: logOf(studied.moduleId, videoLogs)?.id }
  })

  function setUp({ chapterId, chapterName, courseId, ccVideoId, videoId }: Chapter, { definition, playURL }: PlayUrl, playTime = 0) {
    const { courseId: shown, goodsId, mealId, isAudition, objectType } = course()
    const log = logOf(chapterId, logs())
    const initialTime = log ? startOf(log) : playTime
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

  /** Another lesson, or none, takes the place of the current one. */
  function change(lesson?: ReturnType<typeof setUp>): void {
    reportLesson()
    place = { playTime: lesson?.initialTime ?? 0, totalTime: 0 }
    const playChapterId = lesson?.videoParams.chapterId ?? ''
    Object.assign(state, { lesson, playChapterId, startingId: '', liveChapterIn: undefined, playEnd: false })
  }

  /** Returns why it can't be played; nothing when it plays, or when another lesson has been chosen meanwhile. */
  async function playVideo(chapter: Chapter, playTime?: number): Promise<string | undefined> {
    const own = ++latest
    const { chapterId, ccVideoId, videoId, serviceProvider } = chapter
    state.startingId = chapterId
    const { pageCourseId, mealId } = course()
    const asked = { userId: session.uid, videoId: ccVideoId || videoId, serviceProvider, courseId: mealId || pageCourseId }
    const reply = asked.videoId ? await getVideoUrls(asked, { noLoading: true, noPanel: true }) : undefined
    if (own !== latest) return undefined
    const urls = (reply?.code === 200 && rowsIn(reply.data)) || []
    const source = urls.find(({ definition }) => definition === 'SD') ?? urls[0]
    change(source?.playURL ? setUp(chapter, source, playTime) : undefined)
    if (source?.playURL) return undefined
    if (!reply) return '该视频没有上传'
    return (reply.code !== 200 && reply.msg) || '视频暂时无法播放'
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
    const reason = refusal(chapter, course().viewer) || (isVideo(chapter) && (await playVideo(chapter)))
    if (reason) return void toast(reason)
    if (isVideo(chapter)) return
    if (isLiveRoom(chapter)) return enterLive(chapter)
    if (type !== ARTICLE) return void toast('该章节没有上传内容')
    await page.open('/packages/home/pages/newsDetail/newsDetail', { modelId: chapterId, newsId: chapterId })
  }

  async function loadLogs(): Promise<void> {
    videoLogs = []
    const reply = session.isLogin && (await askLogs({ courseId: course().courseId, userId: session.uid }, { quiet: true }))
    if (reply && reply.code === 200) videoLogs = rowsIn(reply.data) ?? []
  }

  /**
   * The course has been opened: goes on with the wanted lesson, else where the learner stopped, unless they choose one
   * meanwhile. A lesson that is on the air goes before all; `entersLive` takes them there at once.
   */
  async function resume({ moduleId, playTime }: Wanted = {}, entersLive = false): Promise<void> {
    const own = ++latest
    change()
    const live = liveNow(course().chapters, course().viewer)
    if (live) state.liveChapterIn = live
    if (live && entersLive) void enterLive(live)
    await loadLogs()
    if (own !== latest) return
    const { chapters, viewer } = course()
    const lessons = lessonsOf(chapters)
    const last = logs().find((log) => lessons.some(({ chapterId }) => sameId(chapterId, log.moduleId)))
    const first = firstLesson(chapters, viewer, moduleId || last?.moduleId)
    if (first) await playVideo(first, playTime)
  }

  function videoTime({ detail }: { detail: { currentTime: number; duration: number } }): void {
    place = { playTime: Math.floor(detail.currentTime), totalTime: Math.floor(detail.duration) }
  }

  /** The next lesson follows by itself. */
  function videoEnd(event: Parameters<typeof videoTime>[0]): void {
    videoTime(event)
    reportLesson()
    const { chapters, viewer } = course()
    const next = nextLesson(playableLessons(chapters, viewer.isOwner), state.playChapterId)
    if (next) void playChapter(next)
    else state.playEnd = true
  }

  return Object.assign(state, { loadLogs, playChapter, resume, videoEnd, videoTime })
}

export type LessonPlayer = ReturnType<typeof useLessonPlayer>
