import type { Reply } from '@/calls'
import { log, networkType, NoAnswer, onNetworkChange, type NetworkType } from '@/runtime'
import { pause } from '@/utils/time'
import { isSchoolThere } from './calls'
import { NO_LINE, running } from './progress'

/** The school service can't be reached, whatever the phone says of its network. */
class NoSchool extends NoAnswer {}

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
      const isCutOff = error instanceof NoSchool
      breaks = hasMoved || isCutOff ? 0 : breaks + 1
      if (!(error instanceof NoAnswer) || breaks === BREAKS) throw error
      log.info('download', error.message)
      if (isCutOff) running.value = { ...running.value, downloadSpeed: NO_LINE }
      await whileWanted(signal, pause(isCutOff ? SCHOOL_PAUSE : PAUSE))
    }
  }
}

/** What the service answers with success, unless nobody waits for it any more. Where it gives no answer it may do so later. */
export async function accepted<Data>(signal: AbortSignal, call: Promise<Reply<Data>>): Promise<Data> {
  const { code, data, msg } = await whileWanted(signal, call)
  // Without a code it may also be somebody on the way who has answered, such as a Wi-Fi that wants a login.
  if (code === undefined || code === 'fail') throw (await whileWanted(signal, isSchoolThere())) ? new NoAnswer(msg) : new NoSchool(msg)
  if (code !== 200) throw new Error(msg || `code ${code}`)
  return data
}
