/*
 * Serves the pages of a member who promotes the shop: balance, promoted people and their orders,
 * rankings, the bill and withdrawals. Every route asks for a member first, also those whose answer
 * is the same for everybody. The figures are computed from the records on each call and stay in
 * cents until `toYuan` writes them into the answer. Lists that show months go through `byMonth`,
 * and only `withdraw` leads to a change.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { banks, LEAST_WITHDRAWAL, posterWords } from '../../data/promotion'
import { number, same, text } from '../../fields'
import { toCents, toYuan } from '../../money'
import { ownPicture } from '../../pictures'
import { ok, page, pageOf, Refusal, type Call, type Fields, type Routes } from '../../topic'
import { commissionBill, commissionOf, earnedSince, promotedBy, promotedOrders, standings, type Promoted } from '../promotion'
import { askWithdrawal, PAID, withdrawals } from '../withdrawals'

function personRecord({ avatar, nickname, time, orders, friends }: Promoted) {
  // A refunded order counts neither in the number of orders nor in the amount.
  const kept = orders.filter(({ refundedAt }) => !refundedAt)
  const paid = kept.reduce((sum, { paid }) => sum + paid, 0)
  return { avatar, nickname, time, childCount: friends.length, orderCount: kept.length, numberCount: toYuan(paid) }
}

const sortKeys = ['childCount', 'numberCount', 'orderCount'] as const

/** Without a key and a direction they stay as they come. */
function sorted(people: ReturnType<typeof personRecord>[], { sortKey, isAsc }: Fields) {
  // Only the names in `sortKeys` can choose a field; any other leaves `key` undefined and the
  // people in the order they came.
  const key = sortKeys.find((key) => same(key, sortKey))
  const direction = same(isAsc, 'ASC') ? 1 : same(isAsc, 'DESC') ? -1 : 0
  // Sorting works in place, which is fine as the caller passes an array fresh from `map`.
  // `numberCount` is a text, and `number` keeps '9.00' from standing above '10.00'.
  return key && direction ? people.sort((a, b) => direction * (number(a[key]) - number(b[key]))) : people
}

/** A page counts rows; each stands under its month, of which `about` may tell more. */
function byMonth<Row extends { time: string }>(call: Call, all: Row[], about: (month: string, rows: Row[]) => object) {
  // The page is cut before the rows are grouped, so `about` sees only the rows of this page. A
  // figure for the whole month has to come from the full list.
  const rows = pageOf(call, all)
  // Seven characters hold year and month, as '2024-05' from '2024-05-17 08:26'. The set keeps the
  // order in which months first appear, so the rows must come sorted by time.
  return [...new Set(rows.map(({ time }) => time.slice(0, 7)))].map((month) =>
    about(
      month,
      rows.filter(({ time }) => time.startsWith(month)),
    ),
  )
}

const DAYS = { week: 7, month: 30 }
/**
 * Anything but 'month' means the week, also a missing type.
 */
const daysAsked = ({ data }: Call): number => (same(data.type, 'month') ? DAYS.month : DAYS.week)

/**
 * Who earned nothing isn't ranked at all, and the member's own place relies on that to come out as
 * 0.
 */
const commissionRanking = (call: Call, member: Member) =>
  standings(call, member, daysAsked(call))
    .filter(({ earned }) => earned > 0)
    .sort((a, b) => b.earned - a.earned)

/** How each way to be paid is named, and what it needs. */
const channels: Record<string, (data: Fields) => string> = {
  // An empty text means that something is missing. The bank must also be one that `extractBank`
  // offers.
  bank: ({ name, cardum, bankName }) => (text(name) && text(cardum) && banks.includes(text(bankName)) ? `${text(bankName)} ${text(cardum)} ${text(name)}` : ''),
  weixin: ({ wechat }) => text(wechat) && `微信 ${text(wechat)}`,
  alipay: ({ alipayCode }) => text(alipayCode) && `支付宝 ${text(alipayCode)}`,
}

/**
 * Each check throws, so `askWithdrawal` is reached only when account, picture and amount have all
 * passed.
 */
function withdraw(call: Call, member: Member): void {
  const { data } = call
  const type = text(data.extractType)
  // The type comes from the request, so only own keys count. 'constructor' would otherwise find an
  // inherited function and pass as a way to be paid.
  const account = Object.hasOwn(channels, type) && channels[type]!(data)
  if (!account) throw new Refusal(500, '请填写收款账号')
  if (text(data.qrcodeUrl) && !ownPicture(text(data.qrcodeUrl))) throw new Refusal(500, '请重新上传收款码')
  // At most two decimals and no sign: '60.5' becomes 6050, while '60.001' and '-60' become 0 and
  // are refused as too little.
  const amount = /^\d*(\.\d{0,2})?$/.test(text(data.money)) ? toCents(data.money) : 0
  if (amount < toCents(LEAST_WITHDRAWAL)) throw new Refusal(500, `提现金额不能低于${LEAST_WITHDRAWAL}`)
  // Both sides are in cents. The whole balance may be withdrawn, but not a cent more.
  if (amount > commissionOf(call, member)) throw new Refusal(500, '可提现佣金不足')
  askWithdrawal(member, amount, account)
}

