/*
 * Keeps a cart for each member and turns chosen lines into a numbered pre-order. Stock is checked
 * when something enters the cart and again when the pre-order is made. Lines can come from the
 * cart or straight from a product, and end up in the same form.
 */
import { needMember } from '../access'
import { dateTimeText } from '../dates'
import { number, same, text } from '../fields'
import { rememberOfMember } from '../members'
import { checkStock } from '../products'
import { ok, Refusal, remember, type Fields, type Routes } from '../topic'

interface CartLine {
  cartId: number
  productId: number
  skuId: number
  count: number
}

const cart = rememberOfMember('cart', (): CartLine[] => [])

/**
 * The lines have no cart id in their type, since a direct purchase never went through the cart.
 */
interface PreOrder {
  userId: number
  kind: string
  lines: Omit<CartLine, 'cartId'>[]
}

/** By number. */
const preOrders = remember('pre-orders', () => new Map<string, PreOrder>())

/** A line of a pre-order names what is bought, or a line of the cart. Nobody has an earlier order to name yet. */
function boughtLine(own: CartLine[], given: Fields): PreOrder['lines'][number] {
  // An order number is refused before anything else is looked at. Without a cart id the line is
  // built from the product fields; with one, it must be in this member's cart.
  const { shoppingCartId, orderNo, productId, attrValueId, productNum } = given
  if (text(orderNo)) throw new Refusal(500, '订单不存在')
  if (!text(shoppingCartId)) return { productId: number(productId), skuId: number(attrValueId), count: number(productNum) }
  const line = own.find(({ cartId }) => same(cartId, shoppingCartId))
  if (!line) throw new Refusal(500, '购物车商品不存在')
  return line
}

/** What a member is about to buy. */
export const routes: Routes = {
  // The same SKU once more raises the quantity of its line.
  'POST /api-shop/front/store/postCartAdd': (call) => {
    const own = cart(needMember(call))
    const [productId, skuId, count] = [number(call.data.productId), number(call.data.productAttrUnique), number(call.data.cartNum)]
    const line = own.find((line) => line.productId === productId && line.skuId === skuId)
    // With 3 in the cart and 2 more asked for, the checks see 2 and then 5. Both come before the
    // cart is touched, so a check that throws leaves it as it was.
    checkStock(productId, skuId, count)
    checkStock(productId, skuId, count + (line?.count ?? 0))
    if (line) line.count += count
    else own.push({ cartId: (own.at(-1)?.cartId ?? 0) + 1, productId, skuId, count })
    // Without an earlier line, the last one is the line just added.
    return ok({ cartId: (line ?? own.at(-1)!).cartId })
  },

  'GET /api-shop/front/order/getCartCounts': (call) => {
    const own = cart(needMember(call))
    // With 2 of one SKU and 3 of another, the sum is 5 and the plain count is 2.
    return ok({ count: same(call.data.type, 'sum') ? own.reduce((sum, { count }) => sum + count, 0) : own.length })
  },

  'POST /api-shop/front/order/preOrderApi': (call) => {
    const member = needMember(call)
    const { orderDetails, preOrderType } = call.data
    if (!Array.isArray(orderDetails) || !orderDetails.length) throw new Refusal(400, '参数校验失败')
    const lines = orderDetails.map((line: Fields) => boughtLine(cart(member), line))
    for (const { productId, skuId, count } of lines) checkStock(productId, skuId, count)
    const all = preOrders(call)
    // The digits of the time are followed by a running number, so the 13th pre-order ends in
    // 000013. That number comes from the size of the map, so it stays unique only while no entry
    // is removed.
    const preOrderNo = dateTimeText(new Date()).replace(/\D/g, '') + String(all.size + 1).padStart(6, '0')
    all.set(preOrderNo, { userId: member.userId, kind: text(preOrderType), lines })
    return ok({ preOrderNo })
  },
}
