import { encodeQuery, type Page, type PageAddress } from '@/runtime'
import { preOrderApi, type OrderLine, type PreOrderType } from './order'

/** What all pages of a purchase bear in their own addresses, since a reload forgets all else. */
export interface PurchaseQuery {
  preOrderNo: string
  /** Missing for ordinary products. */
  productType?: string
  /** The points task that has led here. */
  taskId?: string
}

/** Taken from the purchase, or from the address of one of its pages. */
export const purchaseQuery = ({ preOrderNo, productType, taskId }: PurchaseQuery): PurchaseQuery => ({
  preOrderNo,
  productType: productType === 'normal' ? undefined : productType,
  taskId,
})

export const CHECKOUT = '/packages/shop/pages/users/order_confirm/index'

export const checkoutAddress = (purchase: PurchaseQuery): PageAddress => `${CHECKOUT}?${encodeQuery({ ...purchaseQuery(purchase) })}`

/** Prices what is bought. Returns where the checkout shows it. */
export async function makePreOrder(preOrderType: PreOrderType, orderDetails: OrderLine[], taskId?: string): Promise<PageAddress> {
  const { preOrderNo } = (await preOrderApi({ preOrderType, orderDetails })).data
  return checkoutAddress({ preOrderNo, productType: preOrderType === 'video' ? 'video' : undefined, taskId })
}

/**
 * Prices what is bought on that page and opens the checkout on it, unless the learner has gone elsewhere meanwhile. It ends
 * when that is open, and rejects with the shop's reason: call it in a `useAction()`, so that an impatient finger orders once and its button shows that it is under way.
 */
export async function getPreOrder(page: Page, preOrderType: PreOrderType, orderDetails: OrderLine[]): Promise<void> {
  await page.open(await makePreOrder(preOrderType, orderDetails))
}
