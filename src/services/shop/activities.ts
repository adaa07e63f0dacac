import type { Target } from '@/page'
import type { PagePath } from '@/runtime'
import { useSession } from '@/store/session'
import type { ListProduct, ProductActivity } from './products'

export const SECKILL = 1
export const BARGAIN = 2
export const GROUP = 3

/** What can run on a product, by its `type`. */
const kinds: Partial<Record<number, { name: string; to: PagePath }>> = {
  [SECKILL]: { name: '秒杀', to: '/packages/shop/pages/activity/goods_seckill_details/index' },
  [BARGAIN]: { name: '砍价', to: '/packages/shop/pages/activity/goods_bargain_details/index' },
  [GROUP]: { name: '拼团', to: '/packages/shop/pages/activity/goods_combination_details/index' },
}

/** What badges and buttons call it; nothing for a type that isn't known. */
export const activityName = ({ type }: ProductActivity): string | undefined => kinds[type]?.name

/** Where an activity of a product is joined; nothing for a type that isn't known. */
export function activityPage(activity: ProductActivity): Target | undefined {
  const { type, id } = activity
  const to = kinds[type]?.to
  return to && { to, query: type === BARGAIN ? { id, startBargainUid: useSession().uid } : { id } }
}

/** Where a product of a list leads: to the activity that runs on it, else to its own page. */
export const shopDetail = ({ id, activityH5 }: Pick<ListProduct, 'id' | 'activityH5'>): Target =>
  (activityH5 && activityPage(activityH5)) || { to: '/packages/shop/pages/goods_details/index', query: { id } }
