/*
 * Lets whoever sits at the demo desk play a learner's schoolmates: they cut prices, join or open
 * groups, and end activities early. The lists and forms post an id or an activity's key, and the
 * handlers look the thing up again from that, so an outdated page meets a refusal where a bargain
 * has closed since. Cutting and buying both add a new member for each schoolmate, then use the
 * shop's own functions, and each handler that succeeds leads back to the desk. The links are a
 * separate list of app pages, opened for the first school.
 */
import { addMember, members, type Member } from '../../account/members'
import { activityNames } from '../../data/activities'
import { nameAt } from '../../data/nicknames'
import { schools } from '../../data/schools'
import { escapeHtml, number } from '../../fields'
import { toYuan } from '../../money'
import { newNumber } from '../../numbers'
import { endingOf, endings, isOver, isToCome, leftOf, offers, skusOf, type Offer } from '../../shop/activities'
import { checkActivity } from '../../shop/activity-lines'
import { allBargains, cutPrice, surplusOf, type Bargain } from '../../shop/bargains'
import { endGroup, findGroup, groupsOf, type Group } from '../../shop/groups'
import { freshOrder } from '../../shop/new-order'
import { neededOffer } from '../../shop/offer-records'
import { ordersOf } from '../../shop/orders'
import { priceOf } from '../../shop/pricing'
import { takeNotice } from '../../shop/settling'
import { Refusal, type Call, type Routes } from '../../topic'
import { deskEntry, fold, toDesk } from '../parts'

const SHOWN = 10

const isOpen = (call: Call, offer: Offer): boolean => !isToCome(call, offer) && !isOver(call, offer)

/**
 * Takes the first entry as the latest cut. Without cuts it gives '', which the descending sort
 * puts last.
 */
const lastCut = ({ cuts: [last] }: Bargain): string => last?.time ?? ''

/** Those that were cut last come first. */
const openBargains = (call: Call): Bargain[] =>
  allBargains(call)
    .filter((bargain) => !bargain.cancelled && surplusOf(bargain))
    .sort((a, b) => lastCut(b).localeCompare(lastCut(a)))

const runningGroups = (call: Call): Group[] => groupsOf(call).filter(({ state }) => state === 'running')

/** One of the activities, and what becomes of it. */
function choice(call: Call, action: string, label: string, fits: (offer: Offer) => boolean): string {
  // An activity that is still to come or already over is left out, whatever `fits` says.
  const options = offers
    .filter((offer) => fits(offer) && isOpen(call, offer))
    .map((offer) => {
      const { type, id, product } = offer
      // The value is posted as `activity`, and `neededActivity` splits it again at the hyphen.
      return `<option value="${endingOf(offer)}">${activityNames[type]}：${escapeHtml(product.name)}（${id}）</option>`
    })
  return `<form method="post" action="/demo/activities/${action}"><select name="activity" aria-label="活动">${options.join('')}</select> <button>${label}</button></form>`
}

/** What learners have begun, for schoolmates to take part in. */
export function activityDesk(call: Call): Record<string, string[]> {
  // Throws if the user isn't among the members; an empty nickname falls back to the user's number.
  const nameOf = (userId: number): string => members(call).get(userId)!.nickname || String(userId)
  const bargains = openBargains(call)
    .slice(0, SHOWN)
    .map((bargain) => {
      // Type '2' stands with a bargain's id here. The nickname goes into HTML, so the finished
      // sentence is escaped as a whole.
      const words = `${nameOf(bargain.userId)}，${neededOffer('2', bargain.bargainId).product.name}，还差￥${toYuan(surplusOf(bargain))}`
      return deskEntry('/demo/activities/cut', { id: bargain.id }, escapeHtml(words), 'cuts', { 1: '同学砍一刀', 9: '砍到最低价' })
    })
  const groups = runningGroups(call).map(({ id, offer, places, missing }) => {
    const words = `${places[0]!.nickname}，${offer.product.name}，还差${missing}人`
    return deskEntry('/demo/activities/group', { id }, escapeHtml(words), 'what', { join: '同学参团', end: '结束拼团' })
  })
  return { 进行中的砍价: bargains, 进行中的拼团: groups }
}

/**
 * Only type '3' can be opened by a schoolmate, while an activity of whatever type can be ended.
 */
export const activityForms = (call: Call): string => `${fold(
  '同学开团',
  choice(call, 'open', '同学开团', ({ type }) => type === '3'),
)}
${fold(
  '提前结束活动',
  choice(call, 'end', '结束', () => true),
)}`

