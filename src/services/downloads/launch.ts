import { watch } from 'vue'
import { log, storeAgain } from '@/runtime'
import { downloadPlugin } from '@/runtime/download-plugin'
import { openKept } from '@/runtime/kept-files'
import { onStoredElsewhere, unlessElsewhere } from '@/runtime/other-tabs'
import { whenHidden } from '@/runtime/when-hidden'
import { useDownloads } from '@/store/downloads'
import { useSession } from '@/store/session'
import { followAccounts } from './cloud-sessions'
import { changeQueued, dropFinished, isSameVideo, isUnfinished } from './lists'
import { downloadEngine } from './own-engine'
import { forget } from './plugin-transfer'
import { reached } from './progress'
import { downloadStart, downloadStop, goOnAfterLogin, isAwake, keepReached, pauseForLogin, QUEUE } from './runner'
import { tidy } from './tidy'

/** After a restart nothing is running: what was goes back to waiting, and finished lessons leave the queue. */
async function repairQueue(): Promise<void> {
  // The learner may have been quicker.
  if (isAwake) return
  dropFinished()
  const item = downloadStop()
  const part = item?.videoPath ? await openKept(item.videoPath).catch(log.error) : undefined
  if (item && part) changeQueued(item, reached(part.size, item.videoSizeBytes ?? 0))
}

/** Once for each run of the app, when its first screen stands. */
export async function wakeQueue(): Promise<void> {
  const downloads = useDownloads()
  const session = useSession()
  onStoredElsewhere(['downloadingArr', 'downloadArr', 'downloadCourseArr', 'downloadNotes'], downloads.reread)
  const plugin = downloadPlugin()
  if (plugin && 'android' in plugin) plugin.android.getFilePath()
  followAccounts()
  whenHidden(storeAgain)
  whenHidden(keepReached)
  watch(
    () => session.lapsedId,
    (id) => void (id && pauseForLogin()),
    { flush: 'sync' },
  )
  watch(
    () => session.isLogin,
    (is) => void (is && goOnAfterLogin()),
  )
  // What has left the queue before it arrived leaves nothing behind.
  watch(
    () => downloads.downloadingArr,
    (queue, before) => {
      const engine = downloadEngine()
      const gone = before.filter((item) => isUnfinished(item) && !queue.some((other) => isSameVideo(other, item)))
      for (const item of gone) if (engine && item.ccVideoId) forget(engine, item)
      if (gone.length) void tidy()
    },
  )
  await unlessElsewhere(QUEUE, async () => {
    await repairQueue()
    await tidy()
  })
  // What the queue of another tab leaves when that is closed goes on here.
  watch(
    () => downloads.isDownloading,
    (is) => void (is && session.isLogin && downloadStart()),
    { immediate: true },
  )
}
