import { lengthOf, stream, typeOf } from './stream'

/**
 * Fetches one file into the browser's private file system. Only a worker can write there as it comes: iPhones before iOS 26
 * know no other way. The first message says what to fetch, any other one ends it. What happens is answered as a `Report`.
 */

export interface Order {
  url: string
  fileName: string
  /** The size of the whole file, of which a part lies there: only the rest is fetched. 0 begins anew. */
  size: number
  /** A part may stay. */
  staysBroken: boolean
  /** Types of what others answer in place of the file: that replaces nothing. */
  unfit?: RegExp
}

export type Report =
  | { kind: 'progress'; written: number; size: number; type: string }
  | { kind: 'done'; type: string }
  /** What came wasn't the file. */
  | { kind: 'refused'; status: number }
  /** The line has broken; there is no room; the file can't be opened. */
  | { kind: 'broken' | 'full' | 'closed'; text: string }

/** On older iPhones some of these answer later. */
interface AccessHandle {
  getSize(): number | Promise<number>
  truncate(size: number): void | Promise<void>
  write(part: Uint8Array, options: { at: number }): number
  flush(): void | Promise<void>
  close(): void | Promise<void>
}

class Full extends Error {}

/** The answer isn't what has been asked for. */
class Unfit extends Error {
  constructor(readonly status: number) {
    super()
  }
}

const REPORT_MS = 250
/** A browser can hold a file for a while after the page that wrote it has gone. */
const OPENING_MS = 5000

const control = new AbortController()

async function open(fileName: string): Promise<AccessHandle> {
  const directory = await navigator.storage.getDirectory()
  const handle = await directory.getFileHandle(fileName, { create: true })
  for (const end = Date.now() + OPENING_MS; ; await new Promise((resolve) => setTimeout(resolve, 100))) {
    try {
      return await (handle as unknown as { createSyncAccessHandle(): Promise<AccessHandle> }).createSyncAccessHandle()
    } catch (error) {
      if (Date.now() > end) throw error
    }
  }
}

/** Writes a part behind the others. Where there is no room Chrome answers a wrong number, and others throw. */
async function write(access: AccessHandle, part: Uint8Array, at: number): Promise<void> {
  try {
    if (access.write(part, { at }) === part.length) return
  } catch {
    // As much of it as there was room for is of no use.
  }
  await access.truncate(at)
  throw new Full('no room left')
}

async function fill(access: AccessHandle, { url, unfit }: Order, whole: number): Promise<Report> {
  let written = whole ? await access.getSize() : 0
  let size = whole
  let type = ''
  let ticking: ReturnType<typeof setInterval> | undefined
  const report = (): void => tell({ kind: 'progress', written, size, type })
  await stream(url, {
    headers: written ? { range: `bytes=${written}-` } : {},
    signal: control.signal,
    async onAnswer(answer) {
      type = typeOf(answer)
      if (answer.status === 206 && written + lengthOf(answer) === whole) return
      if (answer.status !== 200 || unfit?.test(type)) throw new Unfit(answer.status)
      size = lengthOf(answer)
      written = 0
      await access.truncate(0)
    },
    async take(part) {
      await write(access, part, written)
      written += part.length
      if (ticking) return
      report()
      ticking = setInterval(report, REPORT_MS)
    },
  }).finally(() => clearInterval(ticking))
  if (size && written !== size) throw new Error('cut short')
  return { kind: 'done', type }
}

/** The rest only counts if it makes the part whole; else the file has changed, and begins anew. */
async function fetchFile(access: AccessHandle, order: Order): Promise<Report> {
  try {
    return await fill(access, order, order.size)
  } catch (error) {
    if (error instanceof Unfit && (error.status === 206 || error.status === 416)) return fill(access, order, 0)
    throw error
  }
}

function failureOf(error: unknown): Report {
  if (error instanceof Unfit) return { kind: 'refused', status: error.status }
  return { kind: error instanceof Full ? 'full' : 'broken', text: String(error) }
}

/** A phone without any room doesn't even open a file. */
const closed = (error: Error): Report => ({ kind: error.name === 'QuotaExceededError' ? 'full' : 'closed', text: String(error) })

const tell = (report: Report): void => postMessage(report)

async function carryOut(order: Order): Promise<Report> {
  const { fileName, staysBroken } = order
  const access = await open(fileName)
  const report = await fetchFile(access, order).catch(failureOf)
  await access.flush()
  await access.close()
  if (report.kind !== 'done' && !staysBroken) await (await navigator.storage.getDirectory()).removeEntry(fileName)
  return report
}

addEventListener('message', ({ data }: MessageEvent<Order | 'stop'>) => {
  if (data === 'stop') control.abort()
  else void carryOut(data).catch(closed).then(tell)
})
