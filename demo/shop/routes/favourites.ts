/*
 * Keeps the marked products of a member in one remembered array, which the routes change in place.
 * Removing one goes by the product's id, removing several by the ids of the entries.
 */
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { list, same } from '../../fields'
import { ok, page, Refusal, type Routes } from '../../topic'
import { findProduct, neededProduct, type Product } from '../products'

interface Favourite {
  id: number
  productId: number
}

/** The newest first. */
export const favourites = rememberOfMember('favourites', ({ favourites = [] }): Favourite[] =>
  favourites.map((productId, index) => ({ id: favourites.length - index, productId })),
)

function favouriteRow({ id, productId }: Favourite) {
  // An entry whose product can't be found would make the whole list fail, so only products that
  // were looked up may be marked.
  const { image, name, price } = findProduct(productId)!
  return { id, productId, image, price, storeName: name }
}

function mark(own: Favourite[], { id }: Product): void {
  // The front entry has the highest id, so the next one is counted from it: after 3, 2, 1 comes 4,
  // and an empty list starts at 1. A product marked already keeps its place.
  if (!own.some(({ productId }) => productId === id)) own.unshift({ id: (own[0]?.id ?? 0) + 1, productId: id })
}

/** Products that a member has marked. */
export const routes: Routes = {
  'GET /api-shop/front/store/getCollectList': (call) => page(call, favourites(needMember(call)).map(favouriteRow)),

  'POST /api-shop/front/store/collectAdd': (call) => {
    mark(favourites(needMember(call)), neededProduct(call.data.id))
    return ok()
  },

  'POST /api-shop/front/store/collectAll': (call) => {
    const own = favourites(needMember(call))
    // They are looked up before the first is marked, so a lookup that throws leaves the list as it
    // was.
    const products = list(call.data.ids).map(neededProduct)
    for (const product of products) mark(own, product)
    return ok()
  },

  // Another page may have removed it before.
  'POST /api-shop/front/store/collectDel': (call) => {
    const own = favourites(needMember(call))
    const index = own.findIndex(({ productId }) => same(productId, call.data.id))
    // With an index of -1, `splice` would take out the last entry.
    if (index >= 0) own.splice(index, 1)
    return ok()
  },

  'POST /api-shop/front/store/collectDelAll': (call) => {
    const own = favourites(needMember(call))
    const ids = list(call.data.ids)
    const left = own.filter(({ id }) => !ids.includes(String(id)))
    if (left.length === own.length) throw new Refusal(500, '收藏记录不存在')
    // Refills the same array, since `left` is a new one that nothing would remember.
    own.splice(0, own.length, ...left)
    return ok()
  },
}
