import { config } from '@/config'
import { httpRequest, NoAnswer, storage } from '@/runtime'
import { isWebAddress } from '@/utils/web-address'

/** The list that a fail-over chooses from: enciphered, under a key that tells nothing. */
const LIST = 'be8d18s'
const TIMEOUT = 10_000

const ciphers = () => import('@/runtime/ciphers')

async function readList(text: unknown): Promise<string[]> {
  try {
    const { decryptDes } = await ciphers()
    const list = JSON.parse(decryptDes(String(text), config.des)) as { url: string }[]
    const urls = list.map((entry) => entry.url)
    return urls.every(isWebAddress) ? urls : []
  } catch {
    return []
  }
}

/** Anything but a good list leaves the former one in use. */
export async function loadServerUrls(): Promise<void> {
  try {
    const { status, body } = await httpRequest({ url: config.serverListUrl, timeout: TIMEOUT })
    if (status === 200 && (await readList(body)).length) storage.set(LIST, body)
  } catch (error) {
    if (!(error instanceof NoAnswer)) throw error
  }
}

/** The address that follows the current one, enciphered; undefined without a list. */
export async function findNext(current: string): Promise<string | undefined> {
  const list = await readList(storage.get(LIST))
  const next = list[list.indexOf(current) + 1] ?? list[0]
  return next && (await ciphers()).encryptDes(next, config.des)
}
