import { deviceId, isIos, networkType } from './device'
import { httpRequest, type RequestOptions } from './http'
import { PaymentCancelled } from './payment'
import { isPlayed } from './played'
import { standIn } from './stand-in'

interface StoreProduct {
  productid: string
  title: string
  price: number
}

export interface StorePurchase {
  productid: string
  /** As the app has named the buyer. */
  username: string
  receipt: string
  /** In ms. */
  time: number
}

async function ask<Body>(call: Omit<RequestOptions, 'url'>, path = 'purchases'): Promise<Body> {
  const { status, body } = await httpRequest<Body>({ url: `/demo/app-store/${path}`, ...call })
  if (status !== 200) throw new Error(`App Store: ${status}`)
  return body
}

const store = {
  /** Those that it sells. */
  products: (ids: string[]): Promise<StoreProduct[]> => ask({ data: { ids: ids.join() } }, 'products'),

  /** Rejects when the store says that it has sold nothing, which may be wrong: a restore then reports the purchase. */
  async buy({ productid, title, price }: StoreProduct, username: string): Promise<StorePurchase> {
    const outcome = await standIn('appStore', {
      title: `App Store ¥${price}`,
      content: title,
      answers: { bought: '购买', unheard: '已购买但提示失败', failed: '购买失败', cancelled: '取消' },
    })
    if (outcome === 'cancelled') throw new PaymentCancelled('not bought: cancelled')
    if (outcome === 'failed') throw new Error('not bought: failed')
    const purchase = await ask<StorePurchase>({ method: 'POST', data: { productid, username, phone: deviceId(), time: Date.now() } })
    if (outcome === 'unheard') throw new Error('reported as not bought')
    return purchase
  },

  /** What was bought on this phone and hasn't been delivered. */
  restore: (): Promise<StorePurchase[]> => ask({ data: { phone: deviceId() } }),
}

/** Only an iPhone has it, and in a browser only where it is played. */
export const hasAppStore = (): boolean => isIos() && isPlayed()

/** Rejects where it can't be reached. */
export async function appStore(): Promise<typeof store | undefined> {
  if (!isIos()) return undefined
  if ((await networkType()) === 'none') throw new Error('no network')
  if (!isPlayed()) throw new Error('no App Store')
  return store
}
