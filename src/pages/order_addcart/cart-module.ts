import { computed, ref, shallowRef, watch } from 'vue'
import { isUnanswered, UNANSWERED } from '@/calls/request-shop'
import { dataOf, shopCall } from '@/calls/shop-answers'
import { useAction } from '@/page/action'
import { useAnswer, usePager, useRows } from '@/page/answers'
import { notice, toast, usePage } from '@/runtime'
import { cartSettled } from '@/services/shop/cart-changes'
import { cartDel, getCartCounts, getCartList, getResetCart, type CartLine } from '@/services/shop/cart-lines'
import { cartQuantitiesOf, QUANTITY_ANSWERED } from '@/services/shop/cart-quantities'
import { SHOP_CHANGED } from '@/services/shop/changes'
import { getPreOrder } from '@/services/shop/checkout'
import { markProducts } from '@/services/shop/favourites'
import { getProductDetail, getProductHot } from '@/services/shop/products'
import { createSkuSelection, type ProductSelection } from '@/services/shop/sku-selection'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { uniqueBy } from '@/utils/lists'
import { Add, Mul } from '@/utils/money'
import { useCartTicks } from './cart-ticks'

const LIMIT = 20

/** Every line that is still sold. */
async function readLines(): Promise<CartLine[]> {
  const lines: CartLine[] = []
  for (let page = 1; ; page++) {
    const list = await dataOf(getCartList({ pageNum: page, pageSize: LIMIT, isValid: true }))
    lines.push(...list)
    if (list.length < LIMIT) return uniqueBy(lines, ({ id }) => id)
  }
}

/** What a piece costs this member. */
export const unitPrice = ({ price, vipPrice }: CartLine): string => (Number(vipPrice) ? vipPrice! : price)

