import { computed, reactive, ref } from 'vue'
import { toLogin } from '@/calls/to-login'
import { useRows } from '@/page/answers'
import { shopAnswer } from '@/services/shop/answers'
import { getCoupons, type CouponRecord } from '@/services/shop/misc'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { Sub, type Amount } from '@/utils/money'

/** For everything that the shop sells: the kind with which the list opens. */
const GENERAL = 1

/** The coupons for the course, and what it costs with the best one that the learner has. */
export function useCourseCoupons(goodsId: () => Id, price: () => Amount) {
  const session = useSession()
  const isOpen = ref(false)
  const type = ref(GENERAL)

  const ask = (kind: () => number | '') =>
    useRows(
      shopAnswer(() => getCoupons({ page: 1, limit: 20, productId: goodsId(), type: kind() })),
      () => (goodsId() ? { goodsId: goodsId(), type: kind() } : undefined),
    )
  const all = ask(() => '')
  const ofType = ask(() => type.value)

  /** They stay while those of who has just signed in are on their way. */
  const rows = computed<CouponRecord[]>((before = []) => (all.state === 'loading' ? before : all.rows))

  const reducedPrice = computed(() => {
    const usable = rows.value.filter(({ isUse, minPrice }) => isUse && Sub(price(), minPrice) >= 0)
    return usable.length ? Math.max(0, Sub(price(), Math.max(...usable.map(({ money }) => Number(money))))) : undefined
  })

  function showKind(kind: number): void {
    type.value = kind
    void ofType.load()
  }

  /** The same kind is asked for again when a coupon couldn't be received, or nobody knows whether it was. */
  function tabCouponType(kind: number): void {
    if (kind === type.value) void all.load()
    showKind(kind)
  }

  function couponTap(): void {
    if (!session.isLogin) return void toLogin()
    showKind(GENERAL)
    isOpen.value = true
  }

  function received(): void {
    isOpen.value = false
    void all.load()
    void ofType.load()
  }

  return reactive({
    load: all.load,
    state: computed(() => all.state),
    /** What the popup shows. */
    coupon: computed(() => ({ list: ofType.rows, type: type.value, state: ofType.state })),
    rows, isOpen, reducedPrice, tabCouponType, couponTap, received,
  })
}
