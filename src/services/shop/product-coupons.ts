import { computed, reactive, ref } from 'vue'
import { toLogin } from '@/calls'
import { useRows } from '@/page'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { isKnown } from '@/utils/money'
import { getCoupons } from './coupons'

/** For everything that the shop sells: the kind with which the list opens. */
const GENERAL = 1

/** The coupons for a product, and what `<CouponListWindow>` over its page needs to have them received. */
export function useProductCoupons(productId: () => Id) {
  const session = useSession()
  const isOpen = ref(false)
  const type = ref(GENERAL)

  const about = (kind: number | '') => (productId() ? { productId: productId(), type: kind, pageNum: 1, pageSize: 20 } : undefined)
  const all = useRows(getCoupons, () => about(''), { stays: true })
  const ofType = useRows(getCoupons, () => about(type.value), { onDemand: true })

  function showKind(kind: number): void {
    type.value = kind
    void ofType.load()
  }

  return reactive({
    load: all.load,
    state: computed(() => all.state),
    /** What takes nothing off, as far as the shop tells, tempts nobody. */
    rows: computed(() => all.rows.filter(({ money }) => isKnown(money))),
    isOpen,
    /** What the popup shows. */
    coupon: computed(() => ({ list: ofType.rows, type: type.value, state: ofType.state, reason: ofType.reason })),
    /** The same kind is asked for again when a coupon couldn't be received, or nobody knows whether it was. */
    tabCouponType(kind: number): void {
      if (kind === type.value) void all.load()
      showKind(kind)
    },
    couponTap(): void {
      if (!session.isLogin) return void toLogin()
      showKind(all.rows[0]?.useType ?? GENERAL)
      isOpen.value = true
    },
    received(): void {
      isOpen.value = false
      void all.load()
      void ofType.load()
    },
  })
}
