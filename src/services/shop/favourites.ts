import { requestShop, shopRows } from '@/calls'
import { events } from '@/runtime'
import type { Id } from '@/utils/ids'

export interface Favourite {
  id: Id
  productId: Id
  image: string
  storeName: string
  price: number | string
}

export const getCollectList = shopRows<Favourite>('store/getCollectList')

// By the products' ids, but the last one by the favourites' own.
const collectAdd = (id: Id): Promise<unknown> => requestShop.post('store/collectAdd', { id })
const collectDel = (id: Id): Promise<unknown> => requestShop.post('store/collectDel', { id })
const collectAll = (ids: Id[]): Promise<unknown> => requestShop.post('store/collectAll', { ids })
const collectDelAll = (ids: Id[]): Promise<unknown> => requestShop.post('store/collectDelAll', { ids })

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
