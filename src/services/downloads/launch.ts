import { watch } from 'vue'
import { downloadPlugin } from '@/runtime/download-plugin'
import { openKept } from '@/runtime/kept-files'
import { onStoredElsewhere, unlessElsewhere } from '@/runtime/other-tabs'
import { useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'
import { followAccounts } from './cloud-sessions'
import { downloadEngine } from './engine'
import { isQueued } from './lists'
import { forget } from './plugin-transfer'
import { reached } from './progress'
import { downloadStart, QUEUE } from './runner'
import { tidy } from './tidy'

/** As far as it has come, which its file tells. */
async function waiting(item: DownloadItem): Promise<DownloadItem> {
  const part = item.videoPath ? await openKept(item.videoPath) : undefined
  return { ...item, ...(part && reached(part.size, item.videoSizeBytes ?? 0)), downloadStatus: 0 }
}

/** After a restart nothing is running: what was goes back to waiting, and finished lessons leave the queue. */
async function repairQueue(): Promise<void> {
  const downloads = useDownloads()
  downloads.reread()
  const open = downloads.downloadingArr.filter(({ downloadStatus }) => downloadStatus !== 2)
  if (!open.length) return
  downloads.setDownloadingArr(await Promise.all(open.map((item) => (item.downloadStatus === 1 ? waiting(item) : item))))
}

/** What has left the queue before it arrived leaves nothing behind. */
function clearAfter(gone: DownloadItem[]): void {
  const engine = downloadEngine()
  for (const item of gone) if (engine && item.ccVideoId) forget(engine, item)
  void tidy()
}

/** Once for each run of the app, when its first screen stands. */
export async function wakeQueue(): Promise<void> {
  const downloads = useDownloads()
  onStoredElsewhere(['downloadingArr', 'downloadArr', 'downloadCourseArr', 'downloadNotes'], downloads.reread)
  const plugin = downloadPlugin()
  if (plugin && 'android' in plugin) plugin.android.getFilePath()
  followAccounts()
  await unlessElsewhere(QUEUE, async () => {
    await repairQueue()
    await tidy()
  })
  // What the queue of another tab leaves when that is closed goes on here.
  watch(() => downloads.isDownloading, (is) => void (is && downloadStart()), { immediate: true })
  watch(
    () => downloads.downloadingArr,
    (_, before) => {
      const gone = before.filter((item) => item.downloadStatus !== 2 && !isQueued(item))
      if (gone.length) clearAfter(gone)
    },
  )
}
