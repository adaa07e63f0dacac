/*
 * Answers the shop's product calls: one product with its choices, the recommended and best-selling
 * lists, and a search with a stock of ready-made words. The lists start from the shared `listed`
 * array and pass through `productRow`, while the two calls for a single product go through
 * `productDetail`. A login isn't needed; with one, the search also tells how many pieces of a
 * product are in the member's cart.
 */
import { findMember } from '../../account/access'
import { hotWords } from '../../data/products'
import { shelves } from '../../data/shelves'
import { number, text } from '../../fields'
import { toCents, toYuan } from '../../money'
import { ok, page, type Fields, type Routes } from '../../topic'
import { openActivities, productRow } from '../activities'
import { productDetail } from '../product-detail'
import { listed, neededProduct, type Product } from '../products'
import { commissionOn } from '../promotion'
import { cart } from './cart'

/**
 * The hot list and the order by sales both use this sum, so the two rank products alike.
 */
const soldOf = ({ sales, ficti }: Product): number => sales + ficti

/** Every word that was typed occurs in what the list shows or the page says. */
function isFound({ name, info }: Product, keyword: string): boolean {
  // An empty keyword splits into one empty word, which every text includes, so nothing is filtered
  // out. Upper and lower case count as different.
  return keyword
    .trim()
    .split(/\s+/)
    .every((word) => `${name} ${info}`.includes(word))
}

/** A category has also what lies below it. */
function isOnShelf({ shelf }: Product, cid: number): boolean {
  // A `cid` of 0 lets every product pass. Only one level below the asked shelf is looked at.
  return !cid || shelf === cid || shelves.some(({ id, below }) => id === cid && below.some((entry) => entry.id === shelf))
}

function search({ keyword, cid, news, priceOrder, salesOrder }: Fields): Product[] {
  // `filter` makes a new array, and the sort below relies on that: it works in place and would
  // otherwise reorder the shared `listed`.
  const found = listed.filter((product) => isFound(product, text(keyword)) && isOnShelf(product, number(cid)) && (!number(news) || product.isNew))
  // The price order wins when both are given. Whatever isn't 'desc' but also not empty sorts
  // upwards.
  const direction = text(priceOrder) || text(salesOrder)
  if (!direction) return found
  const amountOf = (product: Product): number => (text(priceOrder) ? number(product.price) : soldOf(product))
  return found.sort((a, b) => (amountOf(a) - amountOf(b)) * (direction === 'desc' ? -1 : 1))
}

/** The shop's products, and the lists that lead to them. */
export const routes: Routes = {
  // Asked without a type, it has the product in both places.
  'GET /api-shop/front/store/getProductDetail': (call) => {
    const product = neededProduct(call.data.id)
    const detail = productDetail(call, product)
    const earned = commissionOn(toCents(product.price))
    // Without a commission `priceName` is a plain '0' and doesn't go through `toYuan`.
    const whole = { ...detail, priceName: earned ? toYuan(earned) : '0', activityAllH5: openActivities(call, product) }
    return ok(text(call.data.type) ? whole : { ...whole, storeInfo: detail.productInfo })
  },

  'GET /api-shop/front/store/getAttr': (call) => {
    const { productAttr, productValue } = productDetail(call, neededProduct(call.data.id))
    return ok({ productAttr: productAttr.map((attr) => ({ ...attr, type: 0, isDel: false })), productValue })
  },

  // These give the type of an activity as a number.
  'GET /api-shop/front/store/getProductGood': (call) =>
    ok({
      list: listed
        .filter(({ recommended }) => recommended)
        .map((product) => productRow(call, product))
        .map((row) => ({
          ...row,
          activityH5: row.activityH5 && { ...row.activityH5, type: Number(row.activityH5.type) },
        })),
    }),

  'GET /api-shop/front/store/getProductHot': (call) =>
    page(
      call,
      listed.toSorted((a, b) => soldOf(b) - soldOf(a)).map((product) => productRow(call, product)),
    ),

  'GET /api-shop/front/store/getProductslist': (call) => {
    const member = findMember(call)
    const lines = member ? cart(member).lines : []
    // A product can stand in several lines, so their counts are added: lines of 2 and 3 pieces
    // give 5. For a visitor `lines` is empty and the sum is 0.
    const inCart = ({ id }: Product): number => lines.reduce((sum, { productId, count }) => sum + (productId === id ? count : 0), 0)
    return page(
      call,
      search(call.data).map((product) => ({ ...productRow(call, product), cartNum: inCart(product) })),
    )
  },

  'GET /api-shop/front/store/getSearchKeyword': () => ok(hotWords.map((title) => ({ title }))),
}
