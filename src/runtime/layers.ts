import { nextTick, shallowReactive } from 'vue'

interface Layer {
  /** Without it, the back key leads on from the page as if nothing lay over it. */
  close?: () => void
}

/** What lies over the front page, the topmost last. The page itself gets neither taps nor keys meanwhile. */
export const layers = shallowReactive(new Set<Layer>())

/**
 * Says that something lies over the front page, until the function that it returns is called. The phone's back key and
 * the Escape key close it before they do anything to the page.
 */
export function coverPage(close?: () => void): () => void {
  const layer = { close }
  const focused = document.activeElement as HTMLElement | null
  // Where the browser has one, an Android phone's back key goes to it and not through the history.
  const watcher = close && window.CloseWatcher && new window.CloseWatcher()
  watcher?.addEventListener('close', close!)
  layers.add(layer)
  return () => {
    watcher?.destroy()
    layers.delete(layer)
    void nextTick(() => focused?.focus({ preventScroll: true }))
  }
}

/** Returns whether there was anything to close. */
export function closeTopLayer(): boolean {
  const close = Array.from(layers).at(-1)?.close
  close?.()
  return Boolean(close)
}
