/*
 * Runs a download against a fake server on a fake clock: the limit holds for each pause, not for
 * the whole.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { NoAnswer } from './http'
import { downloadFile } from './transfer'

const PAUSE = 50_000

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** A server that sends so many bytes, one at a time with a long pause before each, and then no more. */
function serve(bytes: number): void {
  vi.stubGlobal('fetch', (_url: string, { signal }: { signal: AbortSignal }) => {
    const body = new ReadableStream({
      start(controller) {
        // The stubbed `fetch` doesn't heed the signal by itself; without this the last read would
        // never end.
        signal.addEventListener('abort', () => controller.error(signal.reason))
        for (let sent = 1; sent <= bytes; sent++) setTimeout(() => controller.enqueue(new Uint8Array(1)), sent * PAUSE)
      },
    })
    return Promise.resolve(new Response(body))
  })
}

test('a download may take its time, but fails when nothing more comes', async () => {
  vi.useFakeTimers()
  serve(3)
  const onProgress = vi.fn()
  const download = downloadFile('/package', { onProgress }).catch((error: unknown) => error)
  // Parts come at 50, 100 and 150 s; the last one restarts the 60 s wait, which ends at 210 s,
  // after this step and before the next.
  await vi.advanceTimersByTimeAsync(4 * PAUSE)
  expect(onProgress).toHaveBeenCalledTimes(3)
  await vi.advanceTimersByTimeAsync(PAUSE)
  expect(await download).toBeInstanceOf(NoAnswer)
})
