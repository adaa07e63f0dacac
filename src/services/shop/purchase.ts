import { computed, effectScope, reactive, shallowRef, toRefs } from 'vue'
import { isRefused, isUnanswered, orNothing } from '@/calls'
import { keptForm } from '@/page'
import { navigation, toast, type Page } from '@/runtime'
import { isMobile } from '@/utils/account-rules'
import type { Id } from '@/utils/ids'
import type { DeliveryAddress } from './address'
import { CHECKOUT, checkoutAddress, purchaseQuery, type PurchaseQuery } from './checkout'
import type { CouponRecord } from './coupons'
import { orderCreate, postOrderComputed, type OrderPrice, type PayChannel, type PayType } from './order'
import { channelOf, wechatChannel } from './pay-items'
import type { PickupStore } from './pickup'

/** What the price depends on. */
export interface Choices {
  addressId: number
  /** As it stood when it was last looked up. */
  addressInfo: DeliveryAddress | undefined
  /** Nobody can have changed or deleted it since. */
  isAddressKnown: boolean
  /** 0 by courier, 1 for pickup. */
  shippingType: 0 | 1
  coupon: Pick<CouponRecord, 'id' | 'name'> | null
  useIntegral: boolean
}

interface Details extends Choices {
  /** Its order, once there is one: nothing is ordered any more then. */
  orderNo: string
  /** "normal" for ordinary products: only these take coupons and points, and can be picked up. */
  productType: string
  /** The points task that has led here. */
  taskId: string | undefined
  mark: string
  /** Who picks it up, and where. */
  contacts: string
  contactsTel: string
  system_store: PickupStore | undefined
  /** Empty while none is chosen. */
  payType: PayType | ''
  payChannel: PayChannel
  /** The newest that the shop has answered; before the first one, the pre-order's own holds. */
  price: OrderPrice | undefined
  /** The choices that this is the price of, as text; empty while a new one is on its way, or didn't come. */
  pricedAs: string
}

function createPurchase({ preOrderNo, productType = 'normal', taskId, couponId, couponName = '' }: PurchaseQuery) {
  /** This waits also when the phone puts the app away: nothing goes elsewhere, or at another price, than was chosen. */
  const { form: kept, forget } = keptForm<
    Pick<Details, 'mark' | 'contacts' | 'contactsTel' | 'shippingType' | 'system_store' | 'addressId' | 'coupon' | 'useIntegral' | 'payType'>
  >(`order:${preOrderNo}`, {
    mark: '',
    contacts: '',
    contactsTel: '',
    shippingType: 0,
    system_store: undefined,
    addressId: 0,
    coupon: couponId ? { id: Number(couponId), name: couponName } : null,
    useIntegral: false,
    payType: 'weixin',
  })
  const details: Details = reactive({
    ...toRefs(kept),
    orderNo: '',
    productType,
    taskId,
    addressInfo: undefined,
    isAddressKnown: false,
    payChannel: channelOf(kept.payType, wechatChannel()),
    price: undefined,
    pricedAs: '',
  })
  let asked: Promise<void> | undefined
  const ordered = shallowRef<ReturnType<typeof makeOrder>>()

  const request = () => ({
    preOrderNo,
    addressId: details.addressId,
    useIntegral: details.useIntegral,
    couponId: details.coupon?.id ?? 0,
    shippingType: details.shippingType ? (2 as const) : (1 as const),
  })

  /** Pickup needs no address. */
  const isPlaceKnown = (): boolean => Boolean(details.shippingType) || details.isAddressKnown
  const isPriced = (): boolean => isPlaceKnown() && details.pricedAs === JSON.stringify(request())

  /** Where another order has taken the coupon meanwhile, the price is that without it. */
  async function priceOf(choices: ReturnType<typeof request>): Promise<Partial<Details>> {
    try {
      return { price: await postOrderComputed(choices), pricedAs: JSON.stringify(choices) }
    } catch (refusal) {
      if (!choices.couponId || !isRefused(refusal)) throw refusal
      return { ...(await priceOf({ ...choices, couponId: 0 })), coupon: null }
    }
  }

  /** Only the newest answer counts: an overtaken one is neither shown nor complained about. */
  function computedPrice(): Promise<void> {
    details.pricedAs = ''
    const own = priceOf(request()).then(
      (priced) => {
        if (own !== asked) return
        if (details.coupon && 'coupon' in priced) void toast('所选优惠券已失效，合计已更新')
        Object.assign(details, priced)
      },
      (refusal: unknown) => {
        if (own === asked) throw refusal
      },
    )
    asked = own
    return own.finally(() => {
      if (own === asked) asked = undefined
    })
  }

  function makeOrder(): ReturnType<typeof orderCreate> {
    const { contacts, contactsTel: phone, mark, shippingType, system_store, payType, payChannel } = details
    const storeId = (shippingType && system_store?.id) || 0
    const order = { ...request(), realName: contacts.trim(), phone, mark, storeId, payType: payType as PayType, payChannel }
    return orderCreate(order).then(
      (made) => {
        details.orderNo = made.orderNo
        forget()
        return made
      },
      (refusal: unknown) => {
        ordered.value = undefined
        // What is shown may be out of date: others may have spent the points, or taken the coupon.
        if (!isUnanswered(refusal)) void computedPrice().catch(orNothing)
        throw refusal
      },
    )
  }

  return reactive({
    ...toRefs(details),
    /** For the addresses of its pages. */
    query: computed(() => {
      const { coupon } = details
      return purchaseQuery({ preOrderNo, productType, taskId, couponId: coupon ? String(coupon.id) : undefined, couponName: coupon?.name })
    }),
    isPlaceKnown,
    /** The price is that of what is chosen now. */
    isPriced,
    /** Nothing can be chosen any more: there is an order, or one of its checkouts is making it. */
    isSettled: computed(() => ordered.value !== undefined),
    /** Chosen or changed on the address pages: until it has been looked up, nobody knows how it reads. */
    sendTo(addressId: Id): void {
      if (!details.orderNo) Object.assign(details, { addressId: Number(addressId), addressInfo: undefined })
    },
    /** The learner has been elsewhere: until the address has been looked up and priced anew, the price shown is an old one. */
    outdate(): void {
      Object.assign(details, { isAddressKnown: false, pricedAs: '' })
    },
    /** Changes what the price depends on, and asks for it; rejects when the shop refuses. */
    choose(changes: Partial<Choices>): Promise<void> {
      Object.assign(details, changes)
      return computedPrice()
    },
    /**
     * Done when the price shown is that of what is chosen, and of the address as it reads now; rejects when there is none to
     * be had.
     */
    async settlePrice(askAddress: () => Promise<void>): Promise<void> {
      while (!isPriced()) await (isPlaceKnown() ? (asked ?? computedPrice()) : askAddress())
    },
    payBy(payType: PayType | ''): void {
      Object.assign(details, { payType, payChannel: channelOf(payType, details.payChannel) })
    },
    /**
     * Makes the order, once for all checkouts, and returns the price shown; rejects as well when that isn't
     * what is to be paid.
     */
    async order(): Promise<string> {
      const shown = details.price!.payFee
      ordered.value ??= makeOrder()
      const { payPrice } = await ordered.value
      if (payPrice && Number(payPrice) !== Number(shown)) throw `订单金额为￥${payPrice}，与页面不一致，请核对订单后再支付`
      return shown
    },
  })
}

