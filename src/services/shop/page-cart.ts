import { computed, reactive, ref, watch } from 'vue'
import { useAction } from '@/page/action'
import { toast } from '@/runtime'
import type { CartLine } from './cart-lines'
import { useShownCart } from './shown-cart'

/** The cart in a panel over a page that sells other things. `closed` is told when the learner has done with it. */
export function usePageCart(closed: () => unknown) {
  const cart = useShownCart()
  const iScart = ref(false)
  watch(iScart, (isOpen) => isOpen || closed())
  watch(() => cart.valid.rows.length, (count) => count || (iScart.value = false))

  /** Those whose edition is still sold. */
  const payable = computed(() => cart.valid.rows.filter(({ attrStatus }) => attrStatus))
  const ChangeOneDel = useAction((line: CartLine) => cart.remove([line]), ({ id }) => id)

  return reactive({
    iScart,
    cartList: computed(() => cart.valid.rows),
    cartCount: computed(() => cart.cartCount),
    totalPrice: computed(() => cart.sumOf(payable.value)),
    numberOf: cart.numberOf,
    ChangeOneDel,
    ChangeSubDel: useAction(() => cart.remove(cart.valid.rows)),
    /** One piece more, as far as there are any, or one less: without the last one the line goes, and with it the panel. */
    async ChangeCartNumDan(isMore: boolean, line: CartLine): Promise<void> {
      const number = cart.numberOf(line)
      if (isMore ? number < (line.stock ?? Infinity) : number > 1) cart.step(line, isMore)
      else if (!isMore && (await ChangeOneDel(line))) iScart.value = false
    },
    subOrder: useAction(async () => {
      if (!payable.value.length) return void toast('请选择产品')
      await cart.order(() => payable.value)
      iScart.value = false
    }),
  })
}

export type PageCart = ReturnType<typeof usePageCart>
