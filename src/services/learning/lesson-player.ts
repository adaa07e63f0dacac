import { shallowReactive, watch } from 'vue'
import { toLogin } from '@/calls'
import { useAction } from '@/page'
import { networkType, onNetworkChange, storage, toast, usePage } from '@/runtime'
import { ARTICLE, firstLesson, isLiveRoom, isVideo, lessonsOf, liveNow, needsLogin, nextLesson, playableLessons, refusal } from '@/services/course/chapters'
import { keepDefinition, usualDefinition, type DefinitionOption } from '@/services/course/definitions'
import { mayOpenLive, needsCode, openLive } from '@/services/course/live-rooms'
import { findDownload, keepProgress } from '@/services/downloads/lists'
import { usePlayer } from '@/store/player'
import type { Chapter } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { keepLeftByLastRun } from './casting'
import { findAddress, findFilm, type Film, type FilmedCourse, type NoFilm } from './find-film'
import { keepPlace, learningRecords, sendReports, useLearningRecords, type Studied, type VideoLog } from './learning-records'
import { beforeEnd, NO_SKIPPING, TASK } from './resume'
import { ONE_MINUTE, useStudyTime } from './study-time'

/** The course whose lessons are played, as it is at the moment. */
export interface PlayedCourse extends FilmedCourse, Pick<Studied, 'goodsId' | 'mealId' | 'isAudition'> {
  /** The one whose chapters show: one of a package, or another year of the page's own. */
  courseId: Id
  chapters: Chapter[]
  /** 2: a task course, in which nobody skips ahead. */
  objectType?: number
  /** Nothing may start at the moment, and what plays stops. The page says why, also to who taps: `sayHeld()`. */
  isHeld?: boolean
  sayHeld?: () => void
  /** The learner chooses a lesson, also by trying once more. False: the tap was meant for something else. */
  chooses?: (lesson: Chapter) => boolean
  /** The second at which a lesson with a record goes on, in place of the usual one. */
  resumeAt?: (log: VideoLog) => number
  /** The learner may have the phone's video play what lies in the video cloud. */
  choosesPlayer?: boolean
}

/** Where to go on in place of where the learner stopped last. */
export interface Wanted {
  moduleId?: Id
  /** In seconds; a record of that lesson goes before it. */
  playTime?: number
  /** The same, whatever the record says: the learner has chosen this second of that lesson. */
  skipTime?: number
  /** Only for who has stopped nowhere in the course yet. */
  isSpare?: boolean
}

type Start = Pick<Wanted, 'playTime' | 'skipTime'>

/** What the film that is there already is told. Each order counts once. */
export interface FilmOrder {
  /** Where it goes on, if not where it is. */
  second?: number
  /** It starts, should it stand still; otherwise that stays as it is. */
  plays: boolean
}

/** In seconds. Who has watched on for so long, or gone elsewhere in the film, is taken nowhere else. */
const SETTLED = 10

/** Holds also for later visits. */
const MODE = 'isUniPlayer'

/** Links and services may name anything. */
const toSecond = (value: unknown): number => (Number.isFinite(Number(value)) ? Math.max(0, Number(value)) : 0)

