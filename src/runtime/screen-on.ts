import { log } from './log'

/** Keeps the screen on, as far as the browser can, until the returned way back is taken. */
export function keepScreenOn(): () => void {
  let lock: WakeLockSentinel | undefined
  let isOver = false

  async function hold(): Promise<void> {
    // A browser lets go by itself when the app leaves the screen.
    if (document.hidden || !navigator.wakeLock) return
    try {
      lock = await navigator.wakeLock.request('screen')
      if (isOver) await lock.release()
    } catch (error) {
      log.info('screen', String(error))
    }
  }

  document.addEventListener('visibilitychange', hold)
  void hold()
  return () => {
    isOver = true
    document.removeEventListener('visibilitychange', hold)
    void lock?.release()
  }
}
