import type { Page } from '@/runtime'
import { useApp } from '@/store/app'
import { preOrderApi, type OrderLine, type PreOrderType } from './order'

/** Prices what is bought. Returns the number that the checkout shows it by. */
export async function makePreOrder(preOrderType: PreOrderType, orderDetails: OrderLine[]): Promise<string> {
  const { data } = await preOrderApi({ preOrderType, orderDetails })
  useApp().PRODUCT_TYPE(preOrderType === 'video' ? 'video' : 'normal')
  return data.preOrderNo
}

/**
 * Prices what is bought on that page and opens the checkout on it, unless the learner has gone elsewhere meanwhile. It ends
 * when that is open, and rejects with the shop's reason: call it in a `useAction()`, so that an impatient finger orders once and its button shows that it is under way.
 */
export async function getPreOrder(page: Page, preOrderType: PreOrderType, orderDetails: OrderLine[]): Promise<void> {
  const preOrderNo = await makePreOrder(preOrderType, orderDetails)
  await page.open('/packages/shop/pages/users/order_confirm/index', { preOrderNo })
}
