import type { CloudAccount } from '@/runtime/download-plugin'
import type { DownloadItem } from '@/store/records'
import type { DownloadProgress } from './progress'

export interface Listener {
  onProgress(progress: DownloadProgress): void
  /** With what makes the lesson a finished one. */
  onFinish(changes: Partial<DownloadItem>): void
  onFailure(): void
}

/** The download plugin as the queue uses it, whatever the system. */
export interface Engine {
  init(account: CloudAccount): void
  setSdkSid(accountId: string, sid: string): void
  start(item: DownloadItem, account: CloudAccount, quality: number): void
  pause(item: DownloadItem): void
  resume(item: DownloadItem): void
  /** Deletes what there is of a lesson, finished or not. */
  remove(item: DownloadItem): void
  /** Returns the way to stop listening. */
  follow(item: DownloadItem, listener: Listener): () => void
}
