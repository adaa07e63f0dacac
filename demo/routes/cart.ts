import { needMember } from '../access'
import { number, same } from '../fields'
import { rememberOfMember } from '../members'
import { checkLine, type Line } from '../orders'
import { ok, type Routes } from '../topic'

interface CartLine extends Line {
  cartId: number
}

export const cart = rememberOfMember('cart', (): CartLine[] => [])

/** What a member has laid aside to buy. */
export const routes: Routes = {
  // The same SKU once more raises the quantity of its line.
  'POST /api-shop/front/store/postCartAdd': (call) => {
    const member = needMember(call)
    const own = cart(member)
    const [productId, skuId, count] = [number(call.data.productId), number(call.data.productAttrUnique), number(call.data.cartNum)]
    const line = own.find((line) => line.productId === productId && line.skuId === skuId)
    checkLine(call, member, { productId, skuId, count })
    checkLine(call, member, { productId, skuId, count: count + (line?.count ?? 0) })
    if (line) line.count += count
    else own.push({ cartId: (own.at(-1)?.cartId ?? 0) + 1, productId, skuId, count })
    return ok({ cartId: (line ?? own.at(-1)!).cartId })
  },

  'GET /api-shop/front/order/getCartCounts': (call) => {
    const own = cart(needMember(call))
    return ok({ count: same(call.data.type, 'sum') ? own.reduce((sum, { count }) => sum + count, 0) : own.length })
  },
}
