/*
 * Holds what a product page shows and does: the product with its coupons, reviews, recommendations
 * and cart count, the chosen variant, and the buttons to buy or to fill the cart. The product's
 * loader also starts the other parts and gives the coupons a short head start. Showing the page
 * again renews the cart count and fetches what is missing. The variant from `selection` feeds both
 * buttons, and the product type from the address decides which of them exist.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { toLogin } from '@/calls/to-login'
import { useAnswer, useRows } from '@/page/answers'
import { useLast } from '@/page/last-answer'
import { toast, usePage } from '@/runtime'
import { followPromoter } from '@/services/account/session'
import { readShared } from '@/services/school/share-link'
import { loadMissing, shopAnswer, shopList } from '@/services/shop/answers'
import { useBuyAction, type BuyButton } from '@/services/shop/buy-button'
import { createCartAdding } from '@/services/shop/cart'
import { getPreOrder } from '@/services/shop/checkout'
import { getCoupons, type CouponRecord } from '@/services/shop/misc'
import { getCartCounts } from '@/services/shop/order'
import { useShownProduct } from '@/services/shop/shown-product'
import { useSkuSelection } from '@/services/shop/sku-selection'
import { getProductDetail, getProductGood, getReplyConfig, getReplyProduct } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { pause } from '@/utils/time'

/** The product waits no longer for its coupons. Their row is among the first: if it came later, it would push the others down. */
const COUPON_ROW_MS = 1000

/** Each part comes and fails by itself: without it, the page has one part less. */
export const useGoodsModule = registerModuleCustom('goodsDetailsModule', () => {
  const page = usePage<{ id: string; scene: string; type: string; spread: string }>()
  const session = useSession()
  const { type = 'normal' } = page.query
  const { id = '', spread } = readShared(page.query)
  if (spread) followPromoter(spread)

  // Empty until a kind is chosen, so the first coupons are asked for without one.
  const couponType = ref<number | ''>('')
  const isCouponOpen = ref(false)
  const defaultCoupon = shallowRef<CouponRecord>()

  const coupons = useRows(
    shopAnswer(() => getCoupons({ page: 1, limit: 20, productId: id, type: couponType.value })),
    () => ({ type: couponType.value }),
  )
  const reply = useAnswer(shopAnswer(() => getReplyProduct(id)))
  const replyConfig = useAnswer(shopAnswer(() => getReplyConfig(id)))
  const goodList = useRows(shopList(getProductGood))
  // Without a login the getter gives `undefined` instead of parameters, as there is no user whose
  // cart could be counted.
  const cart = useAnswer(shopAnswer(() => getCartCounts(true, 'total')), () => (session.isLogin ? {} : undefined))
  // Without a product id there is nothing to ask for, so the call does nothing.
  const loadParts = (): void => (id ? loadMissing(reply, replyConfig, goodList) : undefined)
  page.onShow(async () => {
    void cart.load()
    loadParts()
    // Coupons are loaded again only after a failure; otherwise the rows stay as they are, with the
    // kind that was chosen.
    if (coupons.state !== 'failed') return
    await coupons.load()
    defaultCoupon.value ??= coupons.rows[0]
  })

  const { product, state, load } = useShownProduct(id, async () => {
    loadParts()
    // Both requests start together. With the product after 600 ms and the coupons after 200, the
    // wait ends at 600; with the coupons after 3000, it ends at 1000 and their request runs on.
    const [answer] = await Promise.all([getProductDetail(id, type), Promise.race([coupons.load(), pause(COUPON_ROW_MS)])])
    // `??=` keeps the first default: `showCoupons` later fills the same rows with another kind,
    // which must not replace it. If no row is there yet, it stays undefined.
    defaultCoupon.value ??= coupons.rows[0]
    return answer
  })
  const selection = useSkuSelection(() => product.value)
  // The title takes the first seven characters of the name, and the dots follow a shorter name
  // too.
  watch(product, (shown) => page.setTitle(`${shown!.productInfo.storeName.slice(0, 7)}...`))

  function showCoupons(kind: number): void {
    couponType.value = kind
    void coupons.load()
  }

  function openCoupons(): void {
    if (!session.isLogin) return void toLogin()
    // Needs a default coupon, as its `useType` picks the kind that the list opens with.
    showCoupons(Number(defaultCoupon.value!.useType))
    isCouponOpen.value = true
  }

  function couponReceived(): void {
    isCouponOpen.value = false
    void coupons.load()
  }

  /** The cart has just taken something. */
  const animated = ref(false)
  const putIntoCart = createCartAdding()
  const addToCart = useBuyAction(
    () => selection.value,
    async ({ cart_num: cartNum, unique: productAttrUnique }) => {
      // The count is renewed after a failure as well. The failure still passes through `finally`,
      // so the toast and the animation follow only when the product is in the cart.
      await putIntoCart({ productId: Number(id), cartNum, isNew: false, productAttrUnique }).finally(() => void cart.load())
      void toast('添加购物车成功', 'success')
      animated.value = true
      page.after(500, () => (animated.value = false))
    },
  )

  // The variant's `unique` goes out as a number here, whereas the cart takes it unchanged. A type
  // other than `normal` orders as `video`; for types besides these two, `buttons` offers no
  // purchase.
  const buy = useBuyAction(
    () => selection.value,
    ({ unique, cart_num: productNum }) =>
      getPreOrder(page, type === 'normal' ? 'buyNow' : 'video', [{ attrValueId: Number(unique), productId: Number(id), productNum }]),
  )

  /** A course can only be bought; what else isn't sold as goods has no button. */
  const buttons = computed((): BuyButton[] => [
    ...(type === 'normal' ? [{ label: '加入购物车', action: addToCart }] : []),
    ...(['normal', 'video'].includes(type) ? [selection.value?.isSoldOut ? { label: '已售罄' } : { label: '立即购买', action: buy }] : []),
  ])

  // A cart count that is missing or no number shows as 0: `Number(undefined)` is NaN, which `|| 0`
  // replaces.
  return {
    id, type, product, state, load, selection, animated, buttons, coupons,
    latestReview: useLast(() => reply.data?.productReply),
    reviewCounts: useLast(() => replyConfig.data),
    recommended: useLast(() => (goodList.rows.length ? goodList.rows : undefined)),
    CartCount: computed(() => Math.floor(Number(cart.data?.count)) || 0),
    defaultCoupon, couponType, isCouponOpen, openCoupons, showCoupons, couponReceived,
  }
})
