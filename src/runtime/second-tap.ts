/** An impatient finger taps twice within this time. */
const TWICE_MS = 400
/** As wide as a finger, in px. */
const FINGER = 72

/**
 * Keeps the second tap of an impatient finger from what has come under it meanwhile: another page, or the neighbour of a
 * tab that has moved. The tapped control itself still gets it.
 */
export function shieldSecondTaps(): void {
  const shield = document.createElement('div')
  Object.assign(shield.style, { position: 'fixed', zIndex: 5000, width: `${FINGER}px`, height: `${FINGER}px`, translate: '-50% -50%' })
  let latest = 0

  function guard(x: number, y: number, tapped: Element, tap: number, until: number): void {
    if (tap !== latest || performance.now() > until) return void (tap === latest && shield.remove())
    const under = document.elementFromPoint(x, y)
    if (under && !tapped.contains(under) && !under.contains(tapped)) {
      Object.assign(shield.style, { left: `${x}px`, top: `${y}px` })
      document.body.append(shield)
    }
    requestAnimationFrame(() => guard(x, y, tapped, tap, until))
  }

  addEventListener(
    'click',
    ({ target, clientX, clientY, detail }) => {
      // Keys press controls too, and they don't miss.
      if (!detail || !(target instanceof Element)) return
      shield.remove()
      guard(clientX, clientY, target.closest('button, a, label') ?? target, ++latest, performance.now() + TWICE_MS)
    },
    { capture: true },
  )
}