/** What schools send to their learners. */
export function activityLinks(call: Call): string[] {
  // The cast promises at least one school; with an empty list this line would throw.
  const [{ id: orgDeptId }] = schools as [(typeof schools)[0]]
  // `query` has to end with '&', because `orgDeptId` follows directly: 'type=2&id=5&' gives
  // '?type=2&id=5&orgDeptId=…'.
  const link = (page: string, label: string, query = ''): string =>
    `<li><a href="/mobile/packages/shop/pages/${page}?${query}orgDeptId=${orgDeptId}">${escapeHtml(label)}</a></li>`
  return [
    link('goods_cate/components/default_cate', '商品分类一'),
    link('goods_cate/components/fresh', '商品分类三'),
    link('goods_cate/components/contracted', '商品分类四'),
    link('news_list/index', '商城资讯'),
    link('index/components/goodsRank', '商品排行榜'),
    link('index/components/promotion', '商品推荐'),
    link('index/components/a_seckill', '正在秒杀'),
    link('index/components/b_combination', '正在拼团'),
    link('activity/goods_seckill/index', '限时秒杀'),
    link('activity/goods_bargain/index', '砍价列表'),
    link('activity/goods_combination/index', '拼团列表'),
    ...runningGroups(call)
      .slice(0, 3)
      .map(({ id, places }) => link('activity/poster-poster/index', `${places[0]!.nickname}的拼团海报`, `type=2&id=${id}&`)),
  ]
}

function newSchoolmate(call: Call, orgDeptId: number): Member {
  // The size is read before the member is added, so with 12 members the new one gets `nameAt(12)`,
  // and the next one `nameAt(13)`.
  const all = members(call)
  return addMember(all, { orgDeptId, nickname: nameAt(all.size) })
}

/** Buys in a group, or opens one, and has paid. */
function buyTogether(call: Call, offer: Offer, groupId = 0): void {
  const member = newSchoolmate(call, schools[0]!.id)
  // The first variant with something left; if none has, the first of all, which then still has to
  // pass `checkActivity`.
  const sku = skusOf(offer).find((sku) => leftOf(call, offer, sku)) ?? skusOf(offer)[0]!
  const lines = [{ productId: offer.product.id, skuId: sku.id, count: 1, activity: { type: offer.type, id: offer.id, groupId } }]
  // Its result isn't used, so it can object only by throwing. It therefore comes before the order
  // is stored.
  checkActivity(call, member, lines[0]!)
  const orderNo = newNumber(call)
  const price = priceOf(member, { preOrderNo: '', userId: member.userId, lines, cartIds: [] }, {})
  const delivery = { shippingType: 1, realName: member.nickname, userPhone: '', userAddress: '', storeId: 0 }
  // The order must be stored before the notice below, which names it by its number alone.
  ordersOf(member).set(orderNo, freshOrder(member, { orderNo, lines, price, delivery, couponId: 0, mark: '', payType: 'weixin' }))
  takeNotice(call, { orderNo, payType: 'weixin', amount: price.due })
}

function neededActivity({ data }: Call): Offer {
  // '1-7' gives type '1' and id '7'. A type other than '1' or '2', or a missing value, is read as
  // '3'.
  const [type, id] = String(data.activity).split('-')
  return neededOffer(type === '1' || type === '2' ? type : '3', id)
}

export const routes: Routes = {
  'POST /demo/activities/cut': (call) => {
    // Searches all open bargains, not just the ten on show, so a button still works after others
    // have moved ahead.
    const bargain = openBargains(call).find(({ id }) => id === number(call.data.id))
    if (!bargain) throw new Refusal(404, '没有这样的砍价', 404)
    // What is left is checked before each cut: with 9 asked for and the lowest price reached after
    // 4, only four schoolmates are added. A missing number reads as 0 and cuts nothing.
    for (let cuts = number(call.data.cuts); cuts > 0 && surplusOf(bargain); cuts--) cutPrice(call, newSchoolmate(call, schools[0]!.id), bargain)
    return toDesk()
  },

  'POST /demo/activities/group': (call) => {
    const group = findGroup(call, number(call.data.id))
    if (!group) throw new Refusal(404, '没有这样的拼团', 404)
    // Whatever isn't 'end' counts as joining.
    if (call.data.what === 'end') endGroup(call, group.id)
    else buyTogether(call, group.offer, group.id)
    return toDesk()
  },

  'POST /demo/activities/open': (call) => {
    buyTogether(call, neededActivity(call))
    return toDesk()
  },

  'POST /demo/activities/end': (call) => {
    // Stored under the same key that the form's options carry; ending it again replaces the time.
    endings(call).set(endingOf(neededActivity(call)), Date.now())
    return toDesk()
  },
}
