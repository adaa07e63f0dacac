import type { Activity, ActivityType } from '../data/activities'
import { courses } from '../data/courses'
import { daysFromNow } from '../dates'
import { toYuan } from '../money'
import { remember, type Call } from '../topic'
import { activityPrice, type Line } from './lines'
import { ordered, stockLeft } from './orders'
import { isDigital, listed, neededProduct, type Product } from './products'

/** What the shop sells for less, for a while. How much of it is left follows from the orders, as stock does. */

export interface Offer extends Activity {
  product: Product
}

type Memory = Pick<Call, 'memory'>

/** So many pieces of each SKU were left today before anybody ordered here. */
const PIECES = 12

const inActivities = [...listed, ...courses.filter(({ activities }) => activities).map(({ goodsId }) => neededProduct(goodsId))]

export const offers: Offer[] = inActivities.flatMap((product) => product.activities.map((activity) => ({ ...activity, product })))

export const findOffer = (type: ActivityType, id: number): Offer | undefined => offers.find((offer) => offer.type === type && offer.id === id)

/** What was ended before its time, and when. Groups have their own entries. */
export const endings = remember('ended activities', () => new Map<string, number>())

export const endingOf = ({ type, id }: Pick<Activity, 'type' | 'id'>): string => `${type}-${id}`

const times = {
  coming: () => [daysFromNow(1, '10:00'), daysFromNow(1, '22:00')],
  over: () => [daysFromNow(-1, '14:00'), daysFromNow(-1, '22:00')],
  // It always has some hours left.
  seckill: () => [daysFromNow(0), daysFromNow(1, '02:00')],
  usual: () => [daysFromNow(-3), daysFromNow(5, '22:00')],
} as const

/** In ms. */
export function timesOf(call: Memory, offer: Offer): { start: number; end: number } {
  const [start, end] = times[offer.when ?? (offer.type === '1' ? 'seckill' : 'usual')]()
  return { start: start!.getTime(), end: endings(call).get(endingOf(offer)) ?? end!.getTime() }
}

export const isOver = (call: Memory, offer: Offer): boolean => timesOf(call, offer).end <= Date.now()
export const isToCome = (call: Memory, offer: Offer): boolean => timesOf(call, offer).start > Date.now()

/** Without attributes the product stands for its SKU. */
export const skusOf = ({ product }: Pick<Offer, 'product'>): Pick<Product, 'id' | 'stock' | 'price' | 'image'>[] =>
  product.skus.length ? product.skus : [product]

export const stockOf = (call: Memory, product: Product): number => skusOf({ product }).reduce((sum, sku) => sum + stockLeft(call, sku), 0)

export const isOf = ({ activity }: Pick<Line, 'activity'>, { type, id }: Offer): boolean => activity?.type === type && activity.id === id

function unsold(call: Memory, offer: Offer, sku: { id: number; stock: number }, own?: string): number {
  const pieces = offer.soldOut ? 0 : PIECES - ordered(call, (line) => line.skuId === sku.id && isOf(line, offer), own)
  return Math.max(0, Math.min(pieces, stockLeft(call, sku, own)))
}

/** Of what is over nothing can be had. */
export const leftOf: typeof unsold = (call, offer, ...about) => (isOver(call, offer) ? 0 : unsold(call, offer, ...about))

export const unsoldIn = (call: Memory, offer: Offer): number => skusOf(offer).reduce((sum, sku) => sum + unsold(call, offer, sku), 0)
export const quotaLeft = (call: Memory, offer: Offer): number => skusOf(offer).reduce((sum, sku) => sum + leftOf(call, offer, sku), 0)

export const soldIn = (call: Memory, offer: Offer): number => ordered(call, (line) => isOf(line, offer))

/** It can be joined now. */
export const isOpen = (call: Memory, offer: Offer): boolean => !isToCome(call, offer) && quotaLeft(call, offer) > 0

/** How many pieces one purchase may have. */
export const limitOf = ({ type, product }: Offer): number => (type === '3' && !isDigital(product) ? 2 : 1)

export const peopleIn = ({ people = 3 }: Offer): number => people

export const priceIn = ({ type }: Offer, { price }: { price: string }): string => toYuan(activityPrice(type, price))

/** All pieces of a seckill, and how many bargains of an item had succeeded before. */
export const ALL_PIECES = 50
export const HELPED = 126

/** As a product's page is told it, with its own terms beside the usual price. */
function activityRecord(call: Memory, offer: Offer) {
  const { type, id, product } = offer
  const price = priceIn(offer, product)
  const { price: usual } = product
  if (type === '1') {
    const storeSeckill = { price, otPrice: usual, quota: ALL_PIECES, num: ALL_PIECES - quotaLeft(call, offer) }
    return { type, id, time: timesOf(call, offer).end / 1000, storeSeckill }
  }
  if (type === '2') return { type, id, storeBargain: { minPrice: price, price: usual, peopleNum: HELPED + soldIn(call, offer) } }
  const storeCombination = { price, otPrice: usual, people: peopleIn(offer), sales: 46 + soldIn(call, offer), ficti: 20, quotaShow: limitOf(offer) }
  return { type, id, storeCombination }
}

const openOffers = (call: Memory, product: Product): Offer[] =>
  product.activities.map((activity) => ({ ...activity, product })).filter((offer) => isOpen(call, offer))

export const openActivities = (call: Memory, product: Product) => openOffers(call, product).map((offer) => activityRecord(call, offer))

/** A product as lists answer it. One that nobody has bought yet tells its former price instead. */
export function productRow(call: Memory, product: Product) {
  const { id, image, name, price, otPrice, vipPrice, sales, ficti, unit } = product
  const [first] = openOffers(call, product)
  return {
    id,
    image,
    price,
    otPrice,
    sales,
    stock: stockOf(call, product),
    storeName: name,
    vip_price: vipPrice,
    unitName: unit,
    ficti,
    status: sales ? 0 : 1,
    activityH5: first ? { type: first.type, id: first.id } : null,
  }
}
