import { computed, reactive, toRefs } from 'vue'
import { useProductCoupons } from '@/services/shop/product-coupons'
import type { Id } from '@/utils/ids'
import { Sub, type Amount } from '@/utils/money'

/** The coupons for the course, and what it costs with the best one that the learner has. */
export function useCourseCoupons(goodsId: () => Id, price: () => Amount) {
  const coupons = useProductCoupons(goodsId)
  const best = computed(
    () => coupons.rows.filter(({ isUse, minPrice }) => isUse && Sub(price(), minPrice) >= 0).sort((one, other) => Sub(other.money, one.money))[0],
  )
  const reducedPrice = computed(() => best.value && Math.max(0, Sub(price(), best.value.money)))
  return reactive({ ...toRefs(coupons), best, reducedPrice })
}
