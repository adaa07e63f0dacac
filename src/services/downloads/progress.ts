import { computed, type ComputedRef } from 'vue'
import { acrossTabs } from '@/runtime/other-tabs'
import { DOWNLOAD, useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'
import { sizeText, speedText, wholeMebibytes } from '@/utils/bytes'

export type DownloadProgress = Pick<DownloadItem, 'progress' | 'curMBytes' | 'totalMBytes' | 'downloadSpeed'>

export const STILL = speedText(0)
/** In place of a speed: the phone's network is gone, or leads nowhere. */
export const NO_LINE = '等待网络'

/** How far the running lesson is. The lists are stored when a lesson changes its state, not each second. */
export const running = acrossTabs<Partial<DownloadProgress>>('running download', {})

/** The queue as it is at the moment. */
export const useQueue = (): ComputedRef<DownloadItem[]> =>
  computed(() => useDownloads().downloadingArr.map((item) => (item.downloadStatus === DOWNLOAD.running ? { ...item, ...running.value } : item)))

/** What has become of a lesson that was queued. */
export function stateText({ downloadStatus }: DownloadItem): string {
  if (downloadStatus === DOWNLOAD.waiting) return useDownloads().isDownloading ? '等待下载' : '已暂停'
  if (downloadStatus === DOWNLOAD.running) return '下载中'
  return downloadStatus === DOWNLOAD.finished ? '已下载' : '下载失败'
}

export const reached = (written: number, size: number): Omit<DownloadProgress, 'downloadSpeed'> => ({
  progress: size ? Math.min(100, Math.floor((written / size) * 100)) : 0,
  curMBytes: sizeText(written),
  totalMBytes: size ? wholeMebibytes(size) : '',
})

/** Tells the speed of a transfer, anew with each second. It counts from the bytes that were there already. */
export function speedometer(written: number): (now: number) => string {
  let second = 0
  let before = written
  let text = STILL
  return (now) => {
    const current = Math.floor(Date.now() / 1000)
    if (current > second) {
      text = speedText(now - before)
      second = current
      before = now
    }
    return text
  }
}
