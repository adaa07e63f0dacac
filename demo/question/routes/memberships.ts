/*
 * Lists the tiers of membership that an exam offers, takes orders for them and tells members what
 * they have and how much of it is left. An item's id goes out as `courseId` in getVip and comes
 * back as such in buyVip, which turns it into order lines and keeps the order with the member's
 * others. Nothing here marks an order as paid or adds a membership; the routes that show a
 * member's rights read them through the memberships module. The lists of tiers and benefits need
 * no sign-in, the other routes do.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { benefits } from '../../data/memberships'
import { dayText } from '../../dates'
import { number, same, text } from '../../fields'
import { newNumber } from '../../numbers'
import { findMajor, majorOfSubject } from '../../school/catalogue'
import type { Line } from '../../shop/lines'
import { freshOrder } from '../../shop/new-order'
import { lineObstacle } from '../../shop/obstacles'
import type { Order } from '../../shop/order-record'
import { ordersOf, shownOrders } from '../../shop/orders'
import { priceOf } from '../../shop/pricing'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { findTier, findTierItem, tierPicture, tiersOf, type MajorTier } from '../membership-tiers'
import { endOf, memberships, membershipsFor, ownsPackageOf, usesLeft } from '../memberships'

/** Questions to teachers, for whoever owns a package with the question: there are always some left. */
const ALWAYS = 20

/** Single subjects; anything else stands for whole exams. */
const feeTypeOf = ({ covers }: MajorTier): string => (covers === 'major' ? '1' : '0')

/**
 * The id is the place in `benefits` counted from 1, so reordering that list changes the ids.
 */
const benefitRecord = ({ code, name, subName, picture, content }: (typeof benefits)[number]) => ({
  id: benefits.findIndex((benefit) => benefit.code === code) + 1,
  code,
  name,
  subName,
  content,
  icon: picture ? `/static/images/home/${picture}.svg` : '',
})

/**
 * In `keyValues` the period comes before the name, and readers rely on that order. `benefitList`
 * follows the order of `benefits` and keeps each code that the tier has as a key, even if its
 * value is 0 or empty.
 */
const tierRecord = (tier: MajorTier) => ({
  name: tier.name,
  level: tier.level,
  icon: tierPicture(tier),
  isFree: tier.covers === 'free' ? 'Y' : 'N',
  feeType: feeTypeOf(tier),
  remark: tier.remark ?? '',
  timeAttr: tier.periods.map(([period]) => period).join(','),
  attrValue: tier.items.map(({ id, name, period, months, price, otPrice }) => ({
    courseId: id,
    courseName: `${tier.name}会员·${name}`,
    month: months,
    price,
    otPrice,
    keyValues: [{ value: period }, { value: name }],
  })),
  benefitList: benefits.filter(({ code }) => code in tier.benefits).map((benefit) => ({ ...benefitRecord(benefit), compareTips: tier.benefits[benefit.code] })),
})

/** What a member has had of a tier: subjects that end together are one membership, however often they were renewed. */
function ownRecords(member: Member, tierId: number) {
  const tier = findTier(tierId)!
  // Subjects of the exam for which this tier was never bought have no end and drop out.
  const subjects = tier.major.subjects.map((subject) => ({ ...subject, ends: endOf(member, tierId, subject.subjectId) })).filter(({ ends }) => ends)
  // Two subjects with the same end give one record with both names, joined by a comma; with
  // different ends they give two records.
  const ends = [...new Set(subjects.map((subject) => subject.ends))]
  // `status` is 0 while the end lies ahead and 1 after it. It compares the exact moment, while
  // `finishTime` shows the day alone.
  return ends.map((end) => ({
    name: tier.name,
    level: tier.level,
    icon: tierPicture(tier),
    feeType: feeTypeOf(tier),
    finishTime: dayText(new Date(end)),
    subjectNames: subjects
      .filter((subject) => subject.ends === end)
      .map(({ subjectName }) => subjectName)
      .join(','),
    majorName: tier.major.majorName,
    status: end > Date.now() ? 0 : 1,
  }))
}

/** What was asked for, at the price that the shop has for it. */
function newOrder(call: Call, member: Member, lines: Line[]): Order {
  const { userId, nickname: realName, phone: userPhone } = member
  // The price comes from `priceOf` for these lines, and no amount from the request is read. The
  // first row's pay type stands for the whole order.
  return freshOrder(member, {
    orderNo: newNumber(call),
    lines,
    couponId: 0,
    mark: '',
    payType: text(call.rows[0]?.payType),
    price: priceOf(member, { preOrderNo: '', userId, lines, cartIds: [] }, {}),
    delivery: { shippingType: 1, realName, userPhone, userAddress: '', storeId: 0 },
  })
}

