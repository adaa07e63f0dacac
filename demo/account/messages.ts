/*
 * Works out a member's messages anew on each call from their orders, agreements, contracts,
 * courses, invoices, materials, withdrawals, feedback and questions. The `of…` helpers turn one
 * kind of event each into messages through `message`, and `messagesOf` gathers and sorts them. No
 * message is stored: only the ids of those read are remembered. An id must therefore come out the
 * same each time, or a message that was read would count as unread again.
 */
import { courseRow, findCourse } from '../course/courses'
import { VALID_DAYS, validUntil } from '../course/purchases'
import { addDays, dateTimeText, dayText } from '../dates'
import { escapeHtml } from '../fields'
import { answeredQuestions } from '../learning/study'
import { toYuan } from '../money'
import { feedbackOf } from '../school/feedback'
import type { Order } from '../shop/order-record'
import { ordersOf } from '../shop/orders'
import { REFUSED, withdrawals } from '../shop/withdrawals'
import type { Call } from '../topic'
import { agreementsOf, type Agreement } from './agreements'
import { contractsOf } from './contracts'
import { BY_MAIL, invoicesOf } from './invoices'
import { GRANTED, handedIn } from './materials'
import { rememberOfMember, type Member } from './members'

/** What the school tells a member. It follows from what has happened. */

interface Message {
  /** The same as long as the school runs, and no other member's. */
  id: string
  noticeTitle: string
  /**
   * When the event happened, not when the message was built. `messagesOf` sorts by this text.
   */
  sendTime: string
  /**
   * HTML, with a paragraph for each line.
   */
  noticeContent: string
  /** A list as JSON. */
  noticeFiles: string
}

/** As much of it as a title holds. */
const short = (words: string): string => (words.length > 18 ? `${words.slice(0, 18)}…` : words)

/** So long before a course ends its owner hears of it. */
const NOTICE_DAYS = 30

/**
 * Escapes each line, so callers pass plain words and no markup. The title is passed on as it is.
 * Each file gives its link under both `link` and `url`; undefined for `files` counts as none,
 * which the feedback without a file relies on.
 */
const message = (id: string, sendTime: string, noticeTitle: string, lines: string[], files: [name: string, link: string][] = []): Message => ({
  id,
  sendTime,
  noticeTitle,
  noticeContent: lines.map((line) => `<p>${escapeHtml(line)}</p>`).join(''),
  noticeFiles: JSON.stringify(files.map(([name, link]) => ({ name, link, url: link }))),
})

/**
 * Takes only a `courseId` that `findCourse` knows.
 */
const nameOf = (courseId: number): string => courseRow(findCourse(courseId)!).courseName

/**
 * An order can give several messages at once, such as one for the parcel and one for a refund.
 * Each appears as soon as its own time is set.
 */
function ofOrder({ orderNo, items, deliveryType, deliveryName, deliveryId, sentTime, filledAt, refund, price }: Order): Message[] {
  const names = items.map(({ productName }) => productName).join('、')
  const goods = `订单 ${orderNo}：${names}`
  // Undefined for any other type of delivery, and then no message about the parcel is made even if
  // `sentTime` is set.
  const carrier = { express: `${deliveryName}，快递单号 ${deliveryId}。`, send: `${deliveryName}送货上门，电话 ${deliveryId}。` }[deliveryType as string]
  const { grantedAt, refusedAt, refusal, reason } = refund
  // The id of a refusal holds its time, so a second refusal of the same order is a new, unread
  // message instead of one with the old id.
  return [
    ...(filledAt ? [message(`group-${orderNo}`, filledAt, `拼团成功：${short(names)}`, [goods, '人已到齐，课程可以学习了，实物会尽快发出。'])] : []),
    ...(sentTime && carrier ? [message(`sent-${orderNo}`, sentTime, `已发货：${short(names)}`, [goods, carrier, '在“我的订单”里可以查看物流。'])] : []),
    ...(grantedAt
      ? [message(`refund-${orderNo}`, grantedAt, `已退款：${short(names)}`, [goods, `￥${toYuan(price.due)}已按原支付方式退回。退款原因：${reason}。`])]
      : []),
    ...(refusedAt
      ? [
          message(`refusal-${orderNo}-${Date.parse(refusedAt)}`, refusedAt, `退款申请未通过：${short(names)}`, [
            goods,
            `原因：${refusal}。如有疑问，请联系客服。`,
          ]),
        ]
      : []),
  ]
}

/**
 * Made whether or not the paper is signed by now, so the message doesn't vanish with the
 * signature. Callers give an id that tells apart two purchases of the same course.
 */
const toSign = (id: string, time: string, courseId: number, what: string): Message =>
  message(`sign-${id}`, time, `请签署${what}：${nameOf(courseId)}`, [`您已购买“${nameOf(courseId)}”。`, `请在“我的协议”里签署${what}，签好后就可以开始学习。`])

function ofApplication({ treatyId, course: { courseId }, papers: { application } }: Agreement): Message[] {
  // While the office hasn't answered there is nothing to tell.
  if (!application?.answeredAt) return []
  // The second words go on with a sentence that begins with the course's name in quotes, hence the
  // verdict can start in the middle of it.
  const [verdict, words] =
    application.review === 'granted' ? ['已通过', '可以重新学习了，有效期从通过之日算起。'] : ['未通过', '的重学申请没有通过。如有疑问，请联系客服。']
  return [message(`restudy-${treatyId}`, application.answeredAt, `重学申请${verdict}：${nameOf(courseId)}`, [`“${nameOf(courseId)}”${words}`])]
}

/**
 * Up to two messages for one application, for issuing and for mailing. One cancelled before it was
 * issued gives none.
 */
