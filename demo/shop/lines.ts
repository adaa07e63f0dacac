import type { Member } from '../account/members'
import { number } from '../fields'
import { toCents, toYuan } from '../money'
import { neededProduct, neededSku, type Wanted } from './products'

/** What carts and orders are made of: so many pieces of one SKU. */
export interface Line extends Wanted {
  count: number
}

/** A member's price for a line as it stands today; amounts in cents. */
export function priced({ vip }: Pick<Member, 'vip'>, line: Line) {
  const { productId, count } = line
  const sku = neededSku(line)
  const price = toCents((vip && number(sku.vipPrice)) || sku.price)
  return { product: neededProduct(productId), sku, count, price, sum: price * count }
}

/** The lines as the checkout shows them, and as an order keeps them. */
export const lineRecords = (member: Pick<Member, 'vip'>, lines: Line[]) =>
  lines.map((line) => {
    const { product, sku, price, count } = priced(member, line)
    return {
      productId: product.id, attrValueId: sku.id, productName: product.name, image: sku.image, sku: sku.suk, price: toYuan(price), payNum: count,
    }
  })
