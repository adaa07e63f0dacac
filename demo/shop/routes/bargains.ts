/*
 * Lets members start bargains, have friends cut the price, and list or cancel their own. A call
 * names an offer and, when it is about a friend, that friend's bargain; `starterOf` and
 * `neededBargain` turn these into the record to show or cut. Amounts are computed as numbers and
 * become yuan texts in the answers. The record stays the same object from start to order, so a
 * cancellation is a mark on it and not a removal.
 */
import { needMember } from '../../account/access'
import { members, type Member } from '../../account/members'
import { standing } from '../../account/routes/account'
import { nameAt } from '../../data/nicknames'
import { number } from '../../fields'
import { toYuan } from '../../money'
import { ok, page, Refusal, type Call, type Routes } from '../../topic'
import { HELPED, priceIn, skusOf, soldIn, timesOf, unsoldIn, type Offer } from '../activities'
import { allBargains, bargainOf, bargainsOf, cutOff, cutPrice, orderOf, startBargain, statusFor, surplusOf, type Bargain } from '../bargains'
import { neededOffer, offerDetail, offersAt, openOffersAt } from '../offer-records'

/**
 * The share of the possible reduction that is reached: 300 off with 700 still to go gives 30.
 */
const percentOf = (bargain: Bargain): number => Math.round((cutOff(bargain) / (cutOff(bargain) + surplusOf(bargain))) * 100)

/** Whose bargain a call is about: named by its record or by its starter, else the caller's own. */
function starterOf(call: Call, member: Member): Member {
  const { bargainUserId, bargainUserUid } = call.data
  // `bargainUserId` is the id of a bargain, while `bargainUserUid` is that of a member. A 0 or a
  // missing id looks up nothing.
  const record = number(bargainUserId) ? allBargains(call).find(({ id }) => id === number(bargainUserId)) : undefined
  // The record's starter goes first, then the named member, and the caller last.
  const starter = members(call).get(record?.userId ?? (number(bargainUserUid) || member.userId))
  // A record id that finds nothing must be refused here, or the call would silently turn to
  // another bargain, such as the caller's own.
  if (!starter || (number(bargainUserId) && !record)) throw new Refusal(500, '砍价不存在')
  return starter
}

function neededBargain(starter: Member, offer: Offer): Bargain {
  const bargain = bargainOf(starter, offer)
  if (!bargain) throw new Refusal(500, '好友还没有发起砍价')
  return bargain
}

/**
 * Builds what the bargain page shows, both for the starter and for a friend who follows a link.
 */
function recordFor(call: Call, member: Member) {
  const offer = neededOffer('2', call.data.bargainId)
  const starter = starterOf(call, member)
  // A member may look at an offer before starting, so their own bargain can be missing; a friend's
  // has to exist.
  const bargain = starter === member ? bargainOf(starter, offer) : neededBargain(starter, offer)
  // The starter still gets to see a bargain that they cancelled themselves.
  if (bargain?.cancelled && starter !== member) throw new Refusal(500, '好友已取消该砍价')
  // Stands in for a bargain not yet started: id 0 and no cuts, so that the sums below work without
  // a special case.
  const shown = bargain ?? { id: 0, userId: member.userId, bargainId: offer.id, cuts: [], cancelled: false }
  return {
    bargainStatus: statusFor(call, member, starter, offer, number(call.data.bargainUserId) > 0),
    storeBargainUserId: shown.id,
    alreadyPrice: toYuan(cutOff(shown)),
    surplusPrice: toYuan(surplusOf(shown)),
    bargainPercent: percentOf(shown),
    userHelpList: shown.cuts.map(({ avatar, nickname, time, amount }) => ({ avatar, nickname, addTimeStr: time, price: toYuan(amount) })),
  }
}

/** What can be bargained for. */
const itemRow = (call: Call, offer: Offer) => ({
  id: offer.id,
  image: offer.product.image,
  title: offer.product.name,
  quota: unsoldIn(call, offer),
  stopTime: timesOf(call, offer).end,
  minPrice: priceIn(offer, skusOf(offer)[0]!),
})

