/*
 * Answers the calls about sales that run for some hours: the time slots, the running offers for
 * the start page, the list of a slot and one offer. A slot and its offers are matched by `when`,
 * where undefined stands for the running sale. `rowOf` gives the start page and the list the same
 * rows, and the details come from `offerDetail`.
 */
import { ok, oneOf, page, type Call, type Routes } from '../../topic'
import { ALL_PIECES, isToCome, limitOf, priceIn, quotaLeft, timesOf, type Offer } from '../activities'
import { neededOffer, offerDetail, offersAt, openOffersAt } from '../offer-records'

/** What is sold at a time of its own; the running sale comes first. */
const slots = [
  { id: 1, when: undefined, time: '00:00,02:00', status: 2, statusName: '抢购中', pictures: [1, 2] },
  { id: 2, when: 'coming', time: '10:00,22:00', status: 1, statusName: '明日开抢', pictures: [4] },
  { id: 3, when: 'over', time: '14:00,22:00', status: 3, statusName: '已结束', pictures: [5] },
]

function rowOf(call: Call, offer: Offer) {
  const { image, name, price, unit } = offer.product
  // Only a running offer asks for its real quota. One to come has all its pieces and shows 0
  // percent, and one that is over has none left and shows 100.
  const left = offer.when === 'coming' ? ALL_PIECES : offer.when === 'over' ? 0 : quotaLeft(call, offer)
  return {
    id: offer.id,
    image,
    title: name,
    price: priceIn(offer, offer.product),
    otPrice: price,
    unitName: unit,
    quota: ALL_PIECES,
    percent: Math.round((1 - left / ALL_PIECES) * 100),
  }
}

/** What is sold for less for some hours. */
export const routes: Routes = {
  'GET /api-shop/front/activity/getSeckillHeaderApi': () =>
    ok(
      slots.map(({ id, time, status, statusName, pictures }) => ({
        id,
        time,
        status,
        statusName,
        slide: JSON.stringify(pictures.map((picture) => ({ sattDir: `/static/images/banners/${picture}.svg` }))),
      })),
    ),

  // Nothing while nothing is on sale.
  'GET /api-shop/front/activity/getSeckillIndexApi': (call) => {
    // Relies on the running sale being the first slot; moving it would show the time of another
    // one here.
    const [{ time }] = slots as [(typeof slots)[0]]
    const open = openOffersAt(call, '1', 6)
    if (!open.length) return ok()
    // The countdown runs to the earliest end among the offers shown. An empty list would give
    // Infinity, which the return above prevents.
    const timeSwap = Math.min(...open.map((offer) => timesOf(call, offer).end)) / 1000
    return ok({ secKillResponse: { time, timeSwap }, productList: open.map((offer) => rowOf(call, offer)) })
  },

  'GET /api-shop/front/activity/getSeckillList': (call) => {
    // An id without a slot is refused with this message before any offer is looked up.
    const slot = oneOf(slots, call.data.id, '秒杀活动不存在')
    return page(
      call,
      offersAt(call, '1')
        .filter(({ when }) => when === slot.when)
        .map((offer) => rowOf(call, offer)),
    )
  },

  'GET /api-shop/front/activity/getSeckillDetail': (call) => {
    const offer = neededOffer('1', call.data.id)
    const { start, end } = timesOf(call, offer)
    // `info` becomes part of `storeSeckill`, and whatever else the detail holds is placed beside
    // it.
    const { info, ...choice } = offerDetail(call, offer)
    const seckillStatus = isToCome(call, offer) ? 1 : 2
    // `timeSwap` is the end divided by 1000, as on the start page, while `startTime` is passed on
    // as it is.
    return ok({ storeSeckill: { ...info, seckillStatus, num: limitOf(offer), startTime: start, timeSwap: end / 1000 }, ...choice })
  },
}
