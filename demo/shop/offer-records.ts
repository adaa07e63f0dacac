import { classesOf } from '../course/courses'
import type { ActivityType } from '../data/activities'
import { number } from '../fields'
import { schoolOf, taughtAt } from '../school/catalogue'
import { Refusal, type Call } from '../topic'
import { ALL_PIECES, findOffer, isOpen, leftOf, limitOf, offers, priceIn, quotaLeft, soldIn, type Offer } from './activities'
import { productDetail } from './product-detail'

/** Activities as their own pages are told them. */

export function neededOffer(type: ActivityType, id: unknown): Offer {
  const offer = findOffer(type, number(id))
  if (!offer) throw new Refusal(500, '活动不存在')
  return offer
}

/** All of a kind; of courses only those that the caller's school teaches. */
export function offersAt(call: Call, wanted: ActivityType): Offer[] {
  const majors = taughtAt(schoolOf(call))
  return offers.filter(({ type, product }) => type === wanted && (product.kind !== 'course' || majors.includes(classesOf(product.id)[0]!.major)))
}

/** Some that can be joined now, for the blocks on other pages. */
export const openOffersAt = (call: Call, wanted: ActivityType, most: number): Offer[] =>
  offersAt(call, wanted)
    .filter((offer) => isOpen(call, offer))
    .slice(0, most)

/** Its product and each SKU of that, at the activity's price and with what is left of them. */
export function offerDetail(call: Call, offer: Offer) {
  const { product } = offer
  const { productInfo, productValue, productAttr, userCollect } = productDetail(call, product)
  const inOffer = (price: string) => ({ price: priceIn(offer, { price }), otPrice: price, vipPrice: undefined, quotaShow: limitOf(offer) })
  return {
    info: {
      ...productInfo,
      ...inOffer(product.price),
      id: offer.id,
      productId: product.id,
      quota: offer.when === 'coming' ? ALL_PIECES : quotaLeft(call, offer),
      sales: product.sales + soldIn(call, offer),
    },
    productAttr,
    productValue: Object.fromEntries(
      product.skus.map((sku) => [sku.suk, { ...productValue[sku.suk], ...inOffer(sku.price), quota: leftOf(call, offer, sku) }]),
    ),
    userCollect,
  }
}
