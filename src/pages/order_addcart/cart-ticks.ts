import { shallowRef } from 'vue'
import { tabStorage } from '@/runtime'
import type { CartLine } from '@/services/shop/cart-lines'
import { useSession } from '@/store/session'

const KEY = 'cartTicks'

/** By member and line. The cart can be open on several pages, and is opened again and again. */
const ticks = shallowRef(JSON.parse(tabStorage.get(KEY) || '{}') as Record<string, boolean | undefined>)

/** What the member has ticked or unticked in their cart; nothing is known of other lines. */
export function useCartTicks() {
  const session = useSession()
  const keyOf = ({ id }: CartLine): string => `${session.uid}-${id}`
  return {
    of: (line: CartLine): boolean | undefined => ticks.value[keyOf(line)],
    /** Without `isTicked` the lines are as if they had just come. */
    set(lines: CartLine[], isTicked?: boolean): void {
      ticks.value = { ...ticks.value, ...Object.fromEntries(lines.map((line) => [keyOf(line), isTicked])) }
      tabStorage.set(KEY, JSON.stringify(ticks.value))
    },
  }
}
