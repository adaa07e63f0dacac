import { openKept } from '@/runtime/kept-files'
import { useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'
import { downloadEngine } from './engine'
import { isSameVideo } from './lists'
import { tidy } from './tidy'

/**
 * The video of a finished download, to be played from an object URL. Undefined when the phone has lost it: the lesson has
 * then left the lists.
 */
export async function openDownload(item: DownloadItem): Promise<Blob | undefined> {
  const file = item.videoPath ? await openKept(item.videoPath) : undefined
  if (!file) await deleteDownloads([item])
  return file
}

/** Deletes finished lessons with their files. */
export async function deleteDownloads(items: DownloadItem[]): Promise<void> {
  const engine = downloadEngine()
  for (const item of items) if (item.isNew) engine?.remove(item)
  const downloads = useDownloads()
  downloads.reread()
  downloads.setDownloadArr(downloads.downloadArr.filter((item) => !items.some((gone) => isSameVideo(gone, item))))
  await tidy()
}
