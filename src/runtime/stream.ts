/** Between two parts, in ms. */
const STANDSTILL = 60_000

interface StreamOptions {
  headers?: Record<string, string>
  signal?: AbortSignal
  /** Sees the answer before its bytes; what it throws ends the call. */
  onAnswer?: (response: Response) => unknown
  /** Takes the bytes as they come, each part after the last. */
  take: (part: Uint8Array<ArrayBuffer>) => unknown
}

/** Fetches a file part by part. It may take as long as it likes, but not stand still. */
export async function stream(url: string, { headers, signal, onAnswer, take }: StreamOptions): Promise<Response> {
  const control = new AbortController()
  const abort = (): void => control.abort()
  signal?.addEventListener('abort', abort)
  let standstill = setTimeout(abort, STANDSTILL)
  try {
    const response = await fetch(url, { headers, signal: control.signal })
    await onAnswer?.(response)
    const reader = response.body?.getReader()
    for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
      await take(part.value)
      clearTimeout(standstill)
      standstill = setTimeout(abort, STANDSTILL)
    }
    return response
  } finally {
    clearTimeout(standstill)
    signal?.removeEventListener('abort', abort)
    // What can't be taken needn't come any more.
    abort()
  }
}

/** In bytes; 0 when the answer doesn't tell. A packed one says how long the packed bytes are, and we count the unpacked. */
export const lengthOf = ({ headers }: Response): number => (headers.has('content-encoding') ? 0 : Number(headers.get('content-length') ?? 0))

export const typeOf = ({ headers }: Response): string => headers.get('content-type')?.split(';')[0] ?? ''
