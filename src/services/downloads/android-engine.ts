/*
 * Turns the queue's orders into calls of the Android plugin, and the plugin's events into
 * callbacks for one lesson. The events aren't bound to a lesson, so each handler compares the
 * video id first. While a lesson is followed, a timer asks for news, which comes back as onUpdate;
 * the end of a download has its own event. The function that follow returns must be called, or the
 * timer and both handlers live on.
 */
import { events } from '@/runtime'
import type { AndroidFile, AndroidPlugin, AndroidTransfer } from '@/runtime/download-plugin'
import type { Engine } from './engine'
import { isUnfinished } from './lists'

/** The plugin tells how far it is only when it is asked, in ms. */
const POLL = 1000

const UNDER_WAY = 200
const FAILED = 500

/** "3M/34M", in either order. */
function amountsOf(text: string): string[] {
  const units = 'BKMG'
  // The unit's first letter gives the power of 1024; an unknown or absent one counts as bytes.
  // Thus "1.2M/900K" compares 1258291 with 921600 and gives 900K first, though 1.2 is the smaller
  // number.
  const bytes = (amount: string): number => parseFloat(amount) * 1024 ** Math.max(0, units.indexOf(amount.replace(/[\d.\s]/g, '')[0] ?? ''))
  return text.split('/').sort((one, other) => bytes(one) - bytes(other))
}

export function androidEngine(plugin: AndroidPlugin): Engine {
  const named = ({ ccVideoId }: { ccVideoId?: string | null }) => [{ videoId: ccVideoId! }]
  return {
    init: (account) => plugin.init(account),
    setSdkSid: (accountId, sid) => plugin.setSdkSid(accountId, sid),
    start: ({ ccVideoId, chapterName }, account, definition) =>
      plugin.startWithDownload([{ ...account, videoId: ccVideoId!, downloadTitle: chapterName, definition }]),
    pause: (item) => plugin.setDownloadPause(named(item)),
    resume: (item) => plugin.setDownloadResume(named(item)),
    remove(item) {
      // A finished file is named by its format, which onFinish below has put into androidCache,
      // and its title.
      if (isUnfinished(item)) plugin.setDownloadDelete(named(item))
      else plugin.setDownloadFinishedDelete({ format: item.androidCache, title: item.chapterName })
    },
    follow(item, { onProgress, onFinish, onFailure }) {
      const unlisten = [
        events.on<{ data: AndroidTransfer[] }>('onUpdate', ({ data: [transfer] }) => {
          if (!transfer || transfer.videoId !== item.ccVideoId) return
          if (transfer.status === FAILED) return onFailure()
          if (transfer.status !== UNDER_WAY) return
          const [curMBytes = '', totalMBytes = ''] = amountsOf(transfer.progressText)
          onProgress({ progress: transfer.downloadProgressBarValue, downloadSpeed: transfer.speed, curMBytes, totalMBytes })
        }),
        events.on<{ data: AndroidFile }>('onDownloadFinish', ({ data }) => {
          if (data.videoId !== item.ccVideoId || !data.videoPath) return
          const { videoPath, end, format, quality } = data
          onFinish({ videoPath, videoSizeBytes: end, androidCache: format, definition: quality })
          plugin.setDownloadDelete(named(item))
        }),
      ]
      const poll = setInterval(() => plugin.update(), POLL)
      return () => {
        clearInterval(poll)
        unlisten.forEach((stop) => stop())
      }
    },
  }
}
