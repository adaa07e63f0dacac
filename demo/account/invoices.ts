/*
 * Keeps each member's applications for invoices, as one history for each order, and leads them
 * from asked to issued to sent, or to cancelled. The last entry of a history is the one that
 * counts; a new one is added only when there is none or the last is cancelled. Members act through
 * an order that `neededOrder` finds among their own, while the office takes what `openInvoices`
 * lists and passes it to `goOnWith`. Both sides change the same remembered objects in place, so a
 * step by one shows at once to the other.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Person } from '../data/members'
import { dateTimeText, daysFromNow } from '../dates'
import { number, text } from '../fields'
import { toYuan } from '../money'
import { formerOrders } from '../shop/former-orders'
import type { Order } from '../shop/order-record'
import { boughtOrders, coursesOf } from '../shop/orders'
import { oneOf, Refusal, type Call } from '../topic'
import { members, rememberOfMember, type Member } from './members'

/** What members ask for to show to their employers. */

const NONE = 0
/**
 * An application starts here. From here it can be issued or cancelled; once issued, cancelling is
 * refused and only sending is left.
 */
const ASKED = 1
const ISSUED = 2
const SENT = 3
const CANCELLED = 4

/**
 * Value of `openType` for an invoice to a person; 2, the other value that `wishIn` accepts, is for
 * a company.
 */
const PERSON = 1
export const BY_MAIL = 1

interface Application {
  /**
   * Needs to differ only within the history of one order, as `cancelApplication` searches just
   * that one. Entries from before the start use their status as id, later ones the time in
   * milliseconds.
   */
  id: number
  /** What the member has written. */
  wish: ReturnType<typeof wishIn>
  applyStatus: number
  createTime: string
  invoiceTime?: string
  sendTime?: string
  expressCompany?: string
  expressNum?: string
}

const TO_COMPANY = { invoiceType: 2, openType: 2, name: '', companyName: '湖南远望建设有限公司', companyNumber: '91430100MA4L1ABC2X' }

/** One that was there before the school started, some days after its order. */
function formerly({ nickname = '', phone = '' }: Partial<Person>, applyStatus: number): Application {
  // Counts back from today, so the steps keep their order whenever the demo starts: asked 6 days
  // ago, issued 4, sent 3.
  const time = (ago: number): string => dateTimeText(daysFromNow(-ago, '10:05'))
  const heading = applyStatus === SENT ? TO_COMPANY : { invoiceType: 1, openType: PERSON, name: nickname, companyName: '', companyNumber: '' }
  return {
    id: applyStatus,
    applyStatus,
    createTime: time(6),
    wish: { ...heading, details: 1, sendType: BY_MAIL, addressee: nickname, consigneeAddress: '湖南省长沙市岳麓区阜埠河路21号', phone },
    ...((applyStatus === ISSUED || applyStatus === SENT) && { invoiceTime: time(4) }),
    ...(applyStatus === SENT && { sendTime: time(3), expressCompany: '顺丰速运', expressNum: 'SF1362200458' }),
  }
}

/** By the number of the order, the newest last. */
const applications = rememberOfMember('invoices', (person, userId) => {
  const orders = [...formerOrders(person, userId).values()]
  // Each course under `invoices` of a person must be in one of their former orders, or building
  // the map throws.
  const orderNoOf = (courseId: number): string => orders.find((order) => coursesOf(order).includes(courseId))!.orderNo
  return new Map((person.invoices ?? []).map(({ courseId, applyStatus }) => [orderNoOf(courseId), [formerly(person, applyStatus)]]))
})

/** Courses that cost something, the newest first. */
const invoicedOrders = (member: Member): Order[] =>
  boughtOrders(member)
    .filter((order) => order.price.due > 0 && coursesOf(order).length)
    .sort((a, b) => b.id - a.id)

/**
 * Gives the stored array itself, so that what callers push into it is kept. The first look at an
 * order stores an empty history, which adds no entry to `invoicesOf` or `openInvoices`.
 */
const historyOf = (member: Member, { orderNo }: Order): Application[] => {
  const own = applications(member)
  if (!own.has(orderNo)) own.set(orderNo, [])
  return own.get(orderNo)!
}

/**
 * One row for each order that can have an invoice, also where nobody has asked for one yet.
 */
export function invoiceRows(member: Member) {
  return invoicedOrders(member).map((order) => {
    // Without an application there is no `wish` either, and spreading undefined adds nothing: the
    // row then holds `applyStatus` 0 and the fields of the order.
    const { wish, ...application } = historyOf(member, order).at(-1) ?? { applyStatus: NONE }
    // The application has an `id` and a `createTime` too, so those of the order get names of their
    // own.
    const { id: orderId, orderNo, createTime: orderCreateTime } = order
    return { ...wish, ...application, orderId, orderNo, orderCreateTime, orderMoney: toYuan(order.price.due) }
  })
}

