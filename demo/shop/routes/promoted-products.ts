import { text } from '../../fields'
import { ok, page, type Routes } from '../../topic'
import { listed, type Product } from '../products'

const row = ({ id, image, name, price, otPrice, sales }: Product) => ({ id, image, price, otPrice, sales, storeName: name })

const bestFirst = listed.toSorted((a, b) => b.sales - a.sales)

/** What the shop puts forward, by kind. */
const kinds: Partial<Record<string, Product[]>> = {
  1: listed.filter(({ recommended }) => recommended),
  2: bestFirst.filter(({ kind }) => kind === 'book'),
  3: listed.filter(({ isNew }) => isNew),
}

/** Products that belong together for another reason than their category. */
export const routes: Routes = {
  'GET /api-shop/front/store/getGroomList': (call) => page(call, (kinds[text(call.data.type)] ?? []).map(row)),
  'GET /api-shop/front/misc/productRank': () => ok(bestFirst.slice(0, 10).map(row)),
}