/** What members earn by bringing others, and how it is paid out. */
export const routes: Routes = {
  'GET /api-shop/front/user/getSpreadInfo': (call) => {
    const member = needMember(call)
    // Open and refused withdrawals are left out. With nothing paid out, `extractCount` below stays
    // the number 0 instead of becoming a text.
    const paid = withdrawals(member)
      .filter(({ status }) => status === PAID)
      .reduce((sum, { amount }) => sum + amount, 0)
    return ok({
      commissionCount: toYuan(commissionOf(call, member)),
      lastDayCount: (earnedSince(call, member, 1) - earnedSince(call, member, 0)) / 100,
      extractCount: paid && toYuan(paid),
    })
  },

  'GET /api-shop/front/user/spreadBanner': (call) => {
    needMember(call)
    // The words themselves aren't sent. Their position names the picture, so there must be a
    // poster for each index.
    return ok(
      pageOf(
        call,
        posterWords.map((_, index) => ({ pic: `${call.origin}/static/promoter-posters/${index}.svg` })),
      ),
    )
  },

  'GET /api-shop/front/user/spreadPeoCount': (call) => {
    const friends = promotedBy(call, needMember(call))
    // Promotion counts two levels: the member's own friends and the friends of those.
    const totalLevel = friends.flatMap(({ friends }) => friends).length
    return ok({ count: friends.length + totalLevel, total: friends.length, totalLevel })
  },

  'GET /api-shop/front/user/spreadPeople': (call) => {
    const friends = promotedBy(call, needMember(call))
    // Grade 1 asks for the second level, anything else for the first.
    const asked = same(call.data.grade, 1) ? friends.flatMap(({ friends }) => friends) : friends
    // An empty keyword is part of every name, so it finds everybody.
    const found = asked.filter(({ nickname }) => nickname.includes(text(call.data.keyword)))
    return page(call, sorted(found.map(personRecord), call.data))
  },

  'GET /api-shop/front/user/spreadOrder': (call) => {
    const orders = promotedOrders(call, needMember(call))
    // `count` is taken from all orders and `child` from the page. A month of 25 orders says 25 on
    // both pages, though 20 stand on one and 5 on the other.
    const list = byMonth(call, orders, (month, rows) => ({
      time: month,
      count: orders.filter(({ time }) => time.startsWith(month)).length,
      child: rows.map(({ avatar, nickname, orderNo, time, commission }) => ({ avatar, nickname, time, orderId: orderNo, number: toYuan(commission) })),
    }))
    return ok({ list, count: orders.length })
  },

  'GET /api-shop/front/user/getRankList': (call) => {
    const ranking = standings(call, needMember(call), daysAsked(call))
      .filter(({ spreadCount }) => spreadCount)
      .sort((a, b) => b.spreadCount - a.spreadCount)
    return ok(pageOf(call, ranking).map(({ uid, avatar, nickname, spreadCount }) => ({ uid, avatar, nickname, spreadCount })))
  },

  'GET /api-shop/front/user/getBrokerageRank': (call) =>
    ok(pageOf(call, commissionRanking(call, needMember(call))).map(({ avatar, nickname, earned }) => ({ avatar, nickname, brokeragePrice: toYuan(earned) }))),

  'GET /api-shop/front/user/brokerageRankNumber': (call) => {
    const member = needMember(call)
    // `findIndex` gives -1 for a member who isn't ranked, so adding 1 makes 0 of that and 1 of the
    // first place.
    return ok(commissionRanking(call, member).findIndex(({ uid }) => uid === member.userId) + 1)
  },

  'GET /api-shop/front/user/getCommissionInfo': (call) => {
    const bill = commissionBill(call, needMember(call))
    // The sign moves into the type: an amount of -6000 is shown as type 2 with the price '60.00'.
    const list = byMonth(call, bill, (date, rows) => ({
      date,
      list: rows.map(({ title, time, amount }) => ({ title, updateTime: time, type: amount > 0 ? 1 : 2, price: toYuan(Math.abs(amount)) })),
    }))
    return ok({ list, total: bill.length })
  },

  'GET /api-shop/front/user/getRecordApi': (call) => {
    // `toReversed` returns a copy, so the order of the withdrawals themselves isn't touched.
    const asked = withdrawals(needMember(call)).toReversed()
    const list = byMonth(call, asked, (date, rows) => ({
      date,
      list: rows.map(({ status, time, amount }) => ({ status, createTime: time, extractPrice: toYuan(amount) })),
    }))
    return ok({ list, total: asked.length })
  },

  'GET /api-shop/front/user/extractBank': (call) => {
    needMember(call)
    return ok(banks)
  },

  'GET /api-shop/front/user/extractUser': (call) => {
    needMember(call)
    return ok({ minPrice: LEAST_WITHDRAWAL })
  },

  'POST /api-shop/front/user/extractCash': (call) => {
    withdraw(call, needMember(call))
    return ok()
  },
}
