import { computed, ref, shallowRef, watch } from 'vue'
import { toast, usePage } from '@/runtime'
import { followPromoter } from '@/services/account'
import { useAction } from '@/services/action'
import { useAnswer, useRows } from '@/services/answers'
import { toLogin } from '@/services/links'
import { isLoginDue } from '@/services/request-shop'
import { readShared } from '@/services/share-link'
import { shopAnswer, shopList } from '@/services/shop/answers'
import { getPreOrder } from '@/services/shop/checkout'
import { FAVOURITES_CHANGED, markProduct, type Marking } from '@/services/shop/favourites'
import { getCoupons, type CouponRecord } from '@/services/shop/misc'
import { getCartCounts } from '@/services/shop/order'
import { createSkuSelection, type ProductSelection } from '@/services/shop/sku-selection'
import {
  getProductDetail,
  getProductGood,
  getReplyConfig,
  getReplyProduct,
  postCartAdd,
  type ProductDetail,
} from '@/services/shop/store'
import { hideLoadingCustom } from '@/store/loading'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'

/** Whatever comes later than this after the product doesn't push its page about any more. */
const COUPON_ROW_MS = 1000

const film = /\.(mp4|m2v|mkv|rmvb|wmv|avi|flv|mov|m4v)$/i

/** Each part comes and fails by itself: without it, the page has one part less. */
const beside = { beside: true }

export const useGoodsModule = registerModuleCustom('goodsDetailsModule', () => {
  const page = usePage<{ id: string; scene: string; type: string; spread: string }>()
  const session = useSession()
  const { type = 'normal' } = page.query
  const { id = '', spread } = readShared(page.query)

  const product = shallowRef<ProductDetail>()
  const selection = shallowRef<ProductSelection>()
  /** The address of a film that plays before the pictures. */
  const videoLink = ref('')
  const sliderImage = shallowRef<string[]>([])
  const userCollect = ref(false)
  /** The cart has just taken something. */
  const animated = ref(false)

  const couponType = ref<number | ''>('')
  const isCouponOpen = ref(false)
  const defaultCoupon = shallowRef<CouponRecord>()

  const answers = {
    coupons: useRows(
      shopAnswer(() => getCoupons({ page: 1, limit: 20, productId: id, type: couponType.value })),
      () => ({ type: couponType.value }),
      beside,
    ),
    reply: useAnswer(shopAnswer(() => getReplyProduct(id)), undefined, beside),
    replyConfig: useAnswer(shopAnswer(() => getReplyConfig(id)), undefined, beside),
    goodList: useRows(shopList(getProductGood), undefined, beside),
  }
  const cart = useAnswer(shopAnswer(() => getCartCounts(true, 'total')), () => (session.isLogin ? {} : undefined), beside)
  page.onShow(() => void cart.load())

  const stopCouponRow = watch(() => answers.coupons.rows[0], (coupon) => (defaultCoupon.value = coupon))

  /** The product isn't shown to guests. */
  let needsLogin = false

  const loadProduct = useAction(async () => {
    const { data } = await getProductDetail(id, type).catch((refusal: unknown) => {
      needsLogin = isLoginDue(refusal)
      throw refusal
    })
    const slides = JSON.parse(data.productInfo.sliderImage) as string[]
    if (film.test(slides[0] ?? '')) videoLink.value = slides.shift()!
    sliderImage.value = slides
    selection.value = createSkuSelection(data)
    userCollect.value = data.userCollect
    product.value = data
    page.setTitle(`${data.productInfo.storeName.slice(0, 7)}...`)
    hideLoadingCustom(page.id)
    page.after(COUPON_ROW_MS, stopCouponRow)
  })

  /** A product that fails while another page lies over it is asked for anew when the learner returns. */
  async function showProduct(): Promise<void> {
    if (product.value || loadProduct.busy) return
    if ((needsLogin && !session.isLogin) || !(await loadProduct())) void page.back()
  }

  function loadData(): void {
    if (spread) followPromoter(spread)
    for (const { load } of Object.values(answers)) void load()
    page.onShow(showProduct)
    void showProduct()
  }

  page.on<Marking>(FAVOURITES_CHANGED, ({ productIds, isMarked }) => {
    if (productIds.some((marked) => sameId(marked, id))) userCollect.value = isMarked
  })

  const toggleCollect = useAction(async () => {
    if (!session.isLogin) return toLogin()
    await markProduct(id, !userCollect.value)
  })

  function showCoupons(kind: number): void {
    couponType.value = kind
    void answers.coupons.load()
  }

  function openCoupons(): void {
    if (!session.isLogin) return void toLogin()
    stopCouponRow()
    showCoupons(Number(defaultCoupon.value!.useType))
    isCouponOpen.value = true
  }

  function couponReceived(): void {
    isCouponOpen.value = false
    void answers.coupons.load()
  }

  /** A button that buys: its first press opens the choice of edition and quantity, the next one acts. */
  const purchase = (act: (chosen: ProductSelection) => Promise<void>) =>
    useAction(async () => {
      if (!session.isLogin) return void toLogin()
      const chosen = selection.value!
      if (!chosen.press()) return
      if (chosen.hasStock()) await act(chosen)
      else void toast('产品库存不足，请选择其它')
    })

  const addToCart = purchase(async (chosen) => {
    const { cart_num: cartNum, unique: productAttrUnique } = chosen.attr.productSelect
    await postCartAdd({ productId: Number(id), cartNum, isNew: false, productAttrUnique })
    void toast('添加购物车成功', 'success')
    void cart.load()
    animated.value = true
    page.after(500, () => (animated.value = false))
  })

  const buy = purchase(async (chosen) => {
    const { unique, cart_num: productNum } = chosen.attr.productSelect
    const line = { attrValueId: Number(unique), productId: Number(id), productNum }
    await getPreOrder(page, type === 'normal' ? 'buyNow' : 'video', [line])
  })

  return {
    id, type, product, selection, videoLink, sliderImage, userCollect, animated,
    ...answers,
    CartCount: computed(() => Math.floor(Number(cart.data?.count)) || 0),
    defaultCoupon, couponType, isCouponOpen, openCoupons, showCoupons, couponReceived,
    loadData, toggleCollect, addToCart, buy,
  }
})
