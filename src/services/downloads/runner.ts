import { watch } from 'vue'
import { refusalText, toLogin } from '@/calls'
import { events, exclusively, log, modal } from '@/runtime'
import { NoRoom } from '@/runtime/kept-files'
import { keepScreenOn } from '@/runtime/screen-on'
import { DOWNLOAD, useDownloads } from '@/store/downloads'
import type { DownloadItem } from '@/store/records'
import { useSession } from '@/store/session'
import { pause } from '@/utils/time'
import { logBegin, logEnd } from './calls'
import type { Engine } from './engine'
import { changeQueued, dropQueued, isSameVideo, latestLists, leaveQueue } from './lists'
import { overBreaks, whileWanted } from './network'
import { downloadEngine } from './own-engine'
import { plainTransfer } from './plain-transfer'
import { forget, PluginFailed, pluginTransfer } from './plugin-transfer'
import { running, STILL } from './progress'
import { tidy } from './tidy'

/** Held by the tab whose queue runs. */
export const QUEUE = 'downloads'

/** After a transfer by plugin the next lesson waits so long, in ms. */
const PLUGIN_PAUSE = 1000

const current = (): DownloadItem | undefined => useDownloads().downloadingArr.find(({ downloadStatus }) => downloadStatus === DOWNLOAD.running)

const hasFailed = ({ downloadStatus }: DownloadItem): boolean => downloadStatus === DOWNLOAD.failed

/** It was to run while nobody was signed in: it goes on with the next login. Another member finds it empty. */
let isDue = false

export function pauseForLogin(): void {
  if (downloadStop()) isDue = true
}

export function goOnAfterLogin(): void {
  if (isDue) downloadStart()
}

/** The running lesson, which is returned, keeps what it has, and goes on from there at the next start. */
export function downloadStop(): DownloadItem | undefined {
  const item = current()
  return item && changeQueued(item, { downloadStatus: DOWNLOAD.waiting })
}

/** The app may be on its way to its end, and a file of the plugin's can't be measured at the next start. */
export function keepReached(): void {
  const item = current()
  if (item) changeQueued(item, { ...running.value, downloadSpeed: STILL })
}

/** Starts the queue, or lets it go on. Lessons that have failed are offered again once no other waits. */
export function downloadStart(): void {
  isDue = !useSession().isLogin
  if (isDue) return void toLogin()
  const { downloadingArr } = latestLists()
  const next = downloadingArr.find(({ downloadStatus }) => downloadStatus === DOWNLOAD.waiting)
  if (!current() && next) changeQueued(next, { downloadStatus: DOWNLOAD.running })
  if (current()) void run()
  else if (downloadingArr.some(hasFailed)) void offerFailed()
}

async function offerFailed(): Promise<void> {
  const again = await modal({ title: '下载提示', content: '存在下载失败的视频，是否重新下载' })
  if (again === false) dropQueued(hasFailed)
  if (!again) return
  for (const item of latestLists().downloadingArr.filter(hasFailed)) changeQueued(item, { downloadStatus: DOWNLOAD.waiting })
  downloadStart()
}

/** One lesson after another, unless another tab does it: then its queue takes up what this one adds, until it ends. */
export let isAwake = false
async function run(): Promise<void> {
  if (isAwake) return
  isAwake = true
  await exclusively(QUEUE, async () => {
    const letSleep = keepScreenOn()
    useDownloads().reread()
    for (let item = current(); item; item = current()) await carryOut(item)
    letSleep()
  })
  isAwake = false
  if (current()) void run()
}

async function carryOut(item: DownloadItem): Promise<void> {
  const engine = item.ccVideoId ? downloadEngine() : undefined
  const control = new AbortController()
  // Stopped, deleted, signed out: here or in another tab.
  const isWanted = (): boolean => Boolean(current() && isSameVideo(current()!, item))
  const unwatch = watch(isWanted, (is) => void (is || control.abort()), { flush: 'sync' })
  running.value = {}
  try {
    item = await logged(item, control.signal)
    const changes = await (engine ? pluginTransfer(engine, item, control.signal) : plainTransfer(item, control.signal))
    unwatch()
    finish(item, changes)
    if (engine) await pause(PLUGIN_PAUSE)
  } catch (error) {
    unwatch()
    if (!control.signal.aborted) await fail(item, error, engine)
    else if (!changeQueued(item, { ...running.value, downloadSpeed: STILL })) await tidy()
  }
}

/** With the school's record of its download. */
async function logged(item: DownloadItem, signal: AbortSignal): Promise<DownloadItem> {
  if (item.downloadId) return item
  const record = await overBreaks(signal, () => whileWanted(signal, logBegin(item)))
  return changeQueued(item, { downloadId: record?.downloadId }) ?? item
}

function finish(item: DownloadItem, changes: Partial<DownloadItem>): void {
  const done = changeQueued(item, { ...running.value, ...changes, downloadStatus: DOWNLOAD.finished, progress: 100, downloadSpeed: STILL })
  if (!done) return
  const downloads = useDownloads()
  downloads.setDownloadArr([...downloads.downloadArr.filter((other) => !isSameVideo(other, done)), done])
  logEnd(done)
  downloadStart()
  events.emit('update', { msg: '下载成功' })
}

async function fail(item: DownloadItem, error: unknown, engine?: Engine): Promise<void> {
  const reason = error instanceof Error ? error.message : refusalText(error)
  log.info('download', reason)
  if (error instanceof NoRoom) {
    changeQueued(item, { ...running.value, downloadStatus: DOWNLOAD.waiting, downloadSpeed: STILL })
    void modal({ title: '下载提示', content: '手机存储空间不足，请先删除一些视频', showCancel: false, confirmText: '知道了' })
  } else if (error instanceof PluginFailed && engine) {
    logEnd(item, reason)
    const again = await modal({ title: '下载失败', content: '视频下载失败，是否重新下载' })
    forget(engine, item)
    if (again === false) leaveQueue(item)
    else if (!again) changeQueued(item, { downloadStatus: DOWNLOAD.waiting })
  } else {
    const failed = changeQueued(item, { downloadStatus: DOWNLOAD.failed, downloadSpeed: STILL })
    if (failed?.downloadId) logEnd(failed, reason)
    downloadStart()
  }
}
