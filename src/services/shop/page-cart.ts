import { UNANSWERED } from '@/calls'
import { computed, reactive, ref, watch } from 'vue'
import { useAction } from '@/page'
import { modal, usePage } from '@/runtime'
import type { CartLine } from './cart-lines'
import { QUANTITY_ANSWERED } from './cart-quantities'
import { useShownCart } from './shown-cart'

/** The cart in a panel over a page that sells other things. `closed` is told when the learner has done with it. */
export function usePageCart(closed: () => unknown) {
  const page = usePage()
  const cart = useShownCart()
  const iScart = ref(false)
  watch(iScart, (isOpen) => isOpen || closed())
  // The shop may have heard of the last taps only now.
  page.on(QUANTITY_ANSWERED, () => page.isFront() && !iScart.value && closed())
  watch(
    () => cart.valid.rows.length,
    (count) => count || (iScart.value = false),
  )

  /** Guests have none. Until the shop has answered nobody may say that it is empty. */
  const isKnown = computed(() => cart.valid.state === 'done' || cart.valid.state === 'idle')
  /** Those whose edition is still sold. */
  const payable = computed(() => cart.valid.rows.filter(({ attrStatus }) => attrStatus))
  const ChangeOneDel = useAction(
    (line: CartLine) => cart.remove([line]),
    ({ id }) => id,
  )

  return reactive({
    iScart,
    isKnown,
    cartList: computed(() => cart.valid.rows),
    cartCount: computed(() => cart.cartCount),
    /** How many pieces are ordered. */
    payCount: computed(() => cart.countOf(payable.value)),
    totalPrice: computed(() => cart.sumOf(payable.value)),
    numberOf: cart.numberOf,
    ChangeOneDel,
    ChangeSubDel: useAction(async () => {
      if (await modal({ content: '确定清空购物车' })) await cart.remove(cart.valid.rows)
    }),
    /** One piece more, as far as there are any, or one less: without the last one the line goes, and with it the panel. */
    async ChangeCartNumDan(isMore: boolean, line: CartLine): Promise<void> {
      if (ChangeOneDel.busyWith(line)) return
      const number = cart.numberOf(line)
      if (isMore ? number < (line.stock ?? Infinity) : number > 1) cart.step(line, isMore)
      else if (!isMore && (await ChangeOneDel(line))) iScart.value = false
    },
    subOrder: useAction(async () => {
      if (!isKnown.value) await cart.load()
      if (!isKnown.value) throw UNANSWERED
      if (!payable.value.length) throw '请选择产品'
      if (await cart.order(() => payable.value)) iScart.value = false
    }),
  })
}

export type PageCart = ReturnType<typeof usePageCart>
