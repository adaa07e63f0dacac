import { NoAnswer, type Answer } from './http'
import { phone } from './phone'

const TIMEOUT = 60_000

export interface Progress {
  /** 0 to 100; stays 0 while the server doesn't say how much is to come. */
  percent: number
  written: number
  expected: number
}

interface DownloadOptions {
  onProgress?: (progress: Progress) => void
  /** An aborted download rejects with the signal's own reason, any other failure with `NoAnswer`. */
  signal?: AbortSignal
  /** Takes the bytes as they come, each part after the last, so that a large file never lies in memory. `file` stays empty. */
  take?: (part: Uint8Array<ArrayBuffer>) => unknown
}

/**
 * Fetches a file into a temporary one. As with any call, a status other than 200 is an answer too. It may take as long
 * as it likes, but not stand still.
 */
export async function downloadFile(url: string, options: DownloadOptions = {}): Promise<{ status: number; file: Blob }> {
  const parts: Uint8Array<ArrayBuffer>[] = []
  const { onProgress, signal, take = (part) => parts.push(part) } = options
  if (phone.network === 'none') throw new NoAnswer('no network')
  signal?.throwIfAborted()
  const control = new AbortController()
  const abort = (): void => control.abort()
  signal?.addEventListener('abort', abort)
  let standstill = setTimeout(abort, TIMEOUT)
  try {
    const response = await fetch(url, { signal: control.signal })
    // A packed answer says how long the packed bytes are, and we count the unpacked.
    const packed = response.headers.has('content-encoding')
    const expected = packed ? 0 : Number(response.headers.get('content-length') ?? 0)
    let written = 0
    const reader = response.body?.getReader()
    for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
      written += part.value.length
      await take(part.value)
      clearTimeout(standstill)
      standstill = setTimeout(abort, TIMEOUT)
      onProgress?.({ percent: expected && Math.min(100, Math.floor((written / expected) * 100)), written, expected })
    }
    const type = response.headers.get('content-type')?.split(';')[0] ?? ''
    return { status: response.status, file: new Blob(parts, { type }) }
  } catch (error) {
    if (signal?.aborted) throw signal.reason
    throw new NoAnswer(String(error))
  } finally {
    clearTimeout(standstill)
    // What can't be taken needn't come any more.
    abort()
  }
}

interface UploadOptions {
  url: string
  /** The name of the multipart field that holds the file. */
  name: string
  file: File
  fields?: Record<string, string | number>
  header?: Record<string, string>
}

/** Sends one file with further fields. The answer's body is text. */
export async function uploadFile({ url, name, file, fields = {}, header }: UploadOptions): Promise<Answer<string>> {
  if (phone.network === 'none') throw new NoAnswer('no network')
  const body = new FormData()
  for (const [field, value] of Object.entries(fields)) body.append(field, String(value))
  body.append(name, file)
  try {
    const response = await fetch(url, { method: 'POST', headers: header, body, signal: AbortSignal.timeout(TIMEOUT) })
    return { status: response.status, statusText: response.statusText, body: await response.text() }
  } catch (error) {
    throw new NoAnswer(String(error))
  }
}
