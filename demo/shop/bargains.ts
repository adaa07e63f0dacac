import { members, rememberOfMember, type Member } from '../account/members'
import { dateTimeText } from '../dates'
import { toCents } from '../money'
import { Refusal, type Call } from '../topic'
import { findOffer, isOf, isOver, priceIn, quotaLeft, skusOf, type Offer } from './activities'
import { lineObstacle } from './obstacles'
import type { Order } from './order-record'
import { ordersOf } from './orders'

/** Prices that friends cut. A member bargains for an item once; what becomes of its order follows from their orders. */

interface Cut {
  /** 0 of a learner who is only a name. */
  userId: number
  nickname: string
  avatar: string
  time: string
  /** In cents. */
  amount: number
}

export interface Bargain {
  id: number
  userId: number
  /** Of the item. */
  bargainId: number
  cuts: Cut[]
  cancelled: boolean
}

/** So many cuts reach the lowest price. */
const CUTS = 5

const itemOf = ({ bargainId }: Pick<Bargain, 'bargainId'>): Offer => findOffer('2', bargainId)!

const totalOf = (offer: Offer): number => toCents(skusOf(offer)[0]!.price) - toCents(priceIn(offer, skusOf(offer)[0]!))

export const cutOff = ({ cuts }: Pick<Bargain, 'cuts'>): number => cuts.reduce((sum, { amount }) => sum + amount, 0)

export const surplusOf = (bargain: Pick<Bargain, 'bargainId' | 'cuts'>): number => totalOf(itemOf(bargain)) - cutOff(bargain)

/** Each takes less than the one before, and the last one what is left. */
function addCut(bargain: Bargain, { userId, nickname, avatar }: Pick<Member, 'userId' | 'nickname' | 'avatar'>): Cut {
  const left = surplusOf(bargain)
  const amount = bargain.cuts.length + 1 >= CUTS ? left : Math.round(left * 0.4)
  const cut = { userId, nickname, avatar, amount, time: dateTimeText(new Date()) }
  bargain.cuts.unshift(cut)
  return cut
}

export const bargainsOf = rememberOfMember('bargains', ({ nickname = '', bargains = [] }, userId) =>
  bargains.map(([bargainId, cuts, isCancelled], index) => {
    const bargain: Bargain = { id: userId * 1000 + index + 1, userId, bargainId, cuts: [], cancelled: Boolean(isCancelled) }
    const cutters = [{ userId, nickname }, ...['阿树', '麦子', '北北', '青柠'].map((name) => ({ userId: 0, nickname: name }))]
    for (const [place, cutter] of cutters.slice(0, cuts).entries()) addCut(bargain, { ...cutter, avatar: `/static/images/avatars/${place + 1}.svg` })
    return bargain
  }),
)

export const bargainOf = (member: Member, { id }: Pick<Offer, 'id'>): Bargain | undefined => bargainsOf(member).find(({ bargainId }) => bargainId === id)

export const allBargains = (call: Call): Bargain[] => [...members(call).values()].flatMap(bargainsOf)

/** That holds it. */
export const orderOf = (member: Member, bargain: Pick<Bargain, 'bargainId'>): Order | undefined =>
  [...ordersOf(member).values()].find(({ lines, cancelled }) => !cancelled && lines.some((line) => isOf(line, itemOf(bargain))))

const helped = (call: Call, member: Member, offer: Offer): Bargain | undefined =>
  allBargains(call).find(
    ({ bargainId, userId, cuts }) => bargainId === offer.id && userId !== member.userId && cuts.some((cut) => cut.userId === member.userId),
  )

/** As the app knows it. `isNamed`: the member has come by the record, not by the item. */
export function statusFor(call: Call, viewer: Member, starter: Member, offer: Offer, isNamed: boolean): number {
  const bargain = bargainOf(starter, offer)
  if (!bargain) return 1
  const isLowest = !surplusOf(bargain)
  if (viewer !== starter) {
    const other = helped(call, viewer, offer)
    return other === bargain ? 6 : isLowest ? 4 : other ? 7 : 5
  }
  if (bargain.cancelled) return 10
  const order = orderOf(starter, bargain)
  if (order) return order.paid ? (isNamed ? 9 : 2) : 8
  if (isLowest) return 4
  // The first cut may have been lost on its way.
  return bargain.cuts.some(({ userId }) => userId === viewer.userId) ? 3 : 1
}

function checkOpen(call: Call, offer: Offer): void {
  if (isOver(call, offer)) throw new Refusal(500, '活动已结束')
  if (!quotaLeft(call, offer)) throw new Refusal(500, '商品已售罄')
}

export function startBargain(call: Call, member: Member, offer: Offer): Bargain {
  const known = bargainOf(member, offer)
  if (known?.cancelled) throw new Refusal(500, '您已参与过该砍价')
  if (known) return known
  checkOpen(call, offer)
  const reason = lineObstacle(call, member, { productId: offer.product.id, skuId: skusOf(offer)[0]!.id, count: 1 })
  if (reason) throw new Refusal(500, reason)
  const own = bargainsOf(member)
  own.unshift({ id: member.userId * 1000 + own.length + 1, userId: member.userId, bargainId: offer.id, cuts: [], cancelled: false })
  return own[0]!
}

/** Everybody cuts once; asked again, it answers the same cut. */
export function cutPrice(call: Call, cutter: Member, bargain: Bargain): Cut {
  const known = bargain.cuts.find(({ userId }) => userId === cutter.userId)
  if (known) return known
  checkOpen(call, itemOf(bargain))
  if (bargain.cancelled) throw new Refusal(500, '该砍价已取消')
  if (!surplusOf(bargain)) throw new Refusal(500, '已砍到最低价')
  if (cutter.userId !== bargain.userId && helped(call, cutter, itemOf(bargain))) throw new Refusal(500, '您已帮其他好友砍过此商品')
  return addCut(bargain, cutter)
}

/** Why a member can't buy the item at its lowest price. */
export function bargainObstacle(member: Member, offer: Offer): string | undefined {
  const bargain = bargainOf(member, offer)
  if (!bargain || bargain.cancelled) return '砍价不存在'
  if (surplusOf(bargain)) return '还没有砍到最低价'
  return orderOf(member, bargain) && '该砍价已下单，请到订单列表查看'
}
