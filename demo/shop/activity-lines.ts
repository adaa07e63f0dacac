import type { Member } from '../account/members'
import type { ActivityType } from '../data/activities'
import { number } from '../fields'
import { Refusal, type Call, type Fields } from '../topic'
import { findOffer, isOver, isToCome, leftOf, limitOf, skusOf } from './activities'
import { bargainObstacle } from './bargains'
import { groupObstacle } from './groups'
import type { Line } from './lines'
import { neededSku } from './products'

/** What an order says of the activity that it belongs to. */
export function activityIn({ seckillId, bargainId, combinationId, pinkId }: Fields): Line['activity'] {
  const ids = { 1: number(seckillId), 2: number(bargainId), 3: number(combinationId) }
  const [named] = Object.entries(ids).filter(([, id]) => id) as [ActivityType, number][]
  return named && { type: named[0], id: named[1], ...(named[0] === '3' && { groupId: number(pinkId) }) }
}

/** The same as its order and the checkout tell it; 0 for what it isn't. */
export function activityIds([line]: Line[]) {
  const idOf = (type: ActivityType): number => (line?.activity?.type === type ? line.activity.id : 0)
  return { seckillId: idOf('1'), bargainId: idOf('2'), combinationId: idOf('3') }
}

/** Refuses what isn't sold in its activity. An order that was made in time, as its own number says, keeps price and piece. */
export function checkActivity(call: Call, member: Member, line: Line, own?: string): void {
  const { activity, productId, count } = line
  if (!activity) return
  const offer = findOffer(activity.type, activity.id)
  if (offer?.product.id !== productId || (activity.type === '2' && line.skuId !== skusOf(offer)[0]!.id)) throw new Refusal(500, '活动不存在')
  const limit = limitOf(offer)
  if (count > limit) throw new Refusal(500, `该商品每次限购${limit}${offer.product.unit}`)
  if (own) return
  if (isToCome(call, offer)) throw new Refusal(500, '活动未开始')
  if (isOver(call, offer)) throw new Refusal(500, '活动已结束')
  if (count > leftOf(call, offer, neededSku(line))) throw new Refusal(500, '活动商品已售罄')
  const reason = activity.type === '2' ? bargainObstacle(member, offer) : groupObstacle(call, member, { lines: [line] })
  if (reason) throw new Refusal(500, reason)
}
