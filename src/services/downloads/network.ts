import { isRefusal, isRefused } from '@/calls'
import { log, networkType, NoAnswer, onNetworkChange, type NetworkType } from '@/runtime'
import { pause } from '@/utils/time'
import { isSchoolThere } from './calls'
import { NO_LINE, running } from './progress'

/** So often in a row the line may break without anything new. */
const BREAKS = 5
/** In ms. */
const PAUSE = 1000
const SCHOOL_PAUSE = 5000

/** What the job brings, or the signal's reason as soon as nobody waits for it any more. */
export function whileWanted<Result>(signal: AbortSignal, job: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const giveUp = (): void => reject(signal.reason)
    signal.addEventListener('abort', giveUp)
    void job.then(resolve, reject).finally(() => signal.removeEventListener('abort', giveUp))
    if (signal.aborted) giveUp()
  })
}

/** Done as soon as there is a network. Rejects with the signal's reason when nobody waits for it any more. */
export async function untilOnline(signal: AbortSignal): Promise<void> {
  let unlisten = (): void => undefined
  const online = new Promise<void>((resolve) => {
    const look = (type: NetworkType): void => void (type === 'none' || resolve())
    unlisten = onNetworkChange(look)
    void networkType().then(look)
  })
  await whileWanted(signal, online).finally(unlisten)
}

/**
 * Tries again after each break of the line, and waits while there is no network or no way to the school: that says nothing
 * about what is being fetched. `moved` tells that a try has brought something.
 */
export async function overBreaks<Result>(signal: AbortSignal, attempt: (moved: () => void) => Promise<Result>): Promise<Result> {
  for (let breaks = 0; ;) {
    await untilOnline(signal)
    let hasMoved = false
    try {
      const result = await attempt(() => void (hasMoved = true))
      signal.throwIfAborted()
      return result
    } catch (error) {
      signal.throwIfAborted()
      // It may also be somebody on the way who has answered, such as a Wi-Fi that wants a login.
      const isUnheard = isRefusal(error) && !isRefused(error)
      const isCutOff = isUnheard && !(await whileWanted(signal, isSchoolThere()))
      breaks = hasMoved || isCutOff ? 0 : breaks + 1
      if (!(isUnheard || error instanceof NoAnswer) || breaks === BREAKS) throw error
      log.info('download', error)
      if (isCutOff) running.value = { ...running.value, downloadSpeed: NO_LINE }
      await whileWanted(signal, pause(isCutOff ? SCHOOL_PAUSE : PAUSE))
    }
  }
}
