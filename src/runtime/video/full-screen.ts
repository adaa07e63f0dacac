import { log } from '../log'
import { lockLandscape, lockPortrait } from '../orientation'
import './full-screen.css'

/**
 * Gives what has the class `fills-screen` the whole screen, on its side, as far as the browser can; an iPhone's can't. Of the
 * whole document, so that messages and layers still show. Returns the way back. `onEnd`: the browser may end it by itself.
 */
export function fillScreen(onEnd: () => void): () => void {
  const { classList } = document.documentElement
  let isOver = false

  const leave = (): void => void (document.fullscreenElement && document.exitFullscreen().catch(() => undefined))

  async function enter(): Promise<void> {
    try {
      await document.documentElement.requestFullscreen?.({ navigationUI: 'hide' })
      if (isOver) leave()
      else lockLandscape()
    } catch (error) {
      log.info('full screen', String(error))
    }
  }

  function changed(): void {
    if (!document.fullscreenElement) onEnd()
  }

  document.addEventListener('fullscreenchange', changed)
  classList.add('full-screen')
  void enter()
  return () => {
    isOver = true
    classList.remove('full-screen')
    document.removeEventListener('fullscreenchange', changed)
    leave()
    lockPortrait()
  }
}
