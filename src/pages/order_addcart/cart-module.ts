/*
 * Builds the state and actions of the cart page from two lists, the valid lines and the invalid
 * ones, with hot products paged in once both are empty. One switch, `footerswitch`, decides what a
 * tick means: for buying it is kept through `useCartTicks`, for managing it lives only in
 * `managed`. Everything else, such as `selected`, the price and the three actions on selected
 * lines, follows from `isChecked` in the current mode.
 */
import { UNANSWERED } from '@/calls'
import { computed, ref, shallowRef, watch } from 'vue'
import { useAction, usePager } from '@/page'
import { notice, registerModuleCustom, toast, usePage } from '@/runtime'
import { cartDel, changeCartLine, getCartList, readLines, type CartLine } from '@/services/shop/cart-lines'
import { markProducts } from '@/services/shop/favourites'
import { getProductDetail, getProductHot } from '@/services/shop/products'
import { useShownCart } from '@/services/shop/shown-cart'
import { createSkuSelection, type ProductSelection } from '@/services/shop/sku-selection'
import { useSession } from '@/store/session'
import { useCartTicks } from './cart-ticks'

const LIMIT = 20

export const useCartModule = registerModuleCustom(() => {
  const page = usePage()
  const session = useSession()

  const invalid = usePager(getCartList, () => (session.isLogin ? { isValid: false } : undefined), { pageSize: LIMIT })
  const cart = useShownCart({
    covers: true,
    read: async () => {
      // Both reads must have ended before `invalid.state` is looked at, or a failure there could
      // pass for an empty cart.
      const [lines] = await Promise.all([readLines(), invalid.refresh()])
      // Nobody knows yet that the cart is empty.
      if (!lines.length && invalid.state === 'failed') throw UNANSWERED
      return lines
    },
  })
  const { valid, orElseLook } = cart
  const hot = usePager(getProductHot, undefined, { onDemand: true, whenMissing: true })

  // Until `valid` is done, no rows means nothing has been read yet, not that the cart is empty.
  const isEmpty = computed(() => valid.state === 'done' && !valid.rows.length && !invalid.rows.length)
  watch(isEmpty, (is) => is && void hot.next())

  /** Lines are bought; else they are removed or marked as favourites. */
  const footerswitch = ref(true)

  const ticks = useCartTicks()
  const canCheck = ({ attrStatus }: CartLine): boolean => attrStatus || !footerswitch.value
  /** Ticked to be removed or marked. Nothing is before the learner says so, since nobody asks before lines are removed. */
  const managed = shallowRef<CartLine['id'][]>([])
  // When buying, a line without a known tick counts as ticked, so only an explicit false unticks
  // it; one whose `attrStatus` is false never counts.
  const isChecked = (line: CartLine): boolean => (footerswitch.value ? line.attrStatus && (ticks.of(line) ?? true) : managed.value.includes(line.id))
  const selected = computed(() => valid.rows.filter(isChecked))
  // Lines that can't be ticked don't stand in the way: with three lines, one of them without
  // `attrStatus`, two ticks are enough for buying, but managing needs all three. The length check
  // keeps an empty list from passing, as `every` is true there.
  const isAllSelect = computed(() => selected.value.length > 0 && valid.rows.every((line) => !canCheck(line) || isChecked(line)))

  function check(lines: CartLine[], isTicked: boolean): void {
    if (footerswitch.value) return ticks.set(lines, isTicked)
    const ids = lines.map(({ id }) => id)
    managed.value = [...managed.value.filter((id) => !ids.includes(id)), ...(isTicked ? ids : [])]
  }

  // Without an argument it flips the mode. Either way the ticks for managing are dropped, so none
  // from an earlier round is removed by surprise.
  function manage(isBuying = !footerswitch.value): void {
    footerswitch.value = isBuying
    managed.value = []
  }

  /** What to do with the selected lines. */
  const withSelected = (act: (lines: CartLine[]) => Promise<unknown>) =>
    useAction(async () => {
      if (!selected.value.length) throw '请选择产品'
      await act(selected.value)
    })

  const subOrder = withSelected(() => cart.order(() => selected.value))

  const subCollect = withSelected(async (lines) => {
    await markProducts(lines.map(({ productId }) => productId))
    void toast('收藏成功', 'success')
  })

  const subDel = withSelected(cart.remove)

  const unsetCart = useAction(async () => {
    await cartDel(invalid.rows.map(({ id }) => id))
    // Reached only when `cartDel` has resolved; after a rejection the rows stay.
    invalid.rows = []
    void toast('清除成功')
  })

  /** The line whose edition is chosen anew, and the choice. */
  const anew = shallowRef<{ line: CartLine; selection: ProductSelection }>()

  const reElection = useAction(async (line: CartLine) => {
    const product = await notice.during(getProductDetail({ id: line.productId, type: 'normal' }))
    // The learner may have left the page while the product was loading.
    if (!page.isFront()) return
    anew.value = { line, selection: createSkuSelection({ ...product, startsInStock: true }) }
    anew.value.selection.open()
  })

  // Needs `anew` as set by `reElection`. Afterwards the ticks of the line, and of any with the
  // same product and edition, are forgotten, so they count as ticked again.
  const reGoCat = useAction(async () => {
    const { line, selection } = anew.value!
    const refusal = selection.refusal()
    if (refusal) throw refusal
    const { cart_num: num, unique } = selection.attr.productSelect
    // False also when the line is gone, as it is after joining another.
    const isWaiting = (): boolean => valid.rows.some(({ id, attrStatus }) => id === line.id && !attrStatus)
    await orElseLook(changeCartLine({ id: line.id, productId: line.productId, num, unique }), () => !isWaiting())
    selection.close()
    // The line may join another one.
    ticks.set(valid.rows.filter(({ id, productId, suk }) => id === line.id || (productId === line.productId && suk === selection.attrValue)))
    void toast('添加购物车成功')
  })

  page.onShow(() => manage(true))
  page.onBottom(() => void (isEmpty.value ? hot : invalid).next())

  return {
    valid,
    invalid,
    hot,
    load: cart.load,
    isEmpty,
    footerswitch,
    manage,
    canCheck,
    isChecked,
    check,
    selected,
    isAllSelect,
    cartCount: computed(() => cart.cartCount),
    selectCountPrice: computed(() => cart.sumOf(selected.value)),
    numberOf: cart.numberOf,
    step: cart.step,
    subOrder,
    subCollect,
    subDel,
    unsetCart,
    anew,
    reElection,
    reGoCat,
  }
})
