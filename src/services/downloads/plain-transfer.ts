import { secure } from '@/calls'
import { NoAnswer } from '@/runtime'
import { keepDownload, openKept, type KeptPart } from '@/runtime/kept-files'
import type { DownloadItem } from '@/store/records'
import { wholeMebibytes } from '@/utils/bytes'
import { askAddress } from './calls'
import { changeQueued, videoKey } from './lists'
import { overBreaks, whileWanted } from './network'
import { reached, running, speedometer, STILL } from './progress'

/** As such come error pages, and the login page of a Wi-Fi, whatever has been asked for. */
const PAGE = /^text\/|json|xml/

/** The whole file has come before, and only the end of its transfer was missed. */
const isWhole = async ({ videoPath, videoSizeBytes }: DownloadItem): Promise<boolean> =>
  Boolean(videoPath && videoSizeBytes) && (await openKept(videoPath!))?.size === videoSizeBytes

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
    const address = await whileWanted(signal, askAddress(item))
    if (!address) throw new Error('no address')
    const options = { signal, size: item.videoSizeBytes, unfit: PAGE, onPart }
    const { status, path } = await keepDownload(secure(address), String(videoKey(item)), options).finally(
      () => (running.value = { ...running.value, downloadSpeed: STILL }),
    )
    if (status >= 500) throw new NoAnswer(`status ${status}`)
    const video = path && (await openKept(path))
    if (!video) throw new Error(`status ${status}, no video`)
    return { videoPath: path, videoSizeBytes: video.size }
  })
}
