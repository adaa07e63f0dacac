import { tell } from '@/calls'
import { shallowReactive } from 'vue'
import { events } from '@/runtime'
import type { Id } from '@/utils/ids'
import { changingCart } from './cart-changes'
import { changeCartNum, type CartLine } from './cart-lines'

/**
 * How many pieces of each cart line the learner wants. A line shows a new number at once; the shop hears of one change of a
 * line at a time, then of the latest number. What it refuses goes back to the number that holds. `ended` is told of each
 * line's last change, with the refusal if there was one.
 */
export function createCartQuantities(ended: (refusal?: unknown) => void) {
  /** By the lines' ids, as they are shown. */
  const numbers = shallowReactive(new Map<number, number>())
  const underWay = new Map<number, Promise<boolean>>()
  /** How many changes had ended when each line's last one did. */
  const endedAs = new Map<number, number>()
  let ends = 0
  let newestReading = 0

  const numberOf = ({ id, cartNum }: CartLine): number => numbers.get(id) ?? cartNum

  function end(id: number, ...refusal: [unknown?]): boolean {
    underWay.delete(id)
    endedAs.set(id, ++ends)
    ended(...refusal)
    return !refusal.length
  }

  async function send(id: number, held: number): Promise<boolean> {
    let sent: number | undefined
    try {
      while (sent !== numbers.get(id)) {
        sent = numbers.get(id)!
        await changeCartNum(id, sent)
        held = sent
      }
    } catch (refusal) {
      numbers.set(id, held)
      return end(id, refusal)
    }
    return end(id)
  }

  function change(id: number, held: number, wanted: number): void {
    numbers.set(id, wanted)
    if (!underWay.has(id)) underWay.set(id, changingCart(send(id, held)))
  }

  return {
    numberOf,
    /** One piece more, as far as there are any, or one less. */
    step(line: CartLine, isMore: boolean): void {
      const number = numberOf(line)
      if (isMore || number > 1) change(line.id, number, Math.max(1, Math.min(number + (isMore ? 1 : -1), line.stock ?? Infinity)))
    },
    /** Done when no change is under way any more. Returns whether all went through. */
    async settle(): Promise<boolean> {
      let isDone = true
      while (underWay.size) {
        const results = await Promise.all(underWay.values())
        isDone = isDone && results.every(Boolean)
      }
      return isDone
    },
    /** Asks for the lines. One that has changed meanwhile keeps its number: the answer may have an older one. */
    async read(ask: () => Promise<CartLine[]>): Promise<CartLine[]> {
      const own = ++newestReading
      const before = ends
      const lines = await ask()
      if (own !== newestReading) return lines
      for (const { id, cartNum } of lines) {
        if (underWay.has(id) || (endedAs.get(id) ?? 0) > before) continue
        numbers.set(id, cartNum)
      }
      return lines
    },
  }
}

/** Told when the shop has answered a line's last change, with whether it has refused it. */
export const QUANTITY_ANSWERED = 'cartQuantityAnswered'

const ofMembers = new Map<string, ReturnType<typeof createCartQuantities>>()

/** Those of that member: a cart that is closed and opened again goes on with what is still under way. */
export function cartQuantitiesOf(uid: Id): ReturnType<typeof createCartQuantities> {
  const known = ofMembers.get(String(uid))
  if (known) return known
  const own = createCartQuantities((refusal) => {
    if (refusal !== undefined) tell(refusal)
    events.emit(QUANTITY_ANSWERED, refusal !== undefined)
  })
  ofMembers.set(String(uid), own)
  return own
}
