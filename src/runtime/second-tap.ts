/** An impatient finger taps twice within this time, and so long a learner needs to see what has come under it. */
const TWICE_MS = 400
/** As wide as a finger, in px. */
const FINGER = 72

const CONTROLS = 'button, a, label'
/** Covered by another page or a layer, or on its way out. */
const GONE = '[inert], [class*=leave-active]'

interface Press {
  control: Element
  /** What it said of itself then. */
  pressed?: string
}

interface Tap extends Press {
  /** What it says by now. */
  meaning?: string
  x: number
  y: number
  /** When the finger came down, which a busy phone hears of much later. */
  time: number
  /** Until then only the same control takes another tap there. */
  guardedUntil: number
  /** It has become something else, and takes none either. */
  isOther?: boolean
}

const isSame = (control: Element, other: Element | null): boolean => !other || control.contains(other) || other.contains(control)

/** What a control says of itself, as long as it can be pressed. Its figures may run, as those of a countdown do. */
function meaningOf(control: Element): string | undefined {
  if (!control.isConnected || control.closest(GONE)) return undefined
  return control.matches(CONTROLS) ? `${control.ariaPressed ?? ''}${control.ariaLabel ?? ''}${control.textContent}`.replace(/[\d\s]+/g, '') : ''
}

let latest: Tap | undefined
let rest: (tap: Tap) => void

/**
 * For what a tap begins: returns how to say that it has ended. Until the learner has seen that, the control takes no other tap,
 * which would begin it all again.
 */
export function followTap(): () => void {
  const tap = latest
  return () => void (tap && tap === latest && meaningOf(tap.control) !== undefined && rest(tap))
}

/**
 * Keeps the second tap of an impatient finger from what has come under it meanwhile: another page, the neighbour of a tab that
 * has moved, or what the button has become, however late the answer to the first tap has come. The tapped control itself still
 * gets it, unless it has just done its work.
 */
export function shieldSecondTaps(): void {
  const shield = document.createElement('div')
  Object.assign(shield.style, { position: 'fixed', zIndex: 5000, width: `${FINGER}px`, height: `${FINGER}px`, translate: '-50% -50%' })
  let press: Press | undefined

  /** Lies under the finger for as long as something else does. */
  function guard(tap: Tap): void {
    if (tap !== latest) return
    if (performance.now() > tap.guardedUntil) {
      tap.isOther = false
      return shield.remove()
    }
    if (tap.isOther || !isSame(tap.control, document.elementFromPoint(tap.x, tap.y))) {
      Object.assign(shield.style, { left: `${tap.x}px`, top: `${tap.y}px` })
      document.body.append(shield)
    }
    requestAnimationFrame(() => guard(tap))
  }

  function change(tap: Tap, isOther: boolean): void {
    const now = performance.now()
    const isGuarded = now <= tap.guardedUntil
    Object.assign(tap, { isOther, guardedUntil: isOther ? now + TWICE_MS : tap.time + TWICE_MS })
    if (!isOther) shield.remove()
    if (!isGuarded) guard(tap)
  }
  rest = (tap) => change(tap, true)

  function notice(): void {
    const meaning = latest && meaningOf(latest.control)
    if (!latest || latest.meaning === meaning) return
    latest.meaning = meaning
    // A page that was covered and shows again is where the learner has left it.
    change(latest, meaning !== latest.pressed)
  }

  const controlOf = (target: Element): Element => target.closest(CONTROLS) ?? target

  function touched({ target }: PointerEvent): void {
    if (!(target instanceof Element)) return
    const control = controlOf(target)
    press = { control, pressed: meaningOf(control) }
  }

  /** Since the finger came down, the control has become another one, or given way to one. */
  function isUnseen(control: Element, meaning?: string): boolean {
    if (!press) return false
    const isThere = press.control !== control && press.control.isConnected
    return isThere ? !isSame(press.control, control) : press.pressed !== meaning
  }

  function tapped(event: MouseEvent): void {
    const { target, clientX: x, clientY: y, detail, timeStamp: time } = event
    // Keys press controls too, and they don't miss.
    if (!detail || !(target instanceof Element)) return
    const control = controlOf(target)
    const meaning = meaningOf(control)
    // A label's tap reaches its field as one of the same moment.
    const isSecond = latest && time > latest.time && time < latest.guardedUntil && Math.hypot(x - latest.x, y - latest.y) < FINGER / 2
    const isMissed = isUnseen(control, meaning)
    press = undefined
    if (target === shield || isMissed || (isSecond && (latest!.isOther || !isSame(latest!.control, control)))) {
      event.preventDefault()
      return event.stopPropagation()
    }
    latest = { control, pressed: meaning, meaning, x, y, time, guardedUntil: time + TWICE_MS }
    shield.remove()
    guard(latest)
  }

  addEventListener('pointerdown', touched, { capture: true })
  addEventListener('click', tapped, { capture: true })
  new MutationObserver(notice).observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['aria-label', 'aria-pressed', 'class', 'inert'],
  })
}