export const useCartModule = registerModuleCustom('cartModule', () => {
  const page = usePage()
  const session = useSession()

  const quantities = computed(() => cartQuantitiesOf(session.uid))
  const numberOf = (line: CartLine): number => quantities.value.numberOf(line)
  page.on<boolean>(QUANTITY_ANSWERED, (isRefused) => {
    if (!page.isFront()) return
    // There may be fewer left, or the shop has done it all the same.
    if (isRefused) load()
    else void count.load()
  })

  const invalid = usePager(getCartList, () => (session.isLogin ? { isValid: false } : undefined), { pageSize: LIMIT })
  /** How often the lines were asked for, and which of these readings was the last to bring them. */
  let readings = 0
  let lastRead = 0
  const valid = useRows(
    shopCall(async () => {
      const own = ++readings
      const [lines] = await Promise.all([quantities.value.read(readLines), invalid.refresh()])
      // Nobody knows yet that the cart is empty.
      if (!lines.length && invalid.state === 'failed') throw UNANSWERED
      lastRead = own
      return lines
    }),
    () => (session.isLogin ? {} : undefined), { covers: true },
  )
  const count = useAnswer(getCartCounts, () => (session.isLogin ? { numType: true, type: 'sum' } : undefined))
  const hot = usePager(getProductHot, undefined, { onDemand: true, once: true })

  const isEmpty = computed(() => valid.state === 'done' && !valid.rows.length && !invalid.rows.length)
  watch(isEmpty, (is) => is && void hot.next())

  /** Lines are bought; else they are removed or marked as favourites. */
  const footerswitch = ref(true)

  const ticks = useCartTicks()
  const canCheck = ({ attrStatus }: CartLine): boolean => attrStatus || !footerswitch.value
  /** Ticked to be removed or marked. Nothing is before the learner says so, since nobody asks before lines are removed. */
  const managed = shallowRef<CartLine['id'][]>([])
  const isChecked = (line: CartLine): boolean => (footerswitch.value ? line.attrStatus && (ticks.of(line) ?? true) : managed.value.includes(line.id))
  const selected = computed(() => valid.rows.filter(isChecked))
  const isAllSelect = computed(() => selected.value.length > 0 && valid.rows.every((line) => !canCheck(line) || isChecked(line)))

  function check(lines: CartLine[], isTicked: boolean): void {
    if (footerswitch.value) return ticks.set(lines, isTicked)
    const ids = lines.map(({ id }) => id)
    managed.value = [...managed.value.filter((id) => !ids.includes(id)), ...(isTicked ? ids : [])]
  }

  function manage(isBuying = !footerswitch.value): void {
    footerswitch.value = isBuying
    managed.value = []
  }

  /** What to do with the selected lines. */
  const withSelected = (act: (lines: CartLine[]) => Promise<unknown>) =>
    useAction(async () => {
      if (selected.value.length) await act(selected.value)
      else void toast('请选择产品')
    })

  /** What would be ordered, as it is shown. */
  const shownOrder = (): string => JSON.stringify(selected.value.map((line) => [line.id, numberOf(line), unitPrice(line)]))

  /** Done when the lines are those that the shop has now. */
  async function renewLines(): Promise<void> {
    void load()
    for (let own; own !== loading; ) await (own = loading)
    if (lastRead !== readings) throw UNANSWERED
  }

  /** After a lost answer the cart itself tells whether a change is done. */
  const orElseLook = (asked: Promise<unknown>, isDone: () => boolean): Promise<unknown> =>
    asked.catch(async (refusal: unknown) => {
      if (!isUnanswered(refusal)) throw refusal
      await renewLines()
      if (!isDone()) throw refusal
    })

  const subOrder = withSelected(async () => {
    const shown = shownOrder()
    if (!(await notice.during(quantities.value.settle()))) return
    await notice.during(cartSettled().then(renewLines))
    if (!page.isFront()) return
    if (shownOrder() !== shown) throw '购物车有变化，请核对后再下单'
    // What is refused has changed elsewhere: the learner sees which line that is.
    await getPreOrder(page, 'shoppingCart', selected.value.map(({ id }) => ({ shoppingCartId: Number(id) }))).catch((refusal: unknown) => {
      void load()
      throw refusal
    })
  })

  const subCollect = withSelected(async (lines) => {
    await markProducts(lines.map(({ productId }) => productId))
    void toast('收藏成功', 'success')
  })

  const subDel = withSelected(async (lines) => {
    const ids = lines.map(({ id }) => id)
    await orElseLook(cartDel(ids), () => !valid.rows.some(({ id }) => ids.includes(id)))
    valid.rows = valid.rows.filter(({ id }) => !ids.includes(id))
  })

  const unsetCart = useAction(async () => {
    await cartDel(invalid.rows.map(({ id }) => id))
    invalid.rows = []
    void toast('清除成功')
  })

  /** The line whose edition is chosen anew, and the choice. */
  const anew = shallowRef<{ line: CartLine; selection: ProductSelection }>()

  const reElection = useAction(async (line: CartLine) => {
    const product = await notice.during(dataOf(getProductDetail({ id: line.productId, type: 'normal' })))
    if (!page.isFront()) return
    anew.value = { line, selection: createSkuSelection({ ...product, startsInStock: true }) }
    anew.value.selection.open()
  })

  const reGoCat = useAction(async () => {
    const { line, selection } = anew.value!
    const refusal = selection.refusal()
    if (refusal) return void toast(refusal)
    const { cart_num: num, unique } = selection.attr.productSelect
    const isWaiting = (): boolean => valid.rows.some(({ id, attrStatus }) => id === line.id && !attrStatus)
    await orElseLook(getResetCart({ id: line.id, productId: line.productId, num, unique }), () => !isWaiting())
    selection.close()
    // The line may join another one.
    ticks.set(valid.rows.filter(({ id, productId, suk }) => id === line.id || (productId === line.productId && suk === selection.attrValue)))
    void toast('添加购物车成功')
  })

  let loading: Promise<void> | undefined
  function load(): Promise<void> {
    void count.load()
    return (loading = valid.load())
  }
  page.onShow(() => {
    manage(true)
    void load()
  })
  page.on(SHOP_CHANGED, () => page.isFront() && void load())
  page.onBottom(() => void (isEmpty.value ? hot : invalid).next())

  return {
    valid, invalid, hot, load, isEmpty, footerswitch, manage, canCheck, isChecked, check, selected, isAllSelect,
    cartCount: computed(() => count.data?.count ?? ''),
    selectCountPrice: computed(() => selected.value.reduce((sum, line) => Add(sum, Mul(unitPrice(line), numberOf(line))), 0)),
    numberOf,
    step: (line: CartLine, isMore: boolean): void => quantities.value.step(line, isMore),
    subOrder, subCollect, subDel, unsetCart, anew, reElection, reGoCat,
  }
})
