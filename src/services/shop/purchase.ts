import { reactive, toRefs } from 'vue'
import { useApp } from '@/store/app'
import { isMobile } from '@/utils/account-rules'
import type { CouponRecord } from './misc'
import { orderCreate, postOrderComputed, type OrderPrice, type PayChannel, type PayType } from './order'
import { wechatChannel } from './payment'
import type { PickupStore } from './store'
import type { DeliveryAddress } from './user'

/** What the price depends on. */
export interface Choices {
  addressId: number
  /** As it stood when it was last looked up. */
  addressInfo: DeliveryAddress | undefined
  /** 0 by courier, 1 for pickup. */
  shippingType: 0 | 1
  coupon: CouponRecord | undefined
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

function createPurchase(preOrderNo: string) {
  const details = reactive<Details>({
    orderNo: '', productType: useApp().productType, taskId: undefined,
    addressId: 0, addressInfo: undefined, shippingType: 0, coupon: undefined, useIntegral: false,
    mark: '', contacts: '', contactsTel: '', system_store: undefined,
    payType: 'weixin', payChannel: wechatChannel(),
    price: undefined, pricedAs: '',
  })
  let asked: Promise<void> | undefined

  const request = () => ({
    preOrderNo,
    addressId: details.addressId,
    useIntegral: details.useIntegral,
    couponId: details.coupon?.id ?? 0,
    shippingType: details.shippingType ? (2 as const) : (1 as const),
  })

  const isPriced = (): boolean => details.pricedAs === JSON.stringify(request())

  /** Only the newest answer counts: an overtaken one is neither shown nor complained about. */
  function computedPrice(): Promise<void> {
    const choices = request()
    details.pricedAs = ''
    const own = postOrderComputed(choices).then(
      ({ data }) => {
        if (own === asked) Object.assign(details, { price: data, pricedAs: JSON.stringify(choices) })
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

  return reactive({
    preOrderNo,
    ...toRefs(details),
    /** The price is that of what is chosen now. */
    isPriced,
    /** Changes what the price depends on, and asks for it; rejects when the shop refuses. */
    choose(changes: Partial<Choices>): Promise<void> {
      Object.assign(details, changes)
      return computedPrice()
    },
    /** Done when the price shown is that of what is chosen; rejects when there is none to be had. */
    async settlePrice(): Promise<void> {
      while (!isPriced()) await (asked ?? computedPrice())
    },
    /** The balance leaves the channel as it was. */
    payBy(payType: PayType | ''): void {
      details.payType = payType
      if (payType === 'alipay') details.payChannel = 'appAliPay'
      if (payType === 'weixin') details.payChannel = wechatChannel()
    },
    async order(): Promise<void> {
      const { contacts: realName, contactsTel: phone, mark, shippingType, system_store, payType, payChannel } = details
      const storeId = (shippingType && system_store?.id) || 0
      const { data } = await orderCreate({ ...request(), realName, phone, mark, storeId, payType: payType as PayType, payChannel })
      details.orderNo = data.orderNo
    },
  })
}

const purchases = new Map<string, ReturnType<typeof createPurchase>>()

/**
 * What belongs to one purchase for as long as the app runs. All checkouts on its pre-order share it: one that the address
 * pages open goes on where the one beneath stands, and none orders what another one has ordered.
 */
export function purchaseOf(preOrderNo: string): ReturnType<typeof createPurchase> {
  const purchase = purchases.get(preOrderNo) ?? createPurchase(preOrderNo)
  purchases.set(preOrderNo, purchase)
  return purchase
}

type Orderable = Pick<Details, 'payType' | 'shippingType' | 'addressInfo' | 'contacts' | 'contactsTel' | 'system_store'>

/** Why nothing can be ordered yet; an empty text when it can. */
export function orderFault({ payType, shippingType, addressInfo, contacts, contactsTel, system_store }: Orderable): string {
  if (!payType) return '请选择支付方式'
  if (!shippingType) return addressInfo ? '' : '请选择收货地址'
  if (!contacts || !contactsTel) return '请填写联系人或联系人电话'
  if (!isMobile(contactsTel)) return '请填写正确的手机号'
  if (!/^[\u4e00-\u9fa5\w]{2,16}$/.test(contacts)) return '请填写您的真实姓名'
  return system_store ? '' : '暂无门店,请选择其他方式'
}
