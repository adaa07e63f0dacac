import { isIos, networkType } from './device'
import { events } from './events'
import { keepDownload, fileAt, fileNameOf, openKept, removeKept } from './kept-files'
import { phone } from './phone'
import { isPlayed } from './played'
import { storage } from './storage'

/** An account in the video cloud. */
export interface CloudAccount {
  userId: string
  apiKey: string | null
}

/** Event `onUpdate`, for each transfer. 200: under way, 500: failed. */
export interface AndroidTransfer {
  videoId: string
  status: number
  downloadProgressBarValue: number
  /** Such as "3M/34M". */
  progressText: string
  speed: string
}

/** Event `onDownloadFinish`. */
export interface AndroidFile {
  videoId: string
  videoPath: string
  end: number
  format: string
  quality: number
}

/** Event `downloadProgressUpdate`; also how the plugin knows the transfer. 4: finished, 5: failed, others: under way. */
export interface IosTransfer {
  videoId: string
  state: number
  progress: { progress: number; speed: number; totalBytesExpectedToWrite: number; totalBytesWritten: number }
  filePath?: string
}

export interface AndroidPlugin {
  getFilePath(): string
  init(account: CloudAccount): void
  setSdkSid(accountId: string, sid: string): void
  startWithDownload(lessons: (CloudAccount & { videoId: string; downloadTitle: string; definition: number })[]): void
  /** Asks for an `onUpdate`. */
  update(): void
  setDownloadPause(videos: { videoId: string }[]): void
  setDownloadResume(videos: { videoId: string }[]): void
  /** Forgets transfers; the file of a finished one stays. */
  setDownloadDelete(videos: { videoId: string }[]): void
  setDownloadFinishedDelete(file: { format: unknown; title: string }): void
}

export interface IosPlugin {
  initDownloadManager(): void
  setSdkSid(sid: string): void
  startWithDownload(lesson: CloudAccount & { videoIds: string[]; definitions: number[] }): void
  setDownloadPause(transfer: IosTransfer): void
  setDownloadResume(transfer: IosTransfer): void
  /** With its file, finished or not. */
  setDownloadDelete(transfer: IosTransfer): void
}

/** Where the video cloud hands out whole files. */
const CLOUD = '/demo/video-cloud'
/** How large those are that have begun to come, by video. */
const SIZES = 'cloudVideos'

interface Transfer {
  videoId: string
  quality: number
  state: 'running' | 'paused' | 'done' | 'failed'
  written: number
  size: number
  /** In bytes per second. */
  speed: number
  path: string
  control: AbortController
  /** Done when nothing is written any more. */
  work: Promise<void>
}

const transfers = new Map<string, Transfer>()
let session = ''

const sizes = (): Record<string, number> => storage.get<Record<string, number>>(SIZES) || {}

/** Plays the plugin's own work, into the same files as the app's. */
async function carryOut(transfer: Transfer): Promise<void> {
  const { videoId, quality, control } = transfer
  const { signal } = control
  let start: { at: number; written: number } | undefined
  try {
    // What an earlier run has left counts from the start.
    const part = await openKept(await fileNameOf(videoId))
    Object.assign(transfer, { written: part?.size ?? 0, size: sizes()[videoId] ?? 0 })
    signal.throwIfAborted()
    push(transfer)
    const query = new URLSearchParams({ sid: session, definition: String(quality) })
    const { path } = await keepDownload(`${CLOUD}/${videoId}?${query}`, videoId, {
      signal,
      size: sizes()[videoId],
      onPart({ written, size }) {
        start ??= { at: Date.now(), written }
        if (size !== sizes()[videoId]) storage.set(SIZES, { ...sizes(), [videoId]: size })
        const passed = Date.now() - start.at
        if (passed >= 1000) {
          transfer.speed = ((written - start.written) * 1000) / passed
          start = { at: Date.now(), written }
        }
        Object.assign(transfer, { written, size })
        if (phone.outcomes.downloadPlugin === 'failed') control.abort()
        else push(transfer)
      },
    })
    Object.assign(transfer, path ? { path, written: transfer.size, state: 'done' } : { state: 'failed' })
  } catch {
    // Paused, or forgotten.
    if (transfer.state !== 'running') return
    transfer.state = (await networkType()) === 'none' ? 'paused' : 'failed'
  }
  if (transfer.state === 'done') tellFinish(transfer)
  push(transfer)
}