/** One of a member's own, with its order where there is one. */
function rowOf(call: Call, member: Member, bargain: Bargain) {
  const offer = neededOffer('2', bargain.bargainId)
  const { image, name } = offer.product
  // Without an order both its number and its price are empty texts, not zeros.
  const order = orderOf(member, bargain)
  return {
    id: offer.id,
    image,
    title: name,
    bargainUserId: bargain.id,
    stopTime: timesOf(call, offer).end,
    minPrice: priceIn(offer, skusOf(offer)[0]!),
    orderId: order?.orderNo ?? '',
    payPrice: order ? toYuan(order.price.due) : '',
  }
}

/** What friends make cheaper. */
export const routes: Routes = {
  'GET /api-shop/front/activity/bargainHeaderApi': (call) => {
    const all = offersAt(call, '2')
    // Made up from the first eight offers, so there are never more winners than offers. Six
    // avatars take turns: index 6 gets 1.svg again.
    const winners = all.slice(0, 8).map(({ product }, index) => ({
      avatar: `/static/images/avatars/${(index % 6) + 1}.svg`,
      nickName: nameAt(index * 7),
      title: product.name,
    }))
    // Each offer adds the constant `HELPED` to what was really sold, the same sum that the detail
    // shows as `sales`.
    return ok({ bargainTotal: all.reduce((sum, offer) => sum + HELPED + soldIn(call, offer), 0), bargainSuccessList: winners })
  },

  'GET /api-shop/front/activity/getBargainList': (call) =>
    page(
      call,
      offersAt(call, '2').map((offer) => itemRow(call, offer)),
    ),

  'GET /api-shop/front/activity/getBargainIndexApi': (call) => ok({ productList: openOffersAt(call, '2', 3).map((offer) => itemRow(call, offer)) }),

  'GET /api-shop/front/activity/getBargainDetail': (call) => {
    const offer = neededOffer('2', call.data.id)
    const { info } = offerDetail(call, offer)
    // The offer is priced by its first SKU, here as in the lists.
    const [sku] = skusOf(offer)
    return ok({
      bargainInfo: {
        id: offer.id,
        productId: info.productId,
        image: info.image,
        unitName: info.unitName,
        content: info.content,
        quota: info.quota,
        title: info.storeName,
        attrValueId: sku!.id,
        price: sku!.price,
        minPrice: priceIn(offer, sku!),
        stopTime: timesOf(call, offer).end,
        sales: HELPED + soldIn(call, offer),
      },
    })
  },

  'GET /api-shop/front/activity/getBargainUser': (call) => ok({ bargainUserInfo: recordFor(call, needMember(call)) }),

  'POST /api-shop/front/activity/postBargainStart': (call) => {
    const member = needMember(call)
    const offer = neededOffer('2', call.data.id)
    // Comes before the start, so no bargain is begun for a member who doesn't follow. It is a
    // normal answer with its own code, not a thrown refusal.
    if (offer.forFollowers && !standing(member).subscribe) return { code: 'subscribe', msg: '关注公众号后才能参与该砍价' }
    return ok({ storeBargainUserId: startBargain(call, member, offer).id })
  },

  'POST /api-shop/front/activity/postBargainHelp': (call) => {
    const member = needMember(call)
    // Where the call names nobody, this is the caller's own bargain. It must have been started, or
    // there is nothing to cut.
    const bargain = neededBargain(starterOf(call, member), neededOffer('2', call.data.bargainId))
    // The answer is the amount of this one cut, not the new price.
    return ok({ bargainPrice: toYuan(cutPrice(call, member, bargain).amount) })
  },

  'GET /api-shop/front/activity/getBargainUserList': (call) => {
    const member = needMember(call)
    return page(
      call,
      bargainsOf(member).map((bargain) => rowOf(call, member, bargain)),
    )
  },

  'POST /api-shop/front/activity/getBargainUserCancel': (call) => {
    const member = needMember(call)
    // Takes the caller and ignores any starter in the call, so a friend's bargain can't be
    // cancelled.
    const bargain = neededBargain(member, neededOffer('2', call.data.bargainId))
    // An order already relies on the bargain's price, so from then on it has to stay.
    if (orderOf(member, bargain)) throw new Refusal(500, '该砍价已下单，不能取消')
    bargain.cancelled = true
    return { ...ok(), msg: '取消成功' }
  },
}