function ofInvoice({ orderNo, id, wish, invoiceTime, sendTime, expressCompany, expressNum }: ReturnType<typeof invoicesOf>[number]): Message[] {
  // Leaves out what the office left empty: 顺丰速运 and SF1362200458 give “顺丰速运 SF1362200458”, and
  // with both empty a general sentence takes their place.
  const parcel = [expressCompany, expressNum].filter(Boolean).join(' ')
  // `wishIn` fills in just one of the two names, by the kind of invoice.
  const heading = `抬头：${wish.name || wish.companyName}。`
  const delivery = wish.sendType === BY_MAIL ? `会尽快寄到${wish.consigneeAddress}，邮费到付。` : '请到学校领取。'
  return [
    ...(invoiceTime ? [message(`invoice-${orderNo}-${id}`, invoiceTime, `发票已开具：订单 ${orderNo}`, [heading, delivery])] : []),
    ...(sendTime ? [message(`mailed-${orderNo}-${id}`, sendTime, `发票已寄出：订单 ${orderNo}`, [parcel ? `快递：${parcel}。` : '请留意查收。'])] : []),
  ]
}

const ofMaterials = (member: Member): Message[] =>
  handedIn(member).flatMap(({ courseId, form: { id, name }, status, answeredAt }) => {
    // Means something only together with `answeredAt`. `saveMaterial` clears that when a refused
    // form is handed in again, so the old verdict goes away until the next one, whose time makes a
    // new id.
    const [verdict, words] = status === GRANTED ? ['已通过', '不用再做什么了。'] : ['未通过', '请按原因修改，再提交一次。']
    return answeredAt
      ? message(`material-${member.userId}-${courseId}-${id}-${Date.parse(answeredAt)}`, answeredAt, `资料审核${verdict}：${name}`, [
          `“${nameOf(courseId)}”的合同资料“${name}”${verdict}，${words}`,
        ])
      : []
  })

const ofWithdrawals = (member: Member): Message[] =>
  withdrawals(member).flatMap(({ id, amount, status, answeredAt }) => {
    // Any status but REFUSED reads as paid out, so a request still waiting is held back by its
    // missing `answeredAt`.
    const [verdict, words] = status === REFUSED ? ['未通过', '已退回佣金。如有疑问，请联系客服。'] : ['已到账', '已转到您的账户。']
    return answeredAt ? message(`withdrawal-${member.userId}-${id}`, answeredAt, `提现${verdict}：￥${toYuan(amount)}`, [`￥${toYuan(amount)}${words}`]) : []
  })

function ofCourses({ userId, courses }: Member): Message[] {
  return courses.flatMap((own) => {
    // The day when the notice is due, 30 days before the end. Until it has come the course gives
    // nothing; from then on this same moment is the time of the message, however late it is first
    // seen.
    const time = addDays(new Date(own.boughtAt), VALID_DAYS - NOTICE_DAYS)
    const words = `“${nameOf(own.courseId)}”的有效期到${dayText(validUntil(own))}为止，请抓紧时间学习。`
    return time.getTime() > Date.now() ? [] : message(`end-${userId}-${own.courseId}`, dateTimeText(time), `课程即将到期：${nameOf(own.courseId)}`, [words])
  })
}

/** Teachers answer in HTML. */
function ofAnswer({ id, courseId, content, replyContent, replyTime }: ReturnType<typeof answeredQuestions>[number]): Message {
  // The question goes through `message` and is escaped. The answer is put behind it afterwards,
  // since escaping would show its tags as text.
  const asked = message(`answer-${id}`, replyTime!, `老师回答了您的提问：${short(content)}`, [`您在“${nameOf(courseId)}”里问：${content}`, '老师回答：'])
  return { ...asked, noticeContent: `${asked.noticeContent}<div>${replyContent}</div>` }
}

/** The newest first. */
export function messagesOf(call: Call, member: Member): Message[] {
  const { userId } = member
  const all = [
    ...[...ordersOf(member).values()].flatMap(ofOrder),
    ...agreementsOf(member).flatMap((agreement) => [
      toSign(String(agreement.treatyId), agreement.order.payTime, agreement.course.courseId, '课程协议'),
      ...ofApplication(agreement),
    ]),
    ...contractsOf(member).map(({ courseId, boughtAt }) =>
      toSign(`${userId}-${courseId}-${boughtAt}`, dateTimeText(new Date(boughtAt)), courseId, '培训服务合同'),
    ),
    ...ofCourses(member),
    ...invoicesOf(member).flatMap(ofInvoice),
    ...ofMaterials(member),
    ...ofWithdrawals(member),
    ...feedbackOf(member).flatMap(({ id, content, answer }) =>
      answer
        ? message(
            `feedback-${userId}-${id}`,
            answer.time,
            `反馈有了回复：${short(content)}`,
            [`您的反馈：${content}`, answer.text],
            answer.file && [answer.file],
          )
        : [],
    ),
    ...answeredQuestions(call, member).map(ofAnswer),
  ]
  // Comparing texts gives the order of time only while every `sendTime` is written alike, with the
  // year first. Messages of the same time stay in the order in which they were gathered.
  return all.sort((one, other) => other.sendTime.localeCompare(one.sendTime))
}

/**
 * Holds ids alone, in the member's own memory, so reading by one member changes nothing for
 * another.
 */
const read = rememberOfMember('read messages', () => new Set<string>())

export const markRead = (member: Member, { id }: Message): unknown => read(member).add(id)

/**
 * Counts from the current messages and not from the size of the set, which may hold ids of
 * messages that no longer come up.
 */
export const unreadMessages = (call: Call, member: Member): number => messagesOf(call, member).filter(({ id }) => !read(member).has(id)).length
