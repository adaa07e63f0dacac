import { isUnanswered, orNothing, outcomeOf, tell } from '@/calls'
import { computed, ref, watch } from 'vue'
import { onGivenBack, useAction, useAnswer, useRows } from '@/page'
import { notice, registerModuleCustom, untilFetched, usePage } from '@/runtime'
import { hasAppStore } from '@/runtime/app-store'
import { untilPlayedIsKnown } from '@/runtime/played'
import { findDeliveryAddress, type DeliveryAddress } from '@/services/shop/address'
import { SHOP_CHANGED } from '@/services/shop/changes'
import type { PurchaseQuery } from '@/services/shop/checkout'
import { fetchResultPages, needResultPages, payOrder, showPayStatus } from '@/services/shop/checkout-payment'
import { getCouponsOrderPrice, type CouponRecord } from '@/services/shop/coupons'
import { orLeave } from '@/services/shop/or-leave'
import { loadPreOrderApi, type PayType } from '@/services/shop/order'
import { duringPayment, remindMember } from '@/services/shop/order-reminders'
import { balanceItem, payItems } from '@/services/shop/pay-items'
import { keptPlace, storeListApi, type PickupStore } from '@/services/shop/pickup'
import { orderFault, purchaseOf, type Choices } from '@/services/shop/purchase'
import { COINS_CHANGED, restoreCoins, shortage } from '@/services/shop/study-coins'
import { sameId } from '@/utils/ids'
import { newest } from '@/utils/time'

const SHOP = '/packages/shop/pages'
const ORDERS = `${SHOP}/users/order_list/index` as const