/** Plays the lessons of a page's course, and reports what the learner studies. The page hands on the player's events. */
export function useLessonPlayer(course: () => PlayedCourse) {
  const page = usePage()
  const session = useSession()
  const player = usePlayer()
  const isCast = (lessonId: Id): boolean => player.isPushing && sameId(player.pushedLesson?.id, lessonId)
  const records = useLearningRecords(() => course().courseId)
  /** Nobody was signed in when the lesson began. */
  let isGuests = false
  /** The film can't be played from its address any more. */
  let isBroken = false
  /** No answer came when a lesson was to start, or the login had lapsed. */
  let isUnheard = false
  /** The newest choice of a lesson, by the learner or by itself: answers to an earlier one come too late. */
  let latest = 0
  /** A choice made by itself before the school had told where the learner stopped; `isBlind`: the phone didn't know either. */
  let guess: { choice: number; wanted: Wanted; isBlind: boolean } | undefined
  /** The place on record that the film has taken, or given it. */
  let kept: number | undefined
  /** The one that this page has written itself: from there a cast lesson may go back, too. */
  let written: number | undefined
  /** Where the film was when it was last shown or started. */
  let begunAt = 0
  /** The film of the lesson that starts: an impatient finger doesn't look for it anew. */
  let finding: ReturnType<typeof findFilm> | undefined
  /** The newest film, if it has begun by itself after another one. */
  let followed: Film | undefined

  const state = shallowReactive({
    /** What the player plays. Title, ids, address and start change together. */
    lesson: undefined as ReturnType<typeof setUp> | undefined,
    order: undefined as FilmOrder | undefined,
    /** The film runs, or will as soon as it can. */
    isRunning: false,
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
    /** A live lesson whose code the learner may scan with another phone. */
    liveToScan: undefined as Chapter | undefined,
    /** The last lesson has ended, or one after which none follows by itself. */
    playEnd: false,
    /** The one that the learner may choose then. */
    next: undefined as Chapter | undefined,
    /** The phone's video plays what lies in the video cloud too, where the learner may choose that. */
    isUniPlayer: storage.get(MODE) === true,
  })

  keepLeftByLastRun()
  page.onShow(() => records.loadAgain())
  page.onUnload(
    onNetworkChange((type) => {
      if (type === 'none') return goOnFromPhone()
      if (isUnheard && state.startAgain) state.startAgain()
      else records.loadAgain(true)
    }),
  )
  // Whose login had lapsed is back.
  watch(
    () => session.isLogin,
    (isLogin) => isLogin && isUnheard && state.startAgain?.(),
  )

  const studyTime = useStudyTime((seconds, isLeaving) => {
    const {
      lesson,
      place: { playTime, totalTime },
    } = state
    const { isOffline } = course()
    // A film that hasn't begun was studied by nobody, however long its page has been open.
    if (!lesson || !playTime || !totalTime || !(session.studentId || isOffline)) return false
    if (guess?.isBlind && guess.choice === latest && seconds < ONE_MINUTE) return false
    guess = undefined
    const { chapter, courseId, initialTime, studied } = lesson
    const log = currentLog()
    // Another phone has gone further meanwhile: that place holds until the film, or the television, has got there, too.
    const isBehind = log !== undefined && log.playTime !== (isCast(chapter.chapterId) ? written : kept) && playTime < log.playTime
    // A film that stands where it was put leaves the learner where they had stopped.
    const hasMoved = playTime !== initialTime && !isBehind
    const place = { moduleId: chapter.chapterId, playTime: hasMoved ? playTime : undefined, totalTime }
    keepPlace(courseId, place, { ...studied, initialTime }, seconds)
    if (!isBehind) written = kept = currentLog()?.playTime
    if (!isOffline) sendReports(isLeaving)
    keepProgress(chapter, { initialTime: playTime, playProgress: Math.floor((playTime / totalTime) * 100) })
    return true
  })

  /** While the app can still ask the school. A mere pause doesn't make a choice of what was a guess. */
  const keepNow = (): void => void (guess || studyTime.hand(true))

  const isCurrent = ({ chapterId }: Chapter): boolean => state.lesson !== undefined && sameId(chapterId, state.lesson.videoParams.chapterId)

  /** It plays over the line, and lies on the phone by now. */
  function hasArrived(chapter: Chapter): boolean {
    const kept = findDownload(chapter)
    return kept !== undefined && kept.videoPath !== state.lesson?.src
  }

  /** The line is gone: what has arrived needs none. */
  function goOnFromPhone(): void {
    const film = state.isRunning && !state.startingId && lessonsOf(course().chapters).find(isCurrent)
    if (film && hasArrived(film)) void start(film, () => playChapter(film))
  }
  watch(
    () => state.isRunning,
    async (isRunning) => {
      if (!isRunning) return keepNow()
      takePlace()
      if ((await networkType()) === 'none') goOnFromPhone()
      else records.loadAgain()
    },
  )

  const usesPhone = (): boolean => Boolean(course().choosesPlayer) && state.isUniPlayer

  function setMode(isUniPlayer: boolean): void {
    state.isUniPlayer = isUniPlayer
    storage.set(MODE, isUniPlayer)
  }

  /** A second that the learner has chosen; in an unfinished lesson that has to be watched whole, none ahead of what they have seen. */
  function reachable(chapter: Chapter, second: number | undefined): number | undefined {
    const { playTime = 0, totalTime = 0, playProcess = 0, maxPlayProcess = 0, playEnd } = records.find(chapter.chapterId) ?? {}
    if (second === undefined || course().objectType !== TASK || playEnd) return second
    const reached = Math.max(playTime, (totalTime * Math.max(playProcess, maxPlayProcess)) / 100, isCurrent(chapter) ? state.place.playTime : 0)
    if (second > reached) say(NO_SKIPPING)
    return Math.min(second, reached)
  }

  function setUp(chapter: Chapter, { src, definition, definitions, inCloud }: Film, { playTime, skipTime }: Start) {
    const { chapterId, chapterName, courseId, ccVideoId, videoId } = chapter
    const { courseId: shown, goodsId, mealId, isAudition, objectType, resumeAt = beforeEnd } = course()
    const log = records.find(chapterId)
    if (!isCurrent(chapter)) kept = log?.playTime
    const initialTime = toSecond(reachable(chapter, skipTime) ?? (isCurrent(chapter) ? state.place.playTime : log ? resumeAt(log) : playTime))
    return {
      chapter,
      /** Whose records it belongs to. */
      courseId: shown,
      src,
      definitions,
      /** What the player of the video cloud needs, and whether it is that one which plays. */
      inCloud,
      cloud: usesPhone() && src ? undefined : inCloud,
      initialTime,
      videoParams: {
        title: chapterName,
        videoId: ccVideoId || videoId || null,
        chapterId,
        objectType,
        maxPlayProcess: ((log?.maxPlayProcess ?? 0) / 100) * (log?.totalTime ?? 0),
        playEnd: log?.playEnd ?? 0,
      },
      studied: { courseId: courseId || shown, goodsId, mealId, isAudition, videoId, definition },
    }
  }

  const settled = { startingId: '', isResuming: false, startAgain: undefined, liveChapterIn: undefined, playEnd: false, next: undefined }

  /** Another lesson, or none, takes the place of the current one, once that has been reported. */
  function change(next?: () => ReturnType<typeof setUp>): void {
    studyTime.begin()
    const lesson = next?.()
    isGuests = !session.studentId
    isBroken = isUnheard = false
    // The same film begins anew only when it is told so. In the video cloud that is one lesson, whatever its address.
    const isSame = lesson && isCurrent(lesson.chapter) && (lesson.cloud ? state.lesson?.cloud : lesson.src === state.lesson?.src)
    const order: FilmOrder | undefined = isSame ? { second: lesson.initialTime, plays: true } : undefined
    begunAt = lesson?.initialTime ?? 0
    const place = { playTime: begunAt, totalTime: 0 }
    Object.assign(state, settled, { lesson, order, place, isRunning: false, playChapterId: lesson?.videoParams.chapterId ?? '' })
  }

  const say = (text: string): void => void (page.isFront() && toast(text))
  const signIn = (): void => void (page.isFront() && toLogin())

  /**
   * `fail` hears why it can't be played, but not when another lesson has been chosen meanwhile. `follows`: it comes by itself
   * after another one, and is passed over when it has no video.
   */
  async function playVideo(chapter: Chapter, from: Start, fail: (reason: string) => void, follows = false): Promise<void> {
    const own = ++latest
    if (isCurrent(chapter) && !isBroken && !hasArrived(chapter)) {
      return void Object.assign(state, settled, { order: { second: reachable(chapter, from.skipTime), plays: true } })
    }
    const { chapterId } = chapter
    const { startAgain } = state
    if (!finding || !sameId(state.startingId, chapterId)) finding = findFilm(chapter, { ...course(), usesPhone: usesPhone(), say, signIn })
    Object.assign(state, { startingId: chapterId, startAgain: undefined })
    const found = await finding
    await records.inTime()
    if (own !== latest) return
    if ('src' in found) {
      // Only the plugin's own player reads what it has brought.
      if (found.inCloud?.playLocalVideoInfo && usesPhone()) setMode(false)
      change(() => setUp(chapter, found, from))
      followed = follows ? found : undefined
      return void found.said?.then((said) => hear(found, said, fail))
    }
    if (follows && found.isMissing) return playNext(chapterId)
    if (found.isRefused) {
      Object.assign(state, { startingId: '', startAgain })
      return void say(found.reason)
    }
    change()
    isUnheard = Boolean(found.isUnheard)
    fail(found.reason)
  }

  /** What the school says of a film that has begun without it. */
  function hear({ inCloud }: Film, said: Film | NoFilm, fail: (reason: string) => void): void {
    const { lesson } = state
    if (!lesson || lesson.inCloud !== inCloud) return
    if (!('src' in said)) {
      change()
      isUnheard = Boolean(said.isUnheard)
      fail(said.reason)
    } else if (!lesson.src) {
      const { src, definition, definitions } = said
      state.lesson = { ...lesson, src, definitions, studied: { ...lesson.studied, definition } }
    }
  }

  /** Says why a film can't start. The play button tries it `again`, as does the return of the network. */
  async function start(film: Chapter, again: () => unknown, from: Start = {}, follows = false): Promise<void> {
    const fail = (reason: string): void => {
      state.startAgain = () => void (course().isHeld ? course().sayHeld?.() : again())
      if (reason) say(reason)
    }
    if (course().isHeld) fail('')
    else await playVideo(film, from, fail, follows)
  }

  /** What plays gives way only once the learner has got there. */
  const enterLive = useAction(async (lesson: Chapter): Promise<void> => {
    if (!(await mayOpenLive())) return
    if (needsCode(lesson)) return void (state.liveToScan = lesson)
    if (!(await openLive(lesson, page))) return
    latest++
    change()
    Object.assign(state, { liveChapterIn: lesson, playChapterId: lesson.chapterId })
  })

  /** The learner chooses a lesson, or a second of it, and hears why it can't be watched. */
  async function playChapter(chapter: Chapter, skipTime?: number): Promise<void> {
    if (course().chooses?.(chapter) !== false) await open(chapter, skipTime)
  }

  /** `follows`: by itself, after the lesson before. */
  async function open(chapter: Chapter, skipTime?: number, follows = false): Promise<void> {
    const { chapterId, type } = chapter
    const { isHeld, sayHeld, schoolDecides, viewer, isOffline } = course()
    if (isHeld) return sayHeld?.()
    const reason = schoolDecides && isVideo(chapter) ? '' : refusal(chapter, viewer)
    if (reason) {
      void toast(reason)
      return void (needsLogin(viewer) && toLogin())
    }
    if (isVideo(chapter) || isOffline) {
      records.loadAgain(true)
      return start(chapter, () => playChapter(chapter, skipTime), { skipTime }, follows)
    }
    if (isLiveRoom(chapter)) return void (await enterLive(chapter))
    if (type !== ARTICLE) return void toast('该章节没有上传内容')
    await page.open('/packages/home/pages/newsDetail/newsDetail', { modelId: chapterId })
  }

  /** Goes on with that, as far as the phone knows, unless it plays already. */
  function goOn(wanted: Wanted): void {
    const { chapters, viewer } = course()
    const lessons = lessonsOf(chapters)
    const last = records.videoLogs.find((log) => lessons.some(({ chapterId }) => sameId(chapterId, log.moduleId)))
    const begin = viewer.isOwner ? lessons[0]?.chapterId : undefined
    const chosen = lessons.find((lesson) => wanted.skipTime !== undefined && isVideo(lesson) && sameId(lesson.chapterId, wanted.moduleId))
    const { moduleId, ...from } = wanted.isSpare && last ? {} : wanted
    const first = chosen ?? firstLesson(chapters, viewer, moduleId || last?.moduleId || begin)
    if (!first || isCurrent(first) || sameId(first.chapterId, state.startingId)) return
    change()
    void start(first, () => resume(wanted), from)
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
    if (live && entersLive && wanted.skipTime === undefined) void open(live)
    state.isResuming = !live
    await records.load()
    if (own !== latest) return
    state.isResuming = false
    goOn(wanted)
    if (!records.isRead()) guess = { choice: latest, wanted, isBlind: !wanted.moduleId && !records.videoLogs.length }
  }

  watch(records.isRead, (isRead) => {
    if (isRead && guess?.choice === latest) goOn(guess.wanted)
    guess = undefined
  })

  /** As it is now, whichever window has written it. */
  const currentLog = (): VideoLog | undefined =>
    state.lesson && learningRecords(state.lesson.courseId).find(({ moduleId }) => sameId(moduleId, state.lesson!.videoParams.chapterId))

  /** Elsewhere the lesson has gone on: so does the film, unless somebody is watching it here. */
  function follow(): void {
    const { lesson, place } = state
    const log = currentLog()
    // A lesson that is cast is where the television is.
    if (!lesson || !log || log.playTime === kept || isCast(log.moduleId)) return
    // Who has chosen a second before anybody knew where they had stopped stays there.
    const isChosen = kept === undefined && lesson.initialTime > 0
    if (!isChosen && Math.abs(place.playTime - begunAt) > SETTLED) return
    kept = log.playTime
    if (isChosen) return
    begunAt = toSecond((course().resumeAt ?? beforeEnd)(log))
    state.lesson = { ...lesson, initialTime: begunAt }
    state.place = { ...place, playTime: begunAt }
    state.order = { second: begunAt, plays: false }
  }
  watch(() => currentLog()?.playTime, follow)

  function takePlace(): void {
    begunAt = state.place.playTime
    follow()
  }
  page.onShow(takePlace)
  // What a pause has just told may still wait for an answer that the app doesn't live to hear.
  page.onHide(() => course().isOffline || sendReports(true))

  /** Somebody has signed in: what a guest has begun goes on for them, what another member has doesn't. */
  function resumeForMember(): Promise<void> {
    const { lesson, place } = state
    return resume(lesson && isGuests ? { moduleId: lesson.videoParams.chapterId, playTime: place.playTime, isSpare: true } : {})
  }

  /** The lesson goes on where it is, in another definition; so do those that follow. */
  function changeDefinition(option: DefinitionOption): void {
    keepDefinition(option)
    if (!state.lesson || state.lesson.src === option.playURL) return
    studyTime.hand()
    isBroken = false
    const studied = { ...state.lesson.studied, definition: option.value }
    state.lesson = { ...state.lesson, src: option.playURL, initialTime: state.place.playTime, studied }
  }

  /** The same lesson goes on in the other player, and so do later ones. */
  async function changeVideoPlayer(): Promise<void> {
    const { lesson, isUniPlayer } = state
    if (!lesson?.inCloud || lesson.inCloud.playLocalVideoInfo) return
    setMode(!isUniPlayer)
    // It plays there already, as it does nowhere else.
    if (isUniPlayer && lesson.cloud) return
    const film = lesson.src ? lesson : await findAddress(lesson.chapter, course().studiedAs)
    const now = state.lesson
    // Another lesson has been chosen meanwhile, or the way back.
    if (!now || now.inCloud !== lesson.inCloud || state.isUniPlayer === isUniPlayer) return
    const { definitions } = film
    // The cloud's player doesn't tell which one the learner has chosen there.
    const option = usualDefinition(definitions)
    const src = option?.playURL ?? film.src
    if (!isUniPlayer && !src) {
      setMode(false)
      return void toast('视频暂时无法播放')
    }
    studyTime.hand()
    isBroken = false
    const cloud = isUniPlayer ? lesson.inCloud : undefined
    const studied = { ...now.studied, definition: option?.value ?? now.studied.definition }
    state.lesson = { ...now, src, definitions, cloud, initialTime: state.place.playTime, studied }
  }

  function videoTime({ detail }: { detail: { currentTime: number; duration: number } }): void {
    const playTime = Math.floor(detail.currentTime)
    const hasJumped = Math.abs(playTime - state.place.playTime) >= ONE_MINUTE
    state.place = { playTime, totalTime: Math.floor(detail.duration) }
    if (hasJumped) keepNow()
  }

  function videoError(event: Parameters<typeof videoTime>[0]): void {
    videoTime(event)
    isBroken = true
    state.isRunning = false
    // Its address may have expired: another one is asked for.
    const film = lessonsOf(course().chapters).find(isCurrent)
    if (film) state.startAgain = () => void playChapter(film)
    if (followed && !state.place.totalTime) void passOver(followed)
  }

  /** One that is still being made ready is neither at the school nor in the video cloud. */
  async function passOver(film: Film): Promise<void> {
    const { isMissing } = film.said ? await film.said : film
    if (isMissing && film === followed && state.lesson && !state.startingId) playNext(state.playChapterId)
  }

  /** What keeps lessons from starting may come to light only after the first one has begun. */
  function hold(): void {
    const film = lessonsOf(course().chapters).find((lesson) => sameId(lesson.chapterId, state.startingId) || isCurrent(lesson))
    if (!film) return
    latest++
    change()
    state.startAgain = () => void playChapter(film)
  }
  watch(
    () => course().isHeld,
    (isHeld) => isHeld && hold(),
  )

  function playNext(current: Id): undefined {
    const { chapters, viewer, isOffline } = course()
    const next = nextLesson(isOffline ? lessonsOf(chapters).filter(findDownload) : playableLessons(chapters, viewer.isOwner), current)
    if (next && !isOffline) void open(next, undefined, true)
    else Object.assign(state, { startingId: '', playEnd: true, next })
  }

  /** The next lesson follows by itself, unless the learner has chosen one already. */
  function videoEnd(event: Parameters<typeof videoTime>[0]): void {
    videoTime(event)
    studyTime.hand(true)
    if (!state.startingId) playNext(state.playChapterId)
  }

  return Object.assign(state, { course, records, playChapter, changeDefinition, changeVideoPlayer, resume, resumeForMember, videoEnd, videoError, videoTime })
}

export type LessonPlayer = ReturnType<typeof useLessonPlayer>