/** One for the same items that waits to be paid: who tries again, perhaps another way, mustn't be asked for it twice. */
function openOrder(member: Member, lines: Line[]): Order | undefined {
  // Sorting makes the order of items irrelevant: 3, 12 and 12, 3 both become "12,3". The sort goes
  // by text, which is enough since both sides are treated alike. `map` has made a new array, so
  // the order's lines stay as they are.
  const itemsOf = (bought: Line[]): string =>
    bought
      .map(({ skuId }) => skuId)
      .sort()
      .join()
  // Paid orders are passed over, so buying the same items again later is a renewal with its own
  // order.
  return shownOrders(member).find((order) => !order.paid && itemsOf(order.lines) === itemsOf(lines))
}

/** The question bank's memberships: what they open, what there is to buy, and what a member has. */
export const routes: Routes = {
  'GET /api-pro/exam/vip/index': (call) => {
    // Several memberships can cover the subject. `vipId` is the first one's, `finishTime` the
    // latest end of them all, and a benefit that two of them bring appears once. The maximum of an
    // empty list would be -Infinity, hence the check of the length.
    const own = membershipsFor(needMember(call), number(call.data.subjectId))
    return ok({
      openVip: own.length > 0,
      vipId: own[0]?.vipId ?? null,
      finishTime: own.length ? dayText(new Date(Math.max(...own.map(({ ends }) => ends)))) : null,
      benefits: [...new Set(own.flatMap((membership) => membership.benefits))].map((code) => ({ code })),
    })
  },

  'GET /api-pro/exam/vip/getBenefitNum': (call) => {
    const member = needMember(call)
    const { code, vipId, subjectId, specialtyId } = call.data
    // Owners of a package get the fixed number here, before any uses are counted. The exam is that
    // of the subject, or `specialtyId` if the subject leads to none.
    if (same(code, 'A100') && ownsPackageOf(member, majorOfSubject(number(subjectId))?.majorId ?? specialtyId)) return ok(ALWAYS)
    // Without a subject, the first one of the membership named by `vipId` is taken; if that isn't
    // the member's, 0.
    const subject = number(subjectId) || (memberships(member).find((own) => same(own.vipId, vipId))?.subjects[0] ?? 0)
    // Uses add up over all memberships for the subject: one with 1 left and one with 20 give 21.
    return ok(membershipsFor(member, subject).reduce((sum, own) => sum + usesLeft(own, text(code)), 0))
  },

  'GET /api-pro/exam/vip/getVip': ({ data }) => {
    const major = findMajor(data.specialtyId)
    // An unknown exam gives an empty list, not a refusal.
    return ok(major ? tiersOf(major).map(tierRecord) : [])
  },

  'GET /api-pro/exam/vip/getBenefit': () => ok(benefits.map(benefitRecord)),

  'GET /api-pro/exam/vip/myVip': (call) => {
    const member = needMember(call)
    // `ownRecords` covers a whole tier at a time, so each tier must come once, or a renewed one
    // would be listed twice.
    const tiers = new Set(memberships(member).map(({ tierId }) => tierId))
    return ok([...tiers].flatMap((tierId) => ownRecords(member, tierId)))
  },

  'POST /api-pro/exam/vip/buyVip': (call) => {
    const member = needMember(call)
    // Repeated ids count once: rows with 5, 5 and 7 give two lines.
    const items = [...new Set(call.rows.map(({ courseId }) => number(courseId)))].map(findTierItem)
    const lines = items.map((item): Line => {
      // One unknown item refuses the whole request, before any order is stored.
      if (!item) throw new Refusal(500, '该会员已下架，请重新选择')
      return { productId: item.tier.id, skuId: item.id, count: 1 }
    })
    // Without this, a request with no rows would go on to an order with no lines.
    if (!lines.length) throw new Refusal(400, '参数校验失败')
    // The first obstacle stops the purchase. It is sent as a normal answer with `msg`, which
    // callers must look for before they use `data`.
    const msg = lines.map((line) => lineObstacle(call, member, line)).find(Boolean)
    if (msg) return ok({ msg })
    const order = openOrder(member, lines) ?? newOrder(call, member, lines)
    ordersOf(member).set(order.orderNo, order)
    // The pay type is the one asked for now; an order that was found again may still hold another.
    return ok({ data: { orderNo: order.orderNo, payType: text(call.rows[0]?.payType) } })
  },
}
