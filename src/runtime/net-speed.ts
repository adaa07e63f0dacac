import { isOffline } from './device'

/** What the browser says of the line, in Mbit/s; not every one does. */
type Connected = Navigator & { connection?: { downlink?: number } }

/** What the phone's plugin says of the line, in KB/s; undefined on a phone without it. Without a network browsers name the former speed. */
export function getNetSpeed(): number | undefined {
  const { downlink } = (navigator as Connected).connection ?? {}
  return downlink === undefined ? undefined : isOffline() ? 0 : Math.round(downlink * 125)
}
