import { shallowRef } from 'vue'
import { storage } from '@/runtime'
import type { CartLine } from '@/services/shop/cart-lines'
import { useSession } from '@/store/session'

const KEY = 'cartTicks'

type Ticks = Record<string, boolean | undefined>

const keptTicks = (): Ticks => storage.get<Ticks>(KEY) || {}

/** By member and line. The cart can be open on several pages, and is opened again and again, also in another window. */
const ticks = shallowRef(keptTicks())

/** What the member has ticked or unticked in their cart; nothing is known of other lines. */
export function useCartTicks() {
  const session = useSession()
  const keyOf = ({ id }: CartLine): string => `${session.uid}-${id}`
  return {
    of: (line: CartLine): boolean | undefined => ticks.value[keyOf(line)],
    /** Without `isTicked` the lines are as if they had just come. */
    set(lines: CartLine[], isTicked?: boolean): void {
      ticks.value = { ...keptTicks(), ...Object.fromEntries(lines.map((line) => [keyOf(line), isTicked])) }
      storage.set(KEY, ticks.value)
    },
  }
}
