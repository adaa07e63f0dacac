/*
 * Drives the iOS plugin, which wants its own transfer object back for a pause, a resume or a
 * deletion. Each progress event therefore stores the newest object by video id before it is passed
 * on as progress, finish or failure. That map belongs to the module because each call of
 * downloadEngine builds a new engine.
 */
import { events } from '@/runtime'
import type { IosPlugin, IosTransfer } from '@/runtime/download-plugin'
import { speedText } from '@/utils/bytes'
import type { Engine } from './engine'
import { changeQueued } from './lists'
import { reached } from './progress'

const FINISHED = 4
const FAILED = 5

/** By video: the plugin takes its last word on a transfer back to change it. */
const known = new Map<string, IosTransfer>()

export function iosEngine(plugin: IosPlugin): Engine {
  const change = (ccVideoId: string | null | undefined, how: (transfer: IosTransfer) => void): void => {
    // Before the first event of a video there is no transfer, and a pause or resume then does
    // nothing.
    const transfer = known.get(ccVideoId!)
    if (transfer) how(transfer)
  }
  return {
    init: () => plugin.initDownloadManager(),
    setSdkSid: (_, sid) => plugin.setSdkSid(sid),
    start: ({ ccVideoId }, account, quality) => plugin.startWithDownload({ ...account, videoIds: [ccVideoId!], definitions: [quality] }),
    pause: ({ ccVideoId }) => change(ccVideoId, (transfer) => plugin.setDownloadPause(transfer)),
    resume: ({ ccVideoId }) => change(ccVideoId, (transfer) => plugin.setDownloadResume(transfer)),
    remove({ ccVideoId, iosCache }) {
      // After a restart the map is empty, so the copy kept with the lesson has to serve.
      const transfer = known.get(ccVideoId!) ?? (iosCache as IosTransfer | undefined)
      if (transfer) plugin.setDownloadDelete(transfer)
      known.delete(ccVideoId!)
    },
    follow: (item, { onProgress, onFinish, onFailure }) =>
      events.on<IosTransfer>('downloadProgressUpdate', (transfer) => {
        if (transfer.videoId !== item.ccVideoId) return
        // After a restart nothing else leads to what has come of it.
        if (!known.has(transfer.videoId)) changeQueued(item, { iosCache: transfer })
        // Comes after the check above, so the queue is written on a video's first event and not on
        // each one.
        known.set(transfer.videoId, transfer)
        const { progress, speed, totalBytesWritten, totalBytesExpectedToWrite: size } = transfer.progress
        if (transfer.state === FAILED) onFailure()
        else if (transfer.state === FINISHED) onFinish({ videoPath: transfer.filePath, videoSizeBytes: size, iosCache: transfer })
        else onProgress({ ...reached(totalBytesWritten, size), progress: Math.floor(progress * 100), downloadSpeed: speedText(speed) })
      }),
  }
}