function begin(videoId: string, quality: number): void {
  const known = transfers.get(videoId)
  const control = new AbortController()
  const transfer: Transfer = {
    written: 0,
    size: 0,
    path: '',
    ...known,
    videoId,
    quality,
    control,
    speed: 0,
    state: 'running',
    work: Promise.resolve(),
  }
  transfers.set(videoId, transfer)
  push(transfer)
  transfer.work = (known?.work ?? Promise.resolve()).then(() => carryOut(transfer))
}

function pause(videoId: string): void {
  const transfer = transfers.get(videoId)
  if (transfer?.state !== 'running') return
  transfer.state = 'paused'
  transfer.control.abort()
}

function resume(videoId: string): void {
  const transfer = transfers.get(videoId)
  if (transfer?.state === 'paused') begin(videoId, transfer.quality)
}

/** What has only come in part is of no use any more. */
async function forget(videoId: string, { withFile = false } = {}): Promise<void> {
  const transfer = transfers.get(videoId)
  const isDone = transfer?.state === 'done'
  pause(videoId)
  transfers.delete(videoId)
  await transfer?.work
  if (withFile || !isDone) await removeKept(await fileNameOf(videoId))
}

const percentOf = ({ written, size }: Transfer): number => (size ? Math.floor((written / size) * 100) : 0)

const mebibytes = (bytes: number): string => `${Math.floor(bytes / 1024 / 1024)}M`

/** Android's plugin enciphers what it brings, which its ending tells. */
function tellFinish({ videoId, path, size: end, quality }: Transfer): void {
  const file: AndroidFile = { videoId, videoPath: `${path};.pcm`, end, format: path, quality }
  if (!isIos()) events.emit('onDownloadFinish', { data: file })
}

const iosState = { running: 1, paused: 2, done: 4, failed: 5 }

/** On an iPhone the plugin tells by itself how far it is. */
function push(transfer: Transfer): void {
  if (!isIos()) return
  const { videoId, state, written: totalBytesWritten, size: totalBytesExpectedToWrite, speed, path: filePath } = transfer
  const progress = { progress: percentOf(transfer) / 100, speed, totalBytesExpectedToWrite, totalBytesWritten }
  events.emit('downloadProgressUpdate', { videoId, state: iosState[state], progress, filePath } satisfies IosTransfer)
}

const android: AndroidPlugin = {
  getFilePath: () => '/',
  init: () => undefined,
  setSdkSid: (_, sid) => void (session = sid),
  startWithDownload: (lessons) => lessons.forEach(({ videoId, definition }) => begin(videoId, definition)),
  update() {
    const data = Array.from(transfers.values(), (transfer): AndroidTransfer => ({
      videoId: transfer.videoId,
      status: { running: 200, paused: 300, done: 400, failed: 500 }[transfer.state],
      downloadProgressBarValue: percentOf(transfer),
      progressText: `${mebibytes(transfer.written)}/${mebibytes(transfer.size)}`,
      speed: `${Math.floor(transfer.speed / 1024)}K/S`,
    }))
    events.emit('onUpdate', { data })
  },
  setDownloadPause: (videos) => videos.forEach(({ videoId }) => pause(videoId)),
  setDownloadResume: (videos) => videos.forEach(({ videoId }) => resume(videoId)),
  setDownloadDelete: (videos) => videos.forEach(({ videoId }) => void forget(videoId)),
  setDownloadFinishedDelete: ({ format }) => void removeKept(fileAt(String(format))),
}

const ios: IosPlugin = {
  initDownloadManager: () => undefined,
  setSdkSid: (sid) => void (session = sid),
  startWithDownload: ({ videoIds, definitions }) => videoIds.forEach((videoId, index) => begin(videoId, definitions[index]!)),
  setDownloadPause: ({ videoId }) => pause(videoId),
  setDownloadResume: ({ videoId }) => resume(videoId),
  setDownloadDelete: ({ videoId }) => void forget(videoId, { withFile: true }),
}

/** The native plugin that downloads lessons of the video cloud; undefined on a phone without it. Each system has its own. */
export const downloadPlugin = (): { android: AndroidPlugin } | { ios: IosPlugin } | undefined => {
  if (!phone.plugins['HD-CCView-CCDownload'] || !isPlayed()) return undefined
  return isIos() ? { ios } : { android }
}
