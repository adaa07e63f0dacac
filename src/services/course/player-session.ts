import { orNothing } from '@/calls'
import { pause } from '@/utils/time'
import { getCCSdkSid, type CCSdkSession } from './video-cloud'

const RETRIES = 5
const RETRY_MS = 1000
/** Of one try, in ms. On a slow line an answer takes twelve seconds. */
const TIMEOUT = 15_000

/** A session for the player of the video cloud. Undefined when there is none to be had, also after some tries. */
export async function getSidWithRetry(uid: string, signal: AbortSignal, retries = RETRIES): Promise<CCSdkSession | undefined> {
  const session = await getCCSdkSid({ uid }, { quiet: true, once: true }, { timeout: TIMEOUT }).catch(orNothing)
  signal.throwIfAborted()
  if (session || !retries) return session?.sdkSid ? session : undefined
  await pause(RETRY_MS)
  signal.throwIfAborted()
  return getSidWithRetry(uid, signal, retries - 1)
}
