import { shares, type Activity } from '../data/activities'
import { daysFromNow } from '../dates'
import { toCents, toYuan } from '../money'

/** So that it always has some hours left. */
const seckillEnd = (): number => daysFromNow(1, '02:00').getTime() / 1000

/** An activity as a product's page is told it, with its own terms beside the usual price. */
export function activityRecord({ type, id }: Activity, usual: string) {
  const price = toYuan(Math.round(toCents(usual) * shares[type]))
  if (type === '1') return { type, id, time: seckillEnd(), storeSeckill: { price, otPrice: usual, quota: 50, num: 38 } }
  if (type === '2') return { type, id, storeBargain: { minPrice: price, price: usual, peopleNum: 126 } }
  return { type, id, storeCombination: { price, otPrice: usual, people: 3, sales: 46, ficti: 20, quotaShow: 1 } }
}
