import { randomBytes } from 'node:crypto'
import { coinProducts } from '../data/study-coins'
import { list, number, same, text } from '../fields'
import { Refusal, remember, type Call } from '../topic'

/** The App Store. It remembers what was bought on a phone until the school has taken its receipt. */

interface Purchase {
  receipt: string
  productid: string
  /** As the app names the member who buys. */
  username: string
  phone: string
  /** In ms, by the phone's clock. */
  time: number
  isTaken: boolean
}

const purchases = remember('App Store purchases', () => [] as Purchase[])

export const productsNamed = (ids: unknown) =>
  coinProducts.filter(({ productid }) => list(ids).includes(productid)).map(({ productid, coin, money }) => ({ productid, title: `${coin}学币`, price: money }))

export function sell(call: Call): Purchase {
  const { productid, username, phone, time } = call.data
  if (!productsNamed(productid).length) throw new Refusal(404, '商品不存在', 404)
  const purchase = {
    receipt: randomBytes(24).toString('base64'),
    productid: text(productid),
    username: text(username),
    phone: text(phone),
    time: number(time),
    isTaken: false,
  }
  purchases(call).push(purchase)
  return purchase
}

export const openPurchases = (call: Call): Purchase[] => purchases(call).filter(({ phone, isTaken }) => same(phone, call.data.phone) && !isTaken)

export const findPurchase = (call: Call, receipt: unknown): Purchase | undefined => purchases(call).find((purchase) => same(purchase.receipt, receipt))
