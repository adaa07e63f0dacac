import { downloadFile, type Progress } from './transfer'

/** The phone has no room for a file, or its browser keeps none: over plain http, and in some private windows. */
export class NotKept extends Error {}

interface Options {
  onProgress?: (progress: Progress) => void
  signal?: AbortSignal
}

/** A file's name in the browser's private file system, which takes no long ones. */
async function fileNameOf(name: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(name))
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** The worker that writes one file. It answers each message once that is done, with what went wrong. */
function startWriter(): { tell: (message: unknown) => Promise<void>; end: () => void } {
  const worker = new Worker(new URL('./kept-files-worker.ts', import.meta.url), { type: 'module' })
  const tell = (message: unknown): Promise<void> =>
    new Promise((resolve, reject) => {
      worker.onmessage = ({ data: failure }) => (failure ? reject(new NotKept(failure)) : resolve())
      worker.onerror = () => reject(new NotKept('no worker'))
      // A part moves over, so that it leaves nothing behind here.
      worker.postMessage(message, message instanceof Uint8Array ? [message.buffer] : [])
    })
  return { tell, end: () => worker.terminate() }
}

/**
 * Downloads a file and keeps it for good. Only its newest part lies in memory, so it may be as large as a film. It replaces
 * the file of the same `name`, also what the end of the app has left of one. Returns the path by which it opens after a
 * restart too; none for a status other than 200. Rejects as `downloadFile` does, or with `NotKept`.
 */
export async function keepDownload(url: string, name: string, options: Options = {}): Promise<{ status: number; path?: string }> {
  if (!navigator.storage?.getDirectory) throw new NotKept('no file system')
  const fileName = await fileNameOf(name)
  const writer = startWriter()
  try {
    await writer.tell(fileName)
    let isWhole = false
    let unwritten: unknown
    const take = (part: unknown): Promise<void> => writer.tell(part).catch((error: unknown) => Promise.reject((unwritten = error)))
    try {
      const { status, file } = await downloadFile(url, { ...options, take })
      isWhole = status === 200
      return { status, path: isWhole ? `${fileName};${file.type}` : undefined }
    } catch (error) {
      throw unwritten ?? error
    } finally {
      await writer.tell(isWhole)
    }
  } finally {
    writer.end()
  }
}

/** The file at a kept path; undefined when the browser has thrown it away. */
export async function openKept(path: string): Promise<Blob | undefined> {
  const [fileName = '', type] = path.split(';')
  try {
    const directory = await navigator.storage.getDirectory()
    const file = await (await directory.getFileHandle(fileName)).getFile()
    return file.slice(0, file.size, type)
  } catch {
    return undefined
  }
}
