import { shallowReactive } from 'vue'
import { isUnanswered } from '../request-shop'
import { changeCartNum, type CartLine } from './cart-lines'

/**
 * How many pieces of each cart line the learner wants. A line shows a new number at once; the shop hears of one change of a
 * line at a time, then of the latest number. What it refuses goes back to the number that holds. `ended` is told of each
 * line's last change, with the refusal if there was one.
 */
export function createCartQuantities(ended: (refusal?: unknown) => void) {
  /** Of lines that have changed since they were read: those read anew have their own numbers. */
  const numbers = shallowReactive(new WeakMap<CartLine, number>())
  const underWay = new Map<CartLine, Promise<boolean>>()
  /** Nobody can tell which number the shop has. */
  const doubtful = new Set<CartLine>()
  let changes = 0

  const numberOf = (line: CartLine): number => numbers.get(line) ?? line.cartNum

  async function send(line: CartLine, held: number): Promise<boolean> {
    let sent: number | undefined
    try {
      while (sent !== numberOf(line)) {
        sent = numberOf(line)
        await changeCartNum(line.id, sent)
        held = sent
      }
    } catch (refusal) {
      numbers.set(line, held)
      if (isUnanswered(refusal)) doubtful.add(line)
      underWay.delete(line)
      ended(refusal)
      return false
    }
    underWay.delete(line)
    ended()
    return true
  }

  function change(line: CartLine, wanted: number): void {
    const held = numberOf(line)
    changes++
    numbers.set(line, wanted)
    if (!underWay.has(line)) underWay.set(line, send(line, held))
  }

  /** Done when no change is under way any more. Returns whether all went through. */
  async function settle(): Promise<boolean> {
    let isDone = true
    while (underWay.size) {
      const ends = await Promise.all(underWay.values())
      isDone = isDone && ends.every(Boolean)
    }
    return isDone
  }

  return {
    numberOf,
    /** One piece more, as far as there are any, or one less. */
    step(line: CartLine, isMore: boolean): void {
      const number = numberOf(line)
      if (isMore) change(line, Math.max(1, Math.min(number + 1, line.stock ?? Infinity)))
      else if (number > 1) change(line, number - 1)
    },
    settle,
    /** For who buys the lines: returns whether the shop has the numbers that are shown. */
    confirm(): Promise<boolean> {
      const unsure = [...doubtful]
      doubtful.clear()
      for (const line of unsure) change(line, numberOf(line))
      return settle()
    },
    /** Asks for the lines, and once more if one has changed meanwhile: its former number would come back. */
    async read(ask: () => Promise<CartLine[]>): Promise<CartLine[]> {
      for (;;) {
        await settle()
        const before = changes
        const lines = await ask()
        if (changes !== before) continue
        doubtful.clear()
        return lines
      }
    },
  }
}
