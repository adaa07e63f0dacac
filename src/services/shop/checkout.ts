import { encodeQuery, navigation, type Page, type PageAddress } from '@/runtime'
import { useSession } from '@/store/session'
import type { Target } from '../links'
import { preOrderApi, type OrderLine, type PreOrderType } from './order'
import type { ListProduct, ProductActivity } from './store'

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

export const checkoutAddress = (purchase: PurchaseQuery): PageAddress =>
  `/packages/shop/pages/users/order_confirm/index?${encodeQuery({ ...purchaseQuery(purchase) })}`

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

/** Where an activity of a product is joined; nothing for a type that isn't known. */
export function activityPage({ type, id }: ProductActivity): Target | undefined {
  if (Number(type) === 1) return { to: '/packages/shop/pages/activity/goods_seckill_details/index', query: { id } }
  if (Number(type) === 2) {
    const query = { id, startBargainUid: useSession().uid }
    return { to: '/packages/shop/pages/activity/goods_bargain_details/index', query }
  }
  if (Number(type) === 3) return { to: '/packages/shop/pages/activity/goods_combination_details/index', query: { id } }
  return undefined
}

/** Where a product of a list leads: to the activity that runs on it, else to its own page. */
export const shopDetail = ({ id, activityH5 }: Pick<ListProduct, 'id' | 'activityH5'>): Target =>
  (activityH5 && activityPage(activityH5)) || { to: '/packages/shop/pages/goods_details/index', query: { id } }

export const goShopDetail = (product: ListProduct): Promise<boolean> => {
  const { to, query } = shopDetail(product)
  return navigation.open(to, query)
}
