import { onNetworkChange, toast } from '@/runtime'
import { accountOf } from '@/services/course/video-cloud'
import type { DownloadItem } from '@/store/records'
import { authorise, chosenQuality } from './cloud-sessions'
import type { Engine } from './engine'
import { videoKey } from './lists'
import { untilOnline, whileWanted } from './network'
import { running } from './progress'

export class PluginFailed extends Error {}

/** Lessons that the plugin has begun in this run, and can go on with. */
const begun = new Set<string>()

async function start(engine: Engine, item: DownloadItem, signal: AbortSignal): Promise<void> {
  const key = String(videoKey(item))
  if (begun.has(key)) return engine.resume(item)
  const account = await accountOf(item, signal)
  try {
    await authorise(account.userId, signal)
  } catch (error) {
    signal.throwIfAborted()
    void toast('下载获取sid失败, 请检查网络')
    throw error
  }
  engine.start(item, account, chosenQuality())
  begun.add(key)
}

/** Has the plugin bring a lesson. Resolves with what makes it a finished one. */
export async function pluginTransfer(engine: Engine, item: DownloadItem, signal: AbortSignal): Promise<Partial<DownloadItem>> {
  await untilOnline(signal)
  const pause = (): void => engine.pause(item)
  signal.addEventListener('abort', pause)
  const unlisten = onNetworkChange((type) => (type === 'none' ? pause() : engine.resume(item)))
  let unfollow = (): void => undefined
  const outcome = new Promise<Partial<DownloadItem>>((resolve, reject) => {
    unfollow = engine.follow(item, {
      onProgress: (progress) => (running.value = progress),
      onFinish: (changes) => resolve({ ...changes, isNew: true }),
      onFailure: () => reject(new PluginFailed('下载失败')),
    })
  })
  try {
    // Its events may come before it has answered.
    const changes = await whileWanted(signal, Promise.race([outcome, start(engine, item, signal).then(() => outcome)]))
    begun.delete(String(videoKey(item)))
    return changes
  } finally {
    unfollow()
    unlisten()
    signal.removeEventListener('abort', pause)
  }
}

/** Deletes what the plugin has of a lesson that hasn't arrived, from this run or an earlier one. */
export function forget(engine: Engine, item: DownloadItem): void {
  begun.delete(String(videoKey(item)))
  engine.remove(item)
}
