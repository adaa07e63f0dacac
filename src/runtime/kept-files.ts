import { toHex } from '@/utils/hex'
import { onNetworkChange } from './device'
import { NoAnswer } from './http'
import type { Order, Report } from './kept-files-worker'
import { log } from './log'
import { phone } from './phone'

/** The phone doesn't keep the file: its browser keeps none over plain http and in some private windows. */
export class NotKept extends Error {}

/** It has no room left. */
export class NoRoom extends NotKept {}

export const canKeep = (): boolean => Boolean(navigator.storage?.getDirectory)

/** Asks the browser not to clear away by itself what is kept; it may refuse. */
export const keepForGood = async (): Promise<boolean> => Boolean(await navigator.storage.persist?.())

/** A file that is on its way: it lies at `path`, and is whole when it has `size` bytes; 0 while nobody knows. */
export interface KeptPart {
  path: string
  size: number
  written: number
}

interface Options {
  signal?: AbortSignal
  /** Hears of the file four times a second. With it, what a broken transfer leaves stays on the phone. */
  onPart?: (part: KeptPart) => void
  /** What the same file has been said to measure before: only the rest of it is fetched. */
  size?: number
  /** Types of what others answer in place of the file, such as error pages: as with another status, what was there stays. */
  unfit?: RegExp
}

/** A file's name in the browser's private file system, which takes no long ones. */
export async function fileNameOf(name: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(name))
  return toHex(new Uint8Array(digest))
}

function carryOut(worker: Worker, order: Order, onProgress: (report: Report & { kind: 'progress' }) => void): Promise<Report> {
  return new Promise((resolve) => {
    worker.onmessage = ({ data: report }: MessageEvent<Report>) => (report.kind === 'progress' ? onProgress(report) : resolve(report))
    worker.onerror = () => resolve({ kind: 'broken', text: 'no worker' })
    worker.postMessage(order)
  })
}

/**
 * Downloads a file and keeps it for good; it never lies in memory, so it may be as large as a film. It replaces the file of
 * the same `name`, also what the end of the app has left of one. Returns the path by which it opens after a restart too;
 * none for a status other than 200 or an `unfit` type. Rejects as `downloadFile` does, or with `NotKept`.
 */
export async function keepDownload(url: string, name: string, options: Options = {}): Promise<{ status: number; path?: string }> {
  const { signal, onPart, size = 0, unfit } = options
  if (!canKeep()) throw new NotKept('no file system')
  const fileName = await fileNameOf(name)
  if (phone.network === 'none') throw new NoAnswer('no network')
  signal?.throwIfAborted()
  const worker = new Worker(new URL('./kept-files-worker.ts', import.meta.url), { type: 'module' })
  const stop = (): void => worker.postMessage('stop')
  signal?.addEventListener('abort', stop)
  const unlisten = onNetworkChange((type) => void (type === 'none' && stop()))
  try {
    const order = { url: new URL(url, location.href).href, fileName, size, staysBroken: Boolean(onPart), unfit }
    const report = await carryOut(worker, order, ({ written, size: whole, type }) => onPart?.({ path: `${fileName};${type}`, size: whole, written }))
    signal?.throwIfAborted()
    if (report.kind === 'done') return { status: 200, path: `${fileName};${report.type}` }
    if (report.kind === 'refused') return { status: report.status }
    if (report.kind === 'full') throw new NoRoom()
    throw report.kind === 'closed' ? new NotKept(report.text) : new NoAnswer('text' in report ? report.text : '')
  } finally {
    signal?.removeEventListener('abort', stop)
    unlisten()
    worker.terminate()
  }
}

/** Whether it is the path of a kept file, and no address. */
export const isKept = (path: string): boolean => /^\w+;/.test(path)

/** The name of the file at a kept path. */
export const fileAt = (path: string): string => path.split(';')[0]!

/** So often in a row a browser may fail to open a file, and so long it is left alone each time, in ms. */
const OPENINGS = 3
const OPENING_PAUSE = 300

/** The file at a kept path; undefined when the browser has thrown it away. Rejects with `NotKept` when it can't be told. */
export async function openKept(path: string): Promise<Blob | undefined> {
  if (!canKeep()) return undefined
  for (let opening = 1; ; opening++) {
    try {
      const directory = await navigator.storage.getDirectory()
      const file = await (await directory.getFileHandle(fileAt(path))).getFile()
      return file.slice(0, file.size, path.split(';')[1])
    } catch (error) {
      if ((error as Error).name === 'NotFoundError') return undefined
      if (opening === OPENINGS) throw new NotKept(String(error))
    }
    await new Promise((resolve) => setTimeout(resolve, OPENING_PAUSE))
  }
}

/** The names of all files that are kept; undefined when the browser can't tell. */
export async function listKept(): Promise<string[] | undefined> {
  try {
    const directory = (await navigator.storage.getDirectory()) as FileSystemDirectoryHandle & { keys(): AsyncIterable<string> }
    const names: string[] = []
    for await (const name of directory.keys()) names.push(name)
    return names
  } catch (error) {
    log.info('kept files', String(error))
    return undefined
  }
}

/** One that is just being written stays. */
export async function removeKept(fileName: string): Promise<void> {
  try {
    await (await navigator.storage.getDirectory()).removeEntry(fileName)
  } catch (error) {
    log.info('kept file', String(error))
  }
}
