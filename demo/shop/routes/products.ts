import { hotWords } from '../../data/products'
import { text } from '../../fields'
import { ok, page, type Routes } from '../../topic'
import { openActivities, productRow } from '../activities'
import { productDetail } from '../product-detail'
import { listed, neededProduct, type Product } from '../products'

const soldOf = ({ sales, ficti }: Product): number => sales + ficti

/** Every word that was typed occurs in what the list shows or the page says. */
function search(keyword: string): Product[] {
  const words = keyword.trim().split(/\s+/)
  return listed.filter(({ name, info }) => words.every((word) => `${name} ${info}`.includes(word)))
}

/** The shop's products, and the lists that lead to them. */
export const routes: Routes = {
  'GET /api-shop/front/store/getProductDetail': (call) => {
    const product = neededProduct(call.data.id)
    return ok({ ...productDetail(call, product), priceName: product.reward, activityAllH5: openActivities(call, product) })
  },

  // These give the type of an activity as a number.
  'GET /api-shop/front/store/getProductGood': (call) =>
    ok({
      list: listed.filter(({ recommended }) => recommended).map((product) => productRow(call, product)).map((row) => ({
        ...row, activityH5: row.activityH5 && { ...row.activityH5, type: Number(row.activityH5.type) },
      })),
    }),

  'GET /api-shop/front/store/getProductHot': (call) => page(call, listed.toSorted((a, b) => soldOf(b) - soldOf(a)).map((product) => productRow(call, product))),

  'GET /api-shop/front/store/getProductslist': (call) => page(call, search(text(call.data.keyword)).map((product) => productRow(call, product))),

  'GET /api-shop/front/store/getSearchKeyword': () => ok(hotWords.map((title) => ({ title }))),
}
