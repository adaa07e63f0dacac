import { log, networkType, NoAnswer, onNetworkChange, type NetworkType } from '@/runtime'
import { pause } from '@/utils/time'
import type { Reply } from '../request'

/** Done as soon as there is a network. Rejects with the signal's reason when nobody waits for it any more. */
export function untilOnline(signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const end = (then: () => void): void => {
      unlisten()
      signal.removeEventListener('abort', giveUp)
      then()
    }
    const giveUp = (): void => end(() => reject(signal.reason))
    const look = (type: NetworkType): void => void (type === 'none' || end(resolve))
    const unlisten = onNetworkChange(look)
    if (signal.aborted) return giveUp()
    signal.addEventListener('abort', giveUp)
    void networkType().then(look)
  })
}

/** So often in a row the line may break without anything new. */
const BREAKS = 5
const PAUSE = 1000

/** Tries again after each break of the line, and waits while there is no network. `moved` tells that a try has brought something. */
export async function overBreaks<Result>(signal: AbortSignal, attempt: (moved: () => void) => Promise<Result>): Promise<Result> {
  for (let breaks = 0; ; await pause(PAUSE)) {
    await untilOnline(signal)
    let hasMoved = false
    try {
      const result = await attempt(() => void (hasMoved = true))
      signal.throwIfAborted()
      return result
    } catch (error) {
      signal.throwIfAborted()
      breaks = hasMoved ? 0 : breaks + 1
      if (!(error instanceof NoAnswer) || breaks === BREAKS) throw error
      log.info('download', error.message)
    }
  }
}

/** What the service answers with success, unless nobody waits for it any more. Where it gives no answer it may do so later. */
export async function accepted<Data>(signal: AbortSignal, call: Promise<Reply<Data>>): Promise<NonNullable<Data>> {
  const aborted = new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  const { code, data, msg } = await Promise.race([call, aborted])
  if (code === 'fail') throw new NoAnswer(msg)
  if (code !== 200 || !data) throw new Error(msg || `code ${code}`)
  return data
}
