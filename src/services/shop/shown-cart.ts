import { isUnanswered, UNANSWERED } from '@/calls'
import { computed, reactive } from 'vue'
import { useRows } from '@/page'
import { notice, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { Add, Mul } from '@/utils/money'
import { cartSettled } from './cart-changes'
import { cartDel, readLines, type CartLine } from './cart-lines'
import { cartQuantitiesOf, QUANTITY_ANSWERED } from './cart-quantities'
import { SHOP_CHANGED } from './changes'
import { getPreOrder } from './checkout'

/** What a piece costs this member. */
export const unitPrice = ({ price, vipPrice }: CartLine): string => (Number(vipPrice) ? vipPrice! : price)

/** The member's cart as a page shows it, of which nothing is ordered that isn't shown. `read` brings its lines. */
export function useShownCart({ read = readLines, covers }: { read?: () => Promise<CartLine[]>; covers?: boolean } = {}) {
  const page = usePage()
  const session = useSession()

  const quantities = computed(() => cartQuantitiesOf(session.uid))
  const numberOf = (line: CartLine): number => quantities.value.numberOf(line)

  /** How often the lines were asked for, and which of these readings was the last to bring them. */
  let readings = 0
  let lastRead = 0
  const valid = useRows(
    async () => {
      const own = ++readings
      const lines = await quantities.value.read(read)
      lastRead = Math.max(lastRead, own)
      return lines
    },
    () => (session.isLogin ? {} : undefined),
    { covers, renewedBy: [SHOP_CHANGED] },
  )

  const { load } = valid
  // There may be fewer left, or the shop has done it all the same.
  page.on<boolean>(QUANTITY_ANSWERED, (isRefused) => isRefused && page.isFront() && void load())

  /** Done when the lines are those that the shop has now. */
  async function renewLines(): Promise<void> {
    await load()
    if (lastRead !== readings) throw UNANSWERED
  }

  /** After a lost answer the cart itself tells whether a change is done. */
  const orElseLook = (asked: Promise<unknown>, isDone: () => boolean): Promise<unknown> =>
    asked.catch(async (refusal: unknown) => {
      if (!isUnanswered(refusal)) throw refusal
      await renewLines()
      if (!isDone()) throw refusal
    })

  const countOf = (lines: CartLine[]): number => lines.reduce((sum, line) => sum + numberOf(line), 0)

  const asShown = (lines: CartLine[]): string => JSON.stringify(lines.map((line) => [line.id, numberOf(line), unitPrice(line)]))

  return reactive({
    valid,
    load,
    numberOf,
    orElseLook,
    /** How many pieces there are. */
    cartCount: computed(() => countOf(valid.rows)),
    countOf,
    sumOf: (lines: CartLine[]): number => lines.reduce((sum, line) => Add(sum, Mul(unitPrice(line), numberOf(line))), 0),
    step: (line: CartLine, isMore: boolean): void => quantities.value.step(line, isMore),
    async remove(lines: CartLine[]): Promise<void> {
      const ids = lines.map(({ id }) => id)
      await orElseLook(cartDel(ids), () => !valid.rows.some(({ id }) => ids.includes(id)))
      valid.rows = valid.rows.filter(({ id }) => !ids.includes(id))
    },
    /** Opens the checkout on those lines, unless the shop has others by now. Returns whether it has. */
    async order(lines: () => CartLine[]): Promise<boolean> {
      const shown = asShown(lines())
      if (!(await notice.during(quantities.value.settle()))) return false
      await notice.during(cartSettled().then(renewLines))
      if (!page.isFront()) return false
      if (asShown(lines()) !== shown) throw '购物车有变化，请核对后再下单'
      await getPreOrder(
        page,
        'shoppingCart',
        lines().map(({ id }) => ({ shoppingCartId: Number(id) })),
      )
      return true
    },
  })
}
