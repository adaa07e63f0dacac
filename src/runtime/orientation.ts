import { log } from './log'

/** Not every browser knows it, and most allow it only to an app on the home screen. */
type Lockable = ScreenOrientation & { lock?: (to: string) => Promise<void> }

/** Keeps the screen upright, where the phone lets us. */
export function lockPortrait(): void {
  const orientation = screen.orientation as Lockable | undefined
  orientation?.lock?.('portrait-primary').catch((error: unknown) => log.info('orientation', String(error)))
}
