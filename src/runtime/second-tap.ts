/** An impatient finger taps twice within this time. */
const TWICE_MS = 400
/** As wide as a finger, in px. */
const FINGER = 72

interface Tap {
  control: Element
  x: number
  y: number
  /** When the finger came down, which a busy phone hears of much later. */
  time: number
}

const isSame = (control: Element, other: Element | null): boolean => !other || control.contains(other) || other.contains(control)

/**
 * Keeps the second tap of an impatient finger from what has come under it meanwhile: another page, or the neighbour of a
 * tab that has moved. The tapped control itself still gets it.
 */
export function shieldSecondTaps(): void {
  const shield = document.createElement('div')
  Object.assign(shield.style, { position: 'fixed', zIndex: 5000, width: `${FINGER}px`, height: `${FINGER}px`, translate: '-50% -50%' })
  let latest: Tap | undefined

  /** Lies under the finger for as long as something else does. */
  function guard(tap: Tap): void {
    if (tap !== latest) return
    if (performance.now() - tap.time > TWICE_MS) return shield.remove()
    if (!isSame(tap.control, document.elementFromPoint(tap.x, tap.y))) {
      Object.assign(shield.style, { left: `${tap.x}px`, top: `${tap.y}px` })
      document.body.append(shield)
    }
    requestAnimationFrame(() => guard(tap))
  }

  function tapped(event: MouseEvent): void {
    const { target, clientX: x, clientY: y, detail, timeStamp: time } = event
    // Keys press controls too, and they don't miss.
    if (!detail || !(target instanceof Element)) return
    const control = target.closest('button, a, label') ?? target
    // A label's tap reaches its field as one of the same moment.
    const isSecond = latest && time > latest.time && time - latest.time < TWICE_MS && Math.hypot(x - latest.x, y - latest.y) < FINGER / 2
    if (isSecond && !isSame(latest!.control, control)) {
      event.preventDefault()
      return event.stopPropagation()
    }
    latest = { control, x, y, time }
    shield.remove()
    guard(latest)
  }

  addEventListener('click', tapped, { capture: true })
}
