import { needMember } from '../access'
import { number, same } from '../fields'
import type { Line } from '../lines'
import { rememberOfMember } from '../members'
import { checkLine } from '../orders'
import { ok, type Routes } from '../topic'

interface CartLine extends Line {
  cartId: number
}

/** Ids are never used again: a pre-order may still name one. */
export const cart = rememberOfMember('cart', () => ({ lastId: 0, lines: [] as CartLine[] }))

/** What a member has laid aside to buy. */
export const routes: Routes = {
  // The same SKU once more raises the quantity of its line.
  'POST /api-shop/front/store/postCartAdd': (call) => {
    const member = needMember(call)
    const own = cart(member)
    const [productId, skuId, count] = [number(call.data.productId), number(call.data.productAttrUnique), number(call.data.cartNum)]
    const line = own.lines.find((line) => line.productId === productId && line.skuId === skuId)
    checkLine(call, member, { productId, skuId, count })
    checkLine(call, member, { productId, skuId, count: count + (line?.count ?? 0) })
    if (line) line.count += count
    else own.lines.push({ cartId: ++own.lastId, productId, skuId, count })
    return ok({ cartId: line?.cartId ?? own.lastId })
  },

  'GET /api-shop/front/order/getCartCounts': (call) => {
    const { lines } = cart(needMember(call))
    return ok({ count: same(call.data.type, 'sum') ? lines.reduce((sum, { count }) => sum + count, 0) : lines.length })
  },
}