export const useCheckout = registerModuleCustom(() => {
  const page = usePage<PurchaseQuery & { addressId: string }>()
  const { preOrderNo = '0', addressId = 0 } = page.query

  const purchase = purchaseOf({ ...page.query, preOrderNo })
  // A reload must not bring back the address with which the page was opened.
  if (Number(addressId) && !purchase.addressId) purchase.sendTo(addressId)

  const asking = () => ({ preOrderNo })
  // One that is refused has become an order already, or isn't this member's.
  const preOrder = useAnswer(
    orLeave(
      // Which ways to pay there are depends on the phone, too.
      async (...asked) => (await Promise.all([loadPreOrderApi(...asked), untilPlayedIsKnown()]))[0],
      () => page.replace(ORDERS),
    ),
    asking,
    { covers: true, whenMissing: true },
  )
  const orderInfoVo = computed(() => ({ ...preOrder.data!.orderInfoVo, ...purchase.price }))
  /** Where there is an App Store it is the balance alone, which that fills. */
  const cartArr = computed(() => {
    if (!preOrder.data) return []
    const balance = balanceItem(preOrder.data.orderInfoVo.userBalance)
    return hasAppStore() ? [balance] : payItems(preOrder.data, balance)
  })

  const isNormal = computed(() => purchase.productType === 'normal')
  /** An activity has its own price, from which nothing more is taken off. */
  const isReducible = computed(() => {
    const { bargainId, combinationId, seckillId } = orderInfoVo.value
    return isNormal.value && ![bargainId, combinationId, seckillId].some(Number)
  })

  watch(
    () => preOrder.data,
    (data) => {
      if (!data) return
      purchase.addressId ||= data.orderInfoVo.addressId
      if (!cartArr.value.some(({ value }) => value === purchase.payType)) purchase.payBy(cartArr.value[0]?.value ?? '')
    },
  )

  const coupons = useRows(getCouponsOrderPrice, asking, { onDemand: true })
  watch(
    () => purchase.coupon,
    (coupon) => void (coupon || !coupons.rows.length || coupons.load()),
  )
  const stores = useRows(storeListApi, () => ({ ...keptPlace(), pageNum: 1, pageSize: 10 }), { onDemand: true })
  watch(
    () => stores.rows[0],
    (first) => (purchase.system_store ??= first),
  )

  /** The figures stay as they were when the shop refuses. */
  const choose = (changes: Partial<Choices>): Promise<void> =>
    purchase.choose(changes).catch((refusal: unknown) => {
      if (page.isFront()) tell(refusal)
    })

  function chooseShipping(shippingType: 0 | 1): void {
    void choose({ shippingType })
    if (shippingType) void stores.load()
    else if (!purchase.isAddressKnown) lookUpAddress()
  }

  /** The chosen one, tapped once more, is dropped. */
  function ChangCoupons(tapped: CouponRecord): void {
    void choose({ coupon: sameId(tapped.id, purchase.coupon?.id) ? null : tapped })
  }

  onGivenBack<{ address: PickupStore }>('handClick', ({ address }) => (purchase.system_store = address), { isOwn: true })

  /** The learner has left it for their wallet, until they return. */
  let isRecharging = false

  page.onShow(() => {
    if (isRecharging) renewPreOrder()
    isRecharging = false
  })

  /** The balance is another one now. What may be an order already can only be ordered once more, which leads to that order. */
  const renewPreOrder = (): void => void (purchase.orderNo || mayBeOrdered || SubOrder.busy || preOrder.load())
  // A recharge may end only after the way back from it.
  for (const change of [SHOP_CHANGED, COINS_CHANGED]) page.on(change, () => page.isFront() && renewPreOrder())
  page.onShow(restoreCoins)

  const openStores = (): void => void page.open(`${SHOP}/users/goods_details_store/index`)

  function recharge(): void {
    isRecharging = true
    void page.open(`${SHOP}/users/user_payment/index`)
  }

  const takeAddress = (addressInfo?: DeliveryAddress): void => void choose({ addressInfo, addressId: addressInfo?.id ?? 0, isAddressKnown: true })

  /** How the address reads now can't be told. */
  const hasNoAnswer = ref(false)
  const look = newest(async (id: number) => ({ id, ...(await outcomeOf(findDeliveryAddress(id))) }))

  /** Asks for the address as it reads now, and for its price. */
  async function askAddress(): Promise<void> {
    hasNoAnswer.value = false
    const found = await look(purchase.addressId)
    if (found?.refusal) {
      hasNoAnswer.value = true
      throw '收货地址加载失败，请重试'
    }
    // Another one may have been chosen meanwhile.
    if (found?.id === purchase.addressId) takeAddress(found.data)
  }
  const lookUpAddress = (): void => void askAddress().catch(orNothing)

  /** As long as there is no order, an address may have been changed or deleted on its own pages, and the price with it. */
  function renew(): void {
    if (purchase.orderNo) return
    purchase.outdate()
    if (purchase.shippingType) void choose({})
    else lookUpAddress()
  }

  /** What the choice of the place still waits for, right after the start or on a slow line. */
  async function settlePlace(): Promise<void> {
    while (!purchase.isPlaceKnown()) await askAddress()
    if (!purchase.shippingType || purchase.system_store) return
    if (stores.state !== 'done') await stores.load()
    if (stores.state === 'failed') throw '门店加载失败，请重试'
  }

  void untilFetched(fetchResultPages)

  /** Nobody can tell whether the shop has made the order. */
  let mayBeOrdered = false

  /** For who has left: the order holds their coupon and points. */
  function remindOfOrder(): void {
    if (!mayBeOrdered) return
    mayBeOrdered = false
    const product = preOrder.data?.orderInfoVo.orderDetailList[0]?.productName ?? ''
    remindMember({
      content: `订单可能已提交，请到订单列表查看\n${product}`,
      confirmText: '查看订单',
      to: ORDERS,
      isDone: () => Boolean(purchase.orderNo),
    })
  }
  page.onUnload(remindOfOrder)

  const isShort = (): boolean => purchase.payType === 'yue' && Number(orderInfoVo.value.userBalance) < Number(orderInfoVo.value.payFee)

  /** Who leaves while the price is on its way orders nothing, nor does who has seen a lower one. */
  async function order(shown: number): Promise<string | undefined> {
    await needResultPages()
    await purchase.settlePrice(askAddress)
    // The shop may have heard of a recharge meanwhile.
    if (isShort()) await restoreCoins().then(preOrder.load)
    if (!page.isFront()) return undefined
    const { payFee } = orderInfoVo.value
    if (Number(payFee) > shown) throw `合计已变为￥${payFee}，请核对后再结算`
    if (isShort()) throw shortage()
    return purchase.order().catch((refusal: unknown) => {
      mayBeOrdered = isUnanswered(refusal)
      // Another phone may have deleted the address.
      if (!mayBeOrdered) renew()
      if (page.isFront() || !mayBeOrdered) throw refusal
      remindOfOrder()
      return undefined
    })
  }

  async function pay(payPrice?: string): Promise<void> {
    const { orderNo, payType, payChannel, taskId } = purchase
    if (!payPrice) return
    await payOrder(page, { orderNo, payType: payType as PayType, payChannel, payPrice, isNormal: isNormal.value, taskId })
  }

  /** Where the learner has to mend something before anything can be ordered. */
  const faultAt = ref<NonNullable<ReturnType<typeof orderFault>>['at']>()

  /** Under way until the payment has ended. */
  const SubOrder = useAction(async () => {
    faultAt.value = undefined
    if (purchase.orderNo) return showPayStatus(page, purchase.orderNo)
    const shown = Number(orderInfoVo.value.payFee)
    await settlePlace()
    const fault = orderFault(purchase)
    faultAt.value = fault?.at
    if (fault) throw fault.reason
    // The payment's own notice takes over from this one.
    await duringPayment(page, () => notice.during(order(shown).then(pay), '订单支付中'))
  })

  return {
    purchase,
    preOrder,
    orderInfoVo,
    cartArr,
    isReducible,
    coupons,
    stores,
    /** Points that the member has, without those used here. */
    points: computed(() => purchase.price?.surplusIntegral ?? preOrder.data!.orderInfoVo.userIntegral ?? 0),
    /** The chosen one offers to be dropped. */
    couponList: computed(() => coupons.rows.map((row) => ({ ...row, isUse: sameId(row.id, purchase.coupon?.id), use_title: '不使用' }))),
    /** The shop has places for pickup, and this can be picked up. */
    store_self_mention: computed(() => preOrder.data?.storeSelfMention === 'true' && isNormal.value),
    choose,
    chooseShipping,
    ChangCoupons,
    openStores,
    hasNoAnswer,
    lookUpAddress,
    renew,
    takeAddress,
    recharge,
    faultAt,
    SubOrder,
  }
})
