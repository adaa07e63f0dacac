/*
 * Keeps each member's cart and answers the calls that add to it, count, list, change and clear it.
 * Lines are stored oldest first and looked up within the caller's own cart. `isValid` splits them
 * in two lists, and `lineRecord` adds price and stock at the time of the call. Changes of quantity
 * go through `checkLine` before anything is written, so a refused one leaves the cart as it was.
 */
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { flag, list, number, same } from '../../fields'
import { ok, page, Refusal, type Call, type Routes } from '../../topic'
import type { Line } from '../lines'
import { checkLine, lineObstacle } from '../obstacles'
import { stockLeft } from '../orders'
import { findProduct, findSku } from '../products'

interface CartLine extends Line {
  cartId: number
}

/** The newest last. Ids are never used again: a pre-order may still name one. */
export const cart = rememberOfMember('cart', ({ cart = [] }) => ({
  lastId: cart.length,
  lines: cart.map(([productId, skuId, count = 1], index): CartLine => ({ cartId: index + 1, productId, skuId, count })),
}))

/** Its product is still sold, and not one that the member has by now. Of a SKU that is gone they can choose another. */
function isValid(call: Call, member: Member, line: Line): boolean {
  // Relies on the product still being found after its withdrawal; it is marked, not removed.
  const product = findProduct(line.productId)!
  // A SKU that is gone skips the check for obstacles, which keeps the line valid so that another
  // can be chosen for it.
  return !product.withdrawn && !(findSku(product, line.skuId) && lineObstacle(call, member, line))
}

function lineRecord(call: Call, { vip }: Member, { cartId, productId, skuId, count }: CartLine) {
  const product = findProduct(productId)!
  const sku = findSku(product, skuId)
  // Without its SKU the line shows the product's own picture and prices. Its stock is then 0, so
  // `attrStatus` is false.
  const { image, price, vipPrice, suk } = sku ?? { ...product, suk: '' }
  const stock = sku ? stockLeft(call, sku) : 0
  return {
    id: cartId,
    cartNum: count,
    productId,
    stock,
    image,
    price,
    suk,
    storeName: product.name,
    attrStatus: stock > 0,
    vipPrice: vip && number(vipPrice) ? vipPrice : null,
  }
}

/**
 * Searches just this member's lines, so an id from someone else's cart is unknown here.
 */
function neededLine(member: Member, id: unknown): CartLine {
  const line = cart(member).lines.find(({ cartId }) => same(cartId, id))
  if (!line) throw new Refusal(500, '购物车商品不存在')
  return line
}

/** What a member has laid aside to buy. */
export const routes: Routes = {
  // The same SKU once more raises the quantity of its line.
  'POST /api-shop/front/store/postCartAdd': (call) => {
    const member = needMember(call)
    const own = cart(member)
    const [productId, skuId, count] = [number(call.data.productId), number(call.data.productAttrUnique), number(call.data.cartNum)]
    const line = own.lines.find((line) => line.productId === productId && line.skuId === skuId)
    // The added count is checked by itself as well as in the sum: with 3 in the line, adding 0
    // would pass as 3 in the second check alone.
    checkLine(call, member, { productId, skuId, count })
    checkLine(call, member, { productId, skuId, count: count + (line?.count ?? 0) })
    if (line) line.count += count
    else own.lines.push({ cartId: ++own.lastId, productId, skuId, count })
    // A line that was there keeps its id; otherwise `lastId` is the one just given.
    return ok({ cartId: line?.cartId ?? own.lastId })
  },

  'GET /api-shop/front/order/getCartCounts': (call) => {
    const member = needMember(call)
    // Lines without stock count too, as long as they are valid, just as in the list.
    const lines = cart(member).lines.filter((line) => isValid(call, member, line))
    return ok({ count: same(call.data.type, 'sum') ? lines.reduce((sum, { count }) => sum + count, 0) : lines.length })
  },

  'GET /api-shop/front/order/getCartList': (call) => {
    const member = needMember(call)
    // `isValid` from the call picks one of the two lists: true the valid lines, false the rest.
    // They are then reversed to show the newest first.
    const lines = cart(member).lines.filter((line) => isValid(call, member, line) === flag(call.data.isValid))
    return page(
      call,
      lines.toReversed().map((line) => lineRecord(call, member, line)),
    )
  },

  'POST /api-shop/front/order/changeCartNum': (call) => {
    const member = needMember(call)
    const line = neededLine(member, call.data.id)
    const count = number(call.data.number)
    checkLine(call, member, { ...line, count })
    line.count = count
    return ok()
  },

  // Another page may have removed some before.
  'POST /api-shop/front/order/cartDel': (call) => {
    const own = cart(needMember(call))
    const ids = list(call.data.ids)
    // The ids arrive as texts, hence the `String`. One that is no longer there simply matches
    // nothing.
    own.lines = own.lines.filter(({ cartId }) => !ids.includes(String(cartId)))
    return ok()
  },

  // A line that has the chosen SKU already takes in the other one.
  'POST /api-shop/front/order/getResetCart': (call) => {
    const member = needMember(call)
    const own = cart(member)
    const line = neededLine(member, call.data.id)
    // The product stays that of the line; just SKU and quantity are chosen anew.
    const chosen = { productId: line.productId, skuId: number(call.data.unique), count: number(call.data.num) }
    // The line itself is left out, so choosing its present SKU again sets the quantity and doesn't
    // add to it.
    const twin = own.lines.find((other) => other !== line && other.productId === chosen.productId && other.skuId === chosen.skuId)
    checkLine(call, member, chosen)
    checkLine(call, member, { ...chosen, count: chosen.count + (twin?.count ?? 0) })
    // The twin gains the chosen count, and the old line goes with whatever count it had. Without a
    // twin the line is overwritten but keeps its `cartId`, which `chosen` doesn't contain.
    if (twin) {
      twin.count += chosen.count
      own.lines = own.lines.filter((other) => other !== line)
    } else Object.assign(line, chosen)
    return ok()
  },
}