const purchases = new Map<string, ReturnType<typeof createPurchase>>()

/**
 * What belongs to one purchase for as long as the app runs. All checkouts on its pre-order share it: each goes on where the
 * others stand, and none orders what another one has ordered.
 */
export function purchaseOf(query: PurchaseQuery): ReturnType<typeof createPurchase> {
  // It outlives the checkout that has made it.
  const purchase = purchases.get(query.preOrderNo) ?? effectScope(true).run(() => createPurchase(query))!
  purchases.set(query.preOrderNo, purchase)
  return purchase
}

/** From a page on which an address was chosen or made, back to the checkout that has led there; after a reload to a new one. */
export async function returnToCheckout(page: Page, purchase: PurchaseQuery, address: { is_address?: 1; addressId: Id }): Promise<void> {
  const pages = navigation.pages()
  const steps = pages.toReversed().findIndex(({ path, query }) => path === CHECKOUT && query.preOrderNo === purchase.preOrderNo)
  purchaseOf(purchase).sendTo(address.addressId)
  await (steps < 0 ? page.replace(checkoutAddress(purchase), address) : page.back(steps))
}

type Orderable = Pick<Details, 'payType' | 'shippingType' | 'addressInfo' | 'contacts' | 'contactsTel' | 'system_store'>

/** Why nothing can be ordered yet, and the field of the checkout that mends it. */
interface OrderFault {
  reason: string
  at?: 'place' | 'contacts' | 'contactsTel'
}

export function orderFault({ payType, shippingType, addressInfo, contacts, contactsTel, system_store }: Orderable): OrderFault | undefined {
  if (!payType) return { reason: '请选择支付方式' }
  if (!shippingType) return addressInfo ? undefined : { reason: '请选择收货地址', at: 'place' }
  const name = contacts.trim()
  if (!name || !contactsTel) return { reason: '请填写联系人或联系人电话', at: name ? 'contactsTel' : 'contacts' }
  if (!isMobile(contactsTel)) return { reason: '请填写正确的手机号', at: 'contactsTel' }
  // Some names have several parts, as in 买买提·艾力.
  if (!/^(?=.{2,16}$)[\u4e00-\u9fa5\w]+(·[\u4e00-\u9fa5\w]+)*$/.test(name)) return { reason: '请填写您的真实姓名', at: 'contacts' }
  return system_store ? undefined : { reason: '暂无门店,请选择其他方式', at: 'place' }
}
