/*
 * Answers for buying together: what is on offer, which groups are running or full, and how a
 * member stands in one group. Offers are those listed under '3', shown as rows by `rowOf`; a group
 * is found by its id and leads back to its offer. Only the last route changes something, by giving
 * back the member's order.
 */
import { needMember } from '../../account/access'
import { BANNER_BOOK } from '../../data/products'
import { number } from '../../fields'
import { ok, page, Refusal, type Call, type Routes } from '../../topic'
import { isOver, limitOf, peopleIn, priceIn, quotaLeft, type Offer } from '../activities'
import { findGroup, groupsOf, placeOf, type Group } from '../groups'
import { neededOffer, offerDetail, offersAt, openOffersAt } from '../offer-records'
import { giveBack } from '../orders'

const rowOf = (call: Call, offer: Offer) => ({
  id: offer.id,
  image: offer.product.image,
  title: offer.product.name,
  otPrice: offer.product.price,
  price: priceIn(offer, offer.product),
  stock: quotaLeft(call, offer),
  people: peopleIn(offer),
})

/** Also what is sold out today. */
const runningAt = (call: Call): Offer[] => offersAt(call, '3').filter((offer) => !isOver(call, offer))

function neededGroup(call: Call): Group {
  // Here `id` is a group's, whereas getCombinationDetail takes an offer's.
  const group = findGroup(call, number(call.data.id))
  if (!group) throw new Refusal(500, '拼团不存在')
  return group
}

/** Who has bought together so far, some of them with their pictures. */
const joined = {
  avatarList: Array.from({ length: 7 }, (_, index) => `/static/images/avatars/${(index % 6) + 1}.svg`),
  totalPeople: 1286,
}

/**
 * A group's state is told as a number in `pinkBool`, so a new state needs an entry here.
 */
const states = { full: 1, running: 0, failed: -1 }

/** What is cheaper for those who buy together. */
export const routes: Routes = {
  'GET /api-shop/front/activity/combinationHeaderApi': () =>
    ok({
      ...joined,
      bannerList: [{ image: '/static/images/banners/7.svg', value: `/packages/shop/pages/goods_details/index?id=${BANNER_BOOK}` }],
    }),

  'GET /api-shop/front/activity/getCombinationIndexApi': (call) =>
    ok({ ...joined, avatarList: joined.avatarList.slice(0, 3), productList: openOffersAt(call, '3', 3).map((offer) => rowOf(call, offer)) }),

  'GET /api-shop/front/activity/getCombinationList': (call) =>
    page(
      call,
      runningAt(call).map((offer) => rowOf(call, offer)),
    ),

  'GET /api-shop/front/activity/getCombinationMore': (call) => {
    // If no such group is found, `offer` is undefined, no id equals it, and the list leaves
    // nothing out.
    const offer = findGroup(call, number(call.data.comId))?.offer
    return page(
      call,
      runningAt(call)
        .filter(({ id }) => id !== offer?.id)
        .map((other) => rowOf(call, other)),
    )
  },

  'GET /api-shop/front/activity/getCombinationDetail': (call) => {
    const offer = neededOffer('3', call.data.id)
    // `info` gets a place of its own in the answer, with the group's size and the limit added; the
    // rest is spread at the top level.
    const { info, ...choice } = offerDetail(call, offer)
    const groups = groupsOf(call, ({ id }) => id === offer.id)
    // Feeds both the names and the sum. The sum counts places, not groups: two full groups of
    // three give 6.
    const full = groups.filter(({ state }) => state === 'full')
    return ok({
      storeCombination: { ...info, people: peopleIn(offer), onceNum: limitOf(offer) },
      masterStatus: info.stock ? 'normal' : 'soldOut',
      pinkList: groups
        .filter(({ state }) => state === 'running')
        .map(({ id, places: [leader], missing, stopTime }) => ({
          id,
          stopTime,
          avatar: leader!.avatar,
          nickname: leader!.nickname,
          count: missing,
        })),
      pinkOkList: full.flatMap(({ places }) => places).map(({ nickname }) => ({ nickname })),
      pinkOkSum: full.reduce((sum, { places }) => sum + places.length, 0),
      ...choice,
    })
  },

  'GET /api-shop/front/activity/getCombinationPink': (call) => {
    const member = needMember(call)
    const group = neededGroup(call)
    // The first place is the leader's, who is shown in `pinkT` and so isn't repeated in `pinkAll`.
    const {
      offer,
      places: [leader, ...others],
      missing,
      stopTime,
      state,
    } = group
    // Undefined for a member who only looks at the group: `userBool` is then 0 and the order
    // number empty.
    const place = placeOf(group, member)
    const { info, productAttr, productValue } = offerDetail(call, offer)
    const limit = limitOf(offer)
    // The values of an attribute come as one text and leave as a list, so 'a,b' becomes two
    // entries. The detail route passes them on as one text.
    return ok({
      storeCombination: {
        ...info,
        productValue,
        title: info.storeName,
        people: peopleIn(offer),
        onceNum: limit,
        num: limit,
        totalNum: limit,
        productAttr: productAttr.map((attr) => ({ ...attr, attrValues: attr.attrValues.split(',') })),
      },
      pinkT: { avatar: leader?.avatar ?? '', stopTime },
      pinkAll: others.map(({ avatar }) => ({ avatar })),
      count: missing,
      pinkBool: states[state],
      userBool: place ? 1 : 0,
      isOk: 0,
      currentPinkOrder: place?.order?.orderNo ?? '',
      userInfo: { nickname: member.nickname },
    })
  },

  // Gives up the member's own place; asked again, it has been done.
  'POST /api-shop/front/activity/postCombinationRemove': (call) => {
    const member = needMember(call)
    const group = neededGroup(call)
    // Without an order both steps below are skipped, and the answer is the same as for a place
    // given up just now.
    const order = placeOf(group, member)?.order
    // Checked before anything is given back, so that an order in a full or failed group stays
    // untouched.
    if (order && group.state !== 'running') throw new Refusal(500, '该团已结束，不能取消')
    if (order) giveBack(call, order, '已退出拼团')
    return { ...ok(), msg: '已退出拼团，款项已退回' }
  },
}
