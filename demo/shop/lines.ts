import type { Member } from '../account/members'
import { shares, type Activity } from '../data/activities'
import { number } from '../fields'
import { toCents, toYuan } from '../money'
import { neededProduct, neededSku, type Wanted } from './products'

/** What carts and orders are made of: so many pieces of one SKU. */
export interface Line extends Wanted {
  count: number
  /** Bought at its price. `groupId`: of the group that is joined; none where one is opened. */
  activity?: Pick<Activity, 'type' | 'id'> & { groupId?: number }
}

/** In cents. */
export const activityPrice = (type: Activity['type'], usual: string): number => Math.round(toCents(usual) * shares[type])

/** A member's price for a line as it stands today; amounts in cents. */
export function priced({ vip }: Pick<Member, 'vip'>, line: Line) {
  const { productId, count, activity } = line
  const sku = neededSku(line)
  const price = activity ? activityPrice(activity.type, sku.price) : toCents((vip && number(sku.vipPrice)) || sku.price)
  return { product: neededProduct(productId), sku, count, price, sum: price * count }
}

/** The lines as the checkout shows them, and as an order keeps them. */
export const lineRecords = (member: Pick<Member, 'vip'>, lines: Line[]) =>
  lines.map((line) => {
    const { product, sku, price, count } = priced(member, line)
    return {
      productId: product.id,
      attrValueId: sku.id,
      productName: product.name,
      image: sku.image,
      sku: sku.suk,
      price: toYuan(price),
      payNum: count,
    }
  })
