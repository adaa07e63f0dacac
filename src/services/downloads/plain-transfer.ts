import { keepDownload, openKept, type KeptPart } from '@/runtime/kept-files'
import type { DownloadItem } from '@/store/records'
import { wholeMebibytes } from '@/utils/bytes'
import { askAddress } from './calls'
import { changeQueued, videoKey } from './lists'
import { accepted, overBreaks } from './network'
import { reached, running, speedometer, STILL } from './progress'

/** The whole file has come before, and only the end of its transfer was missed. */
async function isWhole({ videoPath, videoSizeBytes }: DownloadItem): Promise<boolean> {
  return Boolean(videoPath && videoSizeBytes) && (await openKept(videoPath!))?.size === videoSizeBytes
}

/** What it takes to go on after a restart is stored, and only that. */
function noted(item: DownloadItem, { path, size }: KeptPart): DownloadItem {
  if (path === item.videoPath && size === item.videoSizeBytes) return item
  const changes = { videoPath: path, videoSizeBytes: size, totalMBytes: wholeMebibytes(size) }
  return changeQueued(item, changes) ?? { ...item, ...changes }
}

/** Brings a lesson as a file. Resolves with what makes it a finished one. */
export function plainTransfer(item: DownloadItem, signal: AbortSignal): Promise<Partial<DownloadItem>> {
  return overBreaks(signal, async (moved) => {
    if (await isWhole(item)) return {}
    let speed: ((written: number) => string) | undefined
    function onPart(part: KeptPart): void {
      moved()
      speed ??= speedometer(item.videoSizeBytes ? part.written : 0)
      running.value = { ...reached(part.written, part.size), downloadSpeed: speed(part.written) }
      item = noted(item, part)
    }
    const address = await accepted(signal, askAddress(item))
    const { status, path } = await keepDownload(address, String(videoKey(item)), { signal, size: item.videoSizeBytes, onPart }).finally(
      () => (running.value = { ...running.value, downloadSpeed: STILL }),
    )
    if (!path) throw new Error(`status ${status}`)
    return { videoPath: path, videoSizeBytes: (await openKept(path))?.size }
  })
}
