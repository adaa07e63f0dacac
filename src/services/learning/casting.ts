import { ref, watch } from 'vue'
import { isIos, log, toast, type Page } from '@/runtime'
import { isKept } from '@/runtime/kept-files'
import { isSilent } from '@/runtime/video/levels'
import { castTo, findReceivers, wifiName as readWifiName, type Cast, type Receiver } from '@/runtime/video/receivers'
import { overBreaks } from '@/services/downloads/network'
import { usePlayer } from '@/store/player'
import { useSession } from '@/store/session'

/**
 * A lesson on a television. There is one cast at a time, whichever course has begun it; the phone plays on beside it, silent.
 * What the pages and the player show of it lies in the store `player`.
 */

const SEARCH_MS = 2000

let cast: Cast | undefined
/** Where the lesson is that a television is sought for. */
let goOnAt = 0
/** Lets the phone play too: its controls then say what the television does. */
let playBeside: (() => void) | undefined

async function steer(...change: Parameters<Cast>): Promise<void> {
  const current = cast
  const isHeard = await current?.(...change).then(
    () => true,
    (error: unknown) => log.info('television', error),
  )
  if (current === cast) usePlayer().setPushingStatus(Boolean(isHeard))
}

/** Another phone may have taken the television over, or somebody has switched it off. */
export const checkPush = (): Promise<void> => steer({})
export const tvSeek = (second: number): Promise<void> => steer({ second })
export const pausePush = (): Promise<void> => steer({ isPaused: true })
export const resumePush = (): Promise<void> => steer({ isPaused: false })
export const tvVolumePlus = (): Promise<void> => steer({ louder: true })
export const tvVolumeReduce = (): Promise<void> => steer({ louder: false })

function setPushing(isPushing: boolean): void {
  usePlayer().setIsPushingStatus(isPushing)
  isSilent.value = isPushing
}

/** Without a network the television hears of it as soon as there is one. */
function end(over?: Cast): void {
  if (over) overBreaks(new AbortController().signal, () => over({ isOver: true })).catch((error: unknown) => log.info('television', error))
}

/** Also a television that is gone has been stopped. */
export function stopPush(): void {
  end(cast)
  cast = undefined
  setPushing(false)
}

function begin(next: Cast): void {
  end(cast)
  cast = next
  usePlayer().setPushingStatus(true)
  setPushing(true)
  // What a member has begun ends with them.
  watch(() => useSession().studentId, (_, former) => void (former && cast === next && stopPush()))
}

/** Opens what leads to a television: for an enciphered file, which none can play, the hint how to show the phone's whole screen. */
export function openCasting(page: Page, videoUrl: string, second: number, play: () => void): void {
  log.info('cast', videoUrl.replace(/[?#].*/, ''))
  goOnAt = second
  playBeside = play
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
    // No television reaches what lies on the phone.
    if (isKept(player.playUrl)) return void toast('加密视频不可直接投屏， 请使用手机系统投屏功能')
    const own = ++choice
    try {
      const next = await castTo(receiver, player.playUrl)
      if (own !== choice) return end(next)
      begin(next)
    } catch (error) {
      log.info('television', error)
      if (own === choice) player.setPushingStatus(false)
      return
    }
    playBeside?.()
    if (goOnAt) await tvSeek(goOnAt)
  }

  player.setPushingStatus(true)
  refreshDevices()
  page.every(SEARCH_MS, look)

  const getCurrentWifiName = async (): Promise<void> => void (wifiName.value = (await readWifiName()) || '未连接')

  return { wifiName, getCurrentWifiName, refreshDevices, setScreen }
}
