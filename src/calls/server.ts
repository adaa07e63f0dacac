import { config } from '@/config'
import { httpRequest, isAppThere, log, NoAnswer, reloadApp, storage, toast } from '@/runtime'
import { isWebAddress } from '@/utils/web-address'

/** The server list, and the address chosen from it: both enciphered, under keys that tell nothing. */
const LIST = 'be8d18s'
const CHOSEN = 'd0c15b'

export const NO_ANSWER = '网络异常请重试！'

const LIST_TIMEOUT = 10_000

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

async function readList(text: unknown): Promise<string[]> {
  try {
    const { decryptDes } = await import('@/runtime/ciphers')
    const list = JSON.parse(decryptDes(String(text), config.des)) as { url: string }[]
    const urls = list.map((entry) => entry.url)
    return urls.every(isWebAddress) ? urls : []
  } catch {
    return []
  }
}

/** Fetches the list that a fail-over chooses from. Anything but a good list leaves the former one in use. */
export async function loadServerUrls(): Promise<void> {
  try {
    const { status, body } = await httpRequest({ url: config.serverListUrl, timeout: LIST_TIMEOUT })
    if (status === 200 && (await readList(body)).length) storage.set(LIST, body)
  } catch (error) {
    if (!(error instanceof NoAnswer)) throw error
  }
}

/** Changes to the next address of the list and loads the page anew, with the whole app, also when there is no other address. */
export async function reload(): Promise<void> {
  if (!(await isAppThere())) return void toast(NO_ANSWER)
  const list = await readList(storage.get(LIST))
  const next = list[list.indexOf(getServerUrl()) + 1] ?? list[0]
  if (next) {
    const { encryptDes } = await import('@/runtime/ciphers')
    storage.set(CHOSEN, encryptDes(next, config.des))
  }
  reloadApp()
}
