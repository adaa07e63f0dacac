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
}

export type Report =
  | { kind: 'progress'; written: number; size: number; type: string }
  | { kind: 'answered'; status: number; type: string }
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

async function fill(access: AccessHandle, url: string, whole: number): Promise<Report> {
  let written = whole ? await access.getSize() : 0
  let size = whole
  let type = ''
  let reportedAt = 0
  await stream(url, {
    headers: written ? { range: `bytes=${written}-` } : {},
    signal: control.signal,
    async onAnswer(answer) {
      type = typeOf(answer)
      if (answer.status === 206 && written + lengthOf(answer) === whole) return
      if (answer.status !== 200) throw new Unfit(answer.status)
      size = lengthOf(answer)
      written = 0
      await access.truncate(0)
    },
    async take(part) {
      await write(access, part, written)
      written += part.length
      if (Date.now() - reportedAt < REPORT_MS) return
      reportedAt = Date.now()
      tell({ kind: 'progress', written, size, type })
    },
  })
  if (size && written !== size) throw new Error('cut short')
  return { kind: 'answered', status: 200, type }
}

/** The rest only counts if it makes the part whole; else the file has changed, and begins anew. */
async function fetchFile(access: AccessHandle, url: string, size: number): Promise<Report> {
  try {
    return await fill(access, url, size)
  } catch (error) {
    if (error instanceof Unfit && (error.status === 206 || error.status === 416)) return fill(access, url, 0)
    throw error
  }
}

function failureOf(error: unknown): Report {
  if (error instanceof Unfit) return { kind: 'answered', status: error.status, type: '' }
  return { kind: error instanceof Full ? 'full' : 'broken', text: String(error) }
}

const tell = (report: Report): void => postMessage(report)

async function carryOut({ url, fileName, size, staysBroken }: Order): Promise<Report> {
  let access: AccessHandle
  try {
    access = await open(fileName)
  } catch (error) {
    return { kind: 'closed', text: String(error) }
  }
  const report = await fetchFile(access, url, size).catch(failureOf)
  await access.flush()
  await access.close()
  const isWhole = report.kind === 'answered' && report.status === 200
  if (!isWhole && !staysBroken) await (await navigator.storage.getDirectory()).removeEntry(fileName)
  return report
}

addEventListener('message', ({ data }: MessageEvent<Order | 'stop'>) => {
  if (data === 'stop') control.abort()
  else void carryOut(data).then(tell)
})
