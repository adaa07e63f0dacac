/*
 * Fetches the shop's categories, each of which holds its own subcategories in `child`.
 */
import { shopRows } from '@/calls'
import type { Id } from '@/utils/ids'

export interface ShopCategory {
  id: Id
  name: string
  /** Its picture. */
  extra?: string
  child: ShopCategory[]
}

export const getCategoryList = shopRows<ShopCategory>('store/getCategoryList', { child: 'list' })
