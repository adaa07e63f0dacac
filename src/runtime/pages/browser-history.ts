/**
 * The browser's history as the stack uses it: every entry of ours carries its position,
 * so that after any jump the stack knows which of its pages are still beneath it.
 */
export interface BrowserHistory {
  /** The entry the browser stands on now. */
  position(): number
  /** The address of that entry, below the app's base. */
  address(): string
  push(position: number, address: string): void
  replace(position: number, address: string): void
  /** Goes to another entry; done when the browser has arrived. */
  travel(delta: number): Promise<void>
  /** The learner used the browser's own back or forward key. */
  onMove(listener: () => void): void
}

export function createBrowserHistory(base: string): BrowserHistory {
  const prefix = base.replace(/\/$/, '')
  let arrived: (() => void) | undefined
  let moved = (): void => {}

  window.addEventListener('popstate', () => {
    if (!arrived) return moved()
    arrived()
    arrived = undefined
  })

  return {
    position: () => (history.state as { position?: number } | null)?.position ?? 0,
    address: () => location.pathname.slice(prefix.length) + location.search,
    push: (position, address) => history.pushState({ position }, '', prefix + address),
    replace: (position, address) => history.replaceState({ position }, '', prefix + address),
    travel: (delta) =>
      delta === 0
        ? Promise.resolve()
        : new Promise((resolve) => {
            arrived = resolve
            history.go(delta)
          }),
    onMove: (listener) => (moved = listener),
  }
}