/**
 * Searches only orders with a price above zero and at least one course, so the id of a free order
 * isn't found here, even if it is the member's own.
 */
const neededOrder = (member: Member, orderId: unknown): Order => oneOf(invoicedOrders(member), orderId, '订单不存在')

/**
 * Reads the form into a wish with fixed fields. Those that don't fit the chosen kinds become
 * empty, so that two forms with the same meaning compare as equal in `applyForInvoice`.
 */
function wishIn({ data }: Call) {
  // The form may still hold what was typed before another kind was chosen.
  const written = (name: string, isAsked: boolean): string => (isAsked ? text(data[name]).trim() : '')
  const [invoiceType, openType, details, sendType] = ['invoiceType', 'openType', 'details', 'sendType'].map((name) => number(data[name]))
  const [isOfPerson, isMailed] = [openType === PERSON, sendType === BY_MAIL]
  const wish = {
    invoiceType: invoiceType!,
    openType: openType!,
    details: details!,
    sendType: sendType!,
    name: written('name', isOfPerson),
    companyName: written('companyName', !isOfPerson),
    companyNumber: written('companyNumber', !isOfPerson),
    addressee: written('addressee', isMailed),
    consigneeAddress: written('consigneeAddress', isMailed),
    phone: written('phone', isMailed),
  }
  const heading = isOfPerson ? [wish.name] : [wish.companyName, wish.companyNumber]
  const mailing = isMailed ? [wish.addressee, wish.consigneeAddress, wish.phone] : []
  // Only fields that the choice needs must be filled in. With `openType` 2 and `sendType` 2, for
  // example, the company's name and number are checked, but no address.
  if (![invoiceType, openType, sendType].every((code) => code === 1 || code === 2) || details !== 1 || [...heading, ...mailing].includes('')) {
    throw new Refusal(500, '请把开票信息填写完整')
  }
  return wish
}

/** One at a time for an order. */
export function applyForInvoice(member: Member, call: Call): void {
  // The order is looked up before the form is read, so a wrong order is refused whatever the form
  // holds.
  const history = historyOf(member, neededOrder(member, call.data.orderId))
  const wish = wishIn(call)
  const last = history.at(-1)
  // The same wish sent again passes without a second entry, as its answer may have been lost. A
  // different one is refused until the last is cancelled.
  if (!last || last.applyStatus === CANCELLED) {
    history.push({ id: Date.now(), wish, applyStatus: ASKED, createTime: dateTimeText(new Date()) })
  } else if (!isDeepStrictEqual(last.wish, wish)) throw new Refusal(500, '该订单已申请过发票')
}

export function cancelApplication(member: Member, { data }: Call): void {
  const application = oneOf(historyOf(member, neededOrder(member, data.orderId)), data.id, '没有这份申请')
  // Cancelling one that is already cancelled passes and changes nothing.
  if (application.applyStatus === ISSUED || application.applyStatus === SENT) throw new Refusal(500, '发票已开具，不能取消')
  application.applyStatus = CANCELLED
}

/** All that the member has asked for, each with the number of its order. */
export const invoicesOf = (member: Member) =>
  [...applications(member)].flatMap(([orderNo, history]) => history.map((application) => ({ orderNo, ...application })))

/** What the office still has to issue, or to mail. */
export const openInvoices = (call: Pick<Call, 'memory'>) =>
  [...members(call).values()].flatMap((member) =>
    [...applications(member)].flatMap(([orderNo, history]) => {
      // Entries before the last are all cancelled, since a new one only follows a cancelled one.
      const application = history.at(-1)
      // An issued one still needs work only if it goes by mail. With `sendType` 2 it is finished
      // once issued.
      const isDue = application && (application.applyStatus === ASKED || (application.applyStatus === ISSUED && application.wish.sendType === BY_MAIL))
      return isDue ? { member, orderNo, application } : []
    }),
  )

/** Issues one that was asked for, and mails one that is issued. */
export function goOnWith(application: Application, { data }: Call): void {
  const now = dateTimeText(new Date())
  // Whatever isn't ASKED is taken as ready to mail, so callers must pass only applications that
  // `openInvoices` lists.
  if (application.applyStatus === ASKED) Object.assign(application, { applyStatus: ISSUED, invoiceTime: now })
  else Object.assign(application, { applyStatus: SENT, sendTime: now, expressCompany: text(data.company).trim(), expressNum: text(data.number).trim() })
}
