/**
 * The browser's history as the stack uses it: every entry of ours carries its position,
 * so that after any jump the stack knows which of its pages are still beneath it.
 */
export interface BrowserHistory {
  /** The entry the browser stands on now. */
  position(): number
  /** The address of that entry, below the app's base. */
  address(): string
  /** The path of the page that it was opened from; none beneath the first one. */
  beneath(): string | undefined
  /** The app has stood on that entry before, maybe before its last start. */
  isKnown(): boolean
  push(position: number, address: string, beneath: string): void
  replace(position: number, address: string): void
  /** Gives the page that it stands on a second entry: the back key takes that away, and doesn't leave the app. */
  guard(): void
  isGuarded(): boolean
  /** On to whatever the browser showed before the app. */
  leave(): void
  /** Goes to another entry; done when the browser has arrived, or stays because it no longer has that entry. */
  travel(delta: number): Promise<void>
  /** The learner used the browser's own back or forward key. */
  onMove(listener: () => void): void
}

/** Browsers keep only some fifty entries, and say nothing when asked for one that they have dropped. */
const LOST_MS = 1000

/**
 * A link followed in a web view is an entry of the browser's history too. Counting these, a step back would only move the
 * web view; where the browser can, it goes by the app's own entries.
 */
function go(delta: number): void {
  const { navigation } = window
  const entry = navigation?.entries()[(navigation.currentEntry?.index ?? 0) + delta]
  if (entry) navigation.traverseTo(entry.key)
  else history.go(delta)
}

export function createBrowserHistory(base: string): BrowserHistory {
  const prefix = base.replace(/\/$/, '')
  const state = (): { position?: number; beneath?: string; guard?: boolean } => history.state ?? {}
  const position = (): number => state().position ?? 0
  const isGuarded = (): boolean => Boolean(state().guard)
  let arrived: (() => void) | undefined
  let moved = (): void => {}

  window.addEventListener('popstate', () => (arrived ?? moved)())

  return {
    position,
    address: () => location.pathname.slice(prefix.length) + location.search,
    beneath: () => state().beneath,
    isKnown: () => history.state !== null,
    push: (at, address, beneath) => history.pushState({ position: at, beneath }, '', prefix + address),
    replace: (at, address) => history.replaceState(at === position() ? { ...state(), position: at } : { position: at }, '', prefix + address),
    guard: () => history.pushState({ position: position(), guard: true }, ''),
    isGuarded,
    leave: () => history.back(),
    travel: (delta) =>
      delta === 0
        ? Promise.resolve()
        : new Promise((resolve) => {
            const timer = setTimeout(() => arrived?.(), LOST_MS)
            arrived = () => {
              clearTimeout(timer)
              arrived = undefined
              resolve()
            }
            go(delta)
          }),
    onMove: (listener) => (moved = listener),
  }
}
