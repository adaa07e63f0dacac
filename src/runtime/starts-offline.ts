import { log } from './log'
import { BASE } from './pages/navigation'

/** From the next start on the app needs no network for that, where the browser can keep it. */
export function startsOffline(): void {
  if (!import.meta.env.PROD) return
  navigator.serviceWorker?.register(`${BASE}service-worker.js`).catch((error: unknown) => log.info('service worker', String(error)))
}
