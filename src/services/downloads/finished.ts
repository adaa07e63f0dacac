import { openKept } from '@/runtime/kept-files'
import type { DownloadItem } from '@/store/records'
import { isSameVideo, keepOnly } from './lists'
import { downloadEngine } from './own-engine'
import { tidy } from './tidy'

/**
 * Whether a finished download can be played. False when the phone has lost its file: the lesson has then left the lists. Where
 * the phone can't tell, the player will.
 */
export async function openDownload(item: DownloadItem): Promise<boolean> {
  const isThere = Boolean(item.videoPath) && (await openKept(item.videoPath!).then(Boolean, () => true))
  if (!isThere) await deleteDownloads([item])
  return isThere
}

/** Deletes finished lessons with their files. */
export async function deleteDownloads(items: DownloadItem[]): Promise<void> {
  const engine = downloadEngine()
  for (const item of items) if (item.isNew) engine?.remove(item)
  keepOnly((item) => !items.some((gone) => isSameVideo(gone, item)))
  await tidy()
}
