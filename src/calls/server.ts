import { config } from '@/config'
import { isAppThere, log, reloadApp, storage, toast } from '@/runtime'

/** The address chosen from the server list: enciphered, under a key that tells nothing. */
const CHOSEN = 'd0c15b'

export const NO_ANSWER = '网络异常请重试！'

let chosen = ''

/** The address that both services are reached at, without a trailing "/". */
export const getServerUrl = (): string => chosen || config.host

/** An earlier run has changed to another address. */
export const hasMoved = (): boolean => Boolean(storage.get(CHOSEN))

/** Reads the address that an earlier run has changed to. To be awaited before the first call. */
export async function restoreServerUrl(): Promise<void> {
  const stored = storage.get<string>(CHOSEN)
  if (!stored) return
  try {
    const { decryptDes } = await import('@/runtime/ciphers')
    chosen = decryptDes(stored, config.des)
  } catch (error) {
    log.error('stored server address', error)
  }
}

/** Changes to the next address of the list and loads the page anew, with the whole app, also when there is no other address. */
export async function reload(): Promise<void> {
  if (!(await isAppThere())) return void toast(NO_ANSWER)
  // A former release no longer finds it there.
  const list = await import('./server-list').catch(() => undefined)
  const next = await list?.findNext(getServerUrl())
  if (next) storage.set(CHOSEN, next)
  reloadApp()
}
