import { events } from '@/runtime'
import type { Id } from '@/utils/ids'
import { collectAll } from './cart-lines'
import { collectAdd, collectDel, collectDelAll, type Favourite } from './store'

export interface Marking {
  productIds: Id[]
  /** They are favourites now. */
  isMarked: boolean
}

/** Told whenever the member has changed their favourites, with the `Marking`: a product can be open on several pages. */
export const FAVOURITES_CHANGED = 'favouritesChanged'

const tell = (marking: Marking): void => events.emit(FAVOURITES_CHANGED, marking)

export async function markProduct(id: Id, isMarked: boolean): Promise<void> {
  await (isMarked ? collectAdd : collectDel)(id)
  tell({ productIds: [id], isMarked })
}

export async function markProducts(productIds: Id[]): Promise<void> {
  await collectAll(productIds)
  tell({ productIds, isMarked: true })
}

export async function removeFavourites(favourites: Favourite[]): Promise<void> {
  await collectDelAll(favourites.map(({ id }) => id))
  tell({ productIds: favourites.map(({ productId }) => productId), isMarked: false })
}
