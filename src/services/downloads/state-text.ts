import { DOWNLOAD, useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'

/** What has become of a lesson that was queued. */
export function stateText({ downloadStatus }: DownloadItem): string {
  if (downloadStatus === DOWNLOAD.waiting) return useDownloads().isDownloading ? '等待下载' : '已暂停'
  if (downloadStatus === DOWNLOAD.running) return '下载中'
  return downloadStatus === DOWNLOAD.finished ? '已下载' : '下载失败'
}
