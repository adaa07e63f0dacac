import { ref, watch } from 'vue'
import { isIos, log, storage, type Page } from '@/runtime'
import { isKept } from '@/runtime/kept-files'
import { castTo, findReceivers, wifiName as readWifiName, type Cast, type Playing, type Receiver } from '@/runtime/video/receivers'
import { overBreaks } from '@/services/downloads/network'
import { usePlayer } from '@/store/player'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { goOnTo, sendReports } from './learning-records'

/**
 * A lesson on a television. There is one cast at a time, whichever course has begun it. The television leads: the phone plays the
 * same lesson on beside it, silent, and follows; any other it plays by itself. What the pages and the player show of it lies in the store `player`.
 */

/** What the phone plays, for a television. */
export interface PhoneFilm {
  lesson: { id: Id; title: string }
  second: number
  /** Lets the phone play too: its controls then say what the television does. */
  play: () => void
}

const SEARCH_MS = 2000

let cast: Cast | undefined
/** Which plays it. */
let television: Receiver | undefined
/** For which a television is sought. */
let film: PhoneFilm | undefined

/** Since when the phone has turned to something else, and where the television was in which lesson. */
interface Left {
  at: number
  second: number
  isPlaying: boolean
  lessonId: Id
  memberId: Id
}

/** Under which that is stored: while a phone is locked it may end the app, and the television plays on. */
const LEFT = 'leftTelevision'
const left = (): Left | undefined => storage.get<Left>(LEFT) || undefined

/** How often the learner has steered it. */
let orders = 0

/** Where the television is; nothing where it doesn't answer, or has been told something else meanwhile. */
async function ask(...change: Parameters<Cast>): Promise<Playing | undefined> {
  const [current, order] = [cast, orders]
  const playing = await current?.(...change).catch((error: unknown) => void log.info('television', error))
  if (current !== cast) return undefined
  usePlayer().setPushingStatus(Boolean(playing))
  if (!playing || order !== orders) return undefined
  if (left()) leaveTelevision(playing.second, !playing.isPaused)
  return playing
}

function steer(...change: Parameters<Cast>): Promise<Playing | undefined> {
  orders++
  return ask(...change)
}

/** Another phone may have taken the television over, or somebody has switched it off. */
export const checkPush = (): Promise<Playing | undefined> => ask({})
export const tvSeek = (second: number): Promise<unknown> => steer({ second })
export const pausePush = (): Promise<Playing | undefined> => steer({ isPaused: true })
export const resumePush = (): Promise<unknown> => steer({ isPaused: false })
export const tvVolumePlus = (): Promise<unknown> => steer({ louder: true })
export const tvVolumeReduce = (): Promise<unknown> => steer({ louder: false })

/** Without a network the television hears of it as soon as there is one. */
function end(over?: Cast): void {
  if (over) overBreaks(new AbortController().signal, () => over({ isOver: true })).catch((error: unknown) => log.info('television', error))
}

/**
 * Where the television has got since the phone has left it counts as watched. `isGuess`: not when the film would be over by now,
 * since it may have been switched off as well.
 */
function keepLeft(isGuess = false): void {
  const lesson = left()
  storage.remove(LEFT)
  if (!lesson?.isPlaying) return
  goOnTo(lesson.memberId, lesson.lessonId, Math.floor(lesson.second + (Date.now() - lesson.at) / 1000), isGuess)
  sendReports()
}

/** The phone may have ended the app meanwhile. */
export function keepLeftByLastRun(): void {
  if (!cast) keepLeft(true)
}

function leaveCast(): void {
  // Nobody knows when a television that is gone has stopped.
  if (usePlayer().pushStatus) keepLeft()
  else storage.remove(LEFT)
  cast = undefined
}

/** Also a television that is gone has been stopped. */
export function stopPush(): void {
  end(cast)
  leaveCast()
  usePlayer().setIsPushingStatus(false)
}

function begin(next: Cast, lesson: PhoneFilm['lesson']): void {
  end(cast)
  if (!sameId(left()?.lessonId, lesson.id)) keepLeft()
  storage.remove(LEFT)
  cast = next
  const player = usePlayer()
  player.setPushingStatus(true)
  player.setPushedLesson(lesson)
  player.setIsPushingStatus(true)
  // What a member has begun ends with them.
  watch(
    () => useSession().studentId,
    (_, former) => void (former && cast === next && stopPush()),
  )
}

/** `isWanted`: who has given it up meanwhile gets no cast. */
async function send(receiver: Receiver, { lesson, second, play }: PhoneFilm, isWanted = () => true): Promise<void> {
  const { playUrl, setPushingStatus } = usePlayer()
  // No television reaches what lies on the phone.
  if (isKept(playUrl)) throw '加密视频不可直接投屏， 请使用手机系统投屏功能'
  try {
    const next = await castTo(receiver, playUrl, leaveCast)
    // The phone follows it from now on.
    if (second) await next({ second })
    if (!isWanted()) return end(next)
    television = receiver
    begin(next, lesson)
  } catch (error) {
    log.info('television', error)
    if (isWanted()) setPushingStatus(false)
    return
  }
  play()
}

/** To the television that plays another lesson. Once that has been switched off, no other try reaches it. */
export async function sendThere(own: PhoneFilm): Promise<void> {
  await send(television!, own)
  if (!usePlayer().pushStatus) throw '电视连接不上，请停止投屏后重新选择'
}

/** The phone turns to something else, and the television plays on or stands still. */
export function leaveTelevision(second: number, isPlaying: boolean): void {
  if (!cast) return
  const lessonId = usePlayer().pushedLesson?.id ?? ''
  storage.set(LEFT, { at: Date.now(), second, isPlaying, lessonId, memberId: useSession().studentId } satisfies Left)
}

/** The phone follows again. */
export const returnToTelevision = (): void => storage.remove(LEFT)

/** Opens what leads to a television: for an enciphered file, which none can play, the hint how to show the phone's whole screen. */
export function openCasting(page: Page, videoUrl: string, own: PhoneFilm): void {
  log.info('cast', videoUrl.replace(/[?#].*/, ''))
  film = own
  const isEnciphered = !isIos() && videoUrl.includes('.pcm')
  void page.open(isEnciphered ? '/packages/course/views/tv/warn' : '/packages/course/views/tv/tv')
}

/** Looks for televisions for as long as its page is open, and casts to the one that the learner chooses. */
export function useCasting(page: Page) {
  const player = usePlayer()
  const wifiName = ref('')
  let search = 0
  /** The newest choice of a television counts. Who leaves before it plays has given it up. */
  let choice = 0
  page.onUnload(() => void choice++)

  async function look(): Promise<void> {
    const current = search
    const found = await findReceivers().catch((error: unknown) => log.info('television', error))
    if (!found || current !== search) return
    player.setDevices(found)
    // Somebody may have switched one on only after reading that there is none.
    if (found.length) player.setSearchStatus(true)
  }

  function refreshDevices(): void {
    search++
    player.setDevices([])
    player.setSearchStatus(true)
    void look()
  }

  async function setScreen(receiver: Receiver): Promise<void> {
    const own = ++choice
    if (film) await send(receiver, film, () => own === choice)
  }

  // After a reload nobody knows any more what is to be played.
  if (!film) page.onReady(() => void page.back())
  player.setPushingStatus(true)
  refreshDevices()
  page.every(SEARCH_MS, look)

  const getCurrentWifiName = async (): Promise<void> => void (wifiName.value = (await readWifiName()) || '未连接')

  return { wifiName, getCurrentWifiName, refreshDevices, setScreen }
}
