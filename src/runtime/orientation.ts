import { log } from './log'

/** Not every browser knows it, and most allow it only in full screen or to an app on the home screen. */
type Lockable = ScreenOrientation & { lock?: (to: string) => Promise<void> }

const lock = (to: 'portrait-primary' | 'landscape-primary'): Promise<void> | undefined =>
  (screen.orientation as Lockable | undefined)?.lock?.(to).catch((error: unknown) => log.info('orientation', String(error)))

/** Keeps the screen upright, where the phone lets us. */
export const lockPortrait = (): void => void lock('portrait-primary')

/** Keeps the screen on its side, where the phone lets us. */
export const lockLandscape = (): void => void lock('landscape-primary')
