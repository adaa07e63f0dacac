import { NoAnswer, type Answer } from './http'
import { phone } from './phone'
import { lengthOf, stream, typeOf } from './stream'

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
}

/** Fetches a file into a temporary one. As with any call, a status other than 200 is an answer too. */
export async function downloadFile(url: string, { onProgress, signal }: DownloadOptions = {}): Promise<{ status: number; file: Blob }> {
  if (phone.network === 'none') throw new NoAnswer('no network')
  signal?.throwIfAborted()
  const parts: Uint8Array<ArrayBuffer>[] = []
  let expected = 0
  let written = 0
  try {
    const response = await stream(url, {
      signal,
      onAnswer: (answer) => (expected = lengthOf(answer)),
      take(part) {
        written += part.length
        parts.push(part)
        onProgress?.({ percent: expected && Math.min(100, Math.floor((written / expected) * 100)), written, expected })
      },
    })
    return { status: response.status, file: new Blob(parts, { type: typeOf(response) }) }
  } catch (error) {
    if (signal?.aborted) throw signal.reason
    throw new NoAnswer(String(error))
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
