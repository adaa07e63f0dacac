import { encodeQuery, type Page, type PageAddress } from '@/runtime'
import { preOrderApi, type OrderLine, type PreOrderType } from './order'

/** What has led to a purchase, as the page on which it is made bears it in its address. */
export interface Origin {
  /** The points task that has led here. */
  taskId?: string
  /** The learner's own coupon with which they were told the price. */
  couponId?: string
  couponName?: string
}

/** What all pages of a purchase bear in their own addresses, since a reload forgets all else. */
export interface PurchaseQuery extends Origin {
  preOrderNo: string
  /** Missing for ordinary products. */
  productType?: string
}

/** Taken from the purchase, or from the address of one of its pages. */
export const purchaseQuery = ({ preOrderNo, productType, taskId, couponId, couponName }: PurchaseQuery): PurchaseQuery => ({
  preOrderNo,
  productType: productType === 'normal' ? undefined : productType,
  taskId,
  couponId,
  couponName,
})

export const CHECKOUT = '/packages/shop/pages/users/order_confirm/index'

export const checkoutAddress = (purchase: PurchaseQuery): PageAddress => `${CHECKOUT}?${encodeQuery({ ...purchaseQuery(purchase) })}`

/** Prices what is bought. Returns where the checkout shows it. */
export async function makePreOrder({ taskId, couponId, couponName }: Origin, preOrderType: PreOrderType, orderDetails: OrderLine[]): Promise<PageAddress> {
  const { preOrderNo } = await preOrderApi({ preOrderType, orderDetails })
  return checkoutAddress({ preOrderNo, productType: preOrderType === 'video' ? 'video' : undefined, taskId, couponId, couponName })
}

/**
 * Prices what is bought on that page and opens the checkout on it, unless the learner has gone elsewhere meanwhile. It ends
 * when that is open, and rejects with the shop's reason: call it in a `useAction()`, so that an impatient finger orders once and its button shows that it is under way.
 */
export async function getPreOrder(page: Page, preOrderType: PreOrderType, orderDetails: OrderLine[]): Promise<void> {
  await page.open(await makePreOrder(page.query, preOrderType, orderDetails))
}
