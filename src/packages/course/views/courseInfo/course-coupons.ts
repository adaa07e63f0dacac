import { computed, reactive, toRefs } from 'vue'
import { useProductCoupons } from '@/services/shop/product-coupons'
import type { Id } from '@/utils/ids'
import { Sub, type Amount } from '@/utils/money'

/** The coupons for the course, and what it costs with the best one that the learner has. */
export function useCourseCoupons(goodsId: () => Id, price: () => Amount) {
  const coupons = useProductCoupons(goodsId)
  const reducedPrice = computed(() => {
    const usable = coupons.rows.filter(({ isUse, minPrice }) => isUse && Sub(price(), minPrice) >= 0)
    return usable.length ? Math.max(0, Sub(price(), Math.max(...usable.map(({ money }) => Number(money))))) : undefined
  })
  return reactive({ ...toRefs(coupons), reducedPrice })
}
