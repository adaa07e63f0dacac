import { courseRow } from '../course/courses'
import { renewCourse, validUntil } from '../course/purchases'
import { GRANTED_AGO, type Review } from '../data/agreements'
import type { Course } from '../data/courses'
import { dateTimeText, dayText, daysFromNow } from '../dates'
import { same } from '../fields'
import type { Order } from '../shop/order-record'
import { boughtOrders } from '../shop/orders'
import { Refusal, type Call } from '../topic'
import { courseOrdersIn, type CourseOrder } from './course-orders'
import { members, rememberOfMember, type Member } from './members'

/** What members sign for courses that they have ordered in the shop. */

/** What the member says of themselves. */
export interface Signer {
  name: string
  cardNumber: string
  phonenumber: string
}

/** To study the course anew. */
export interface Wish {
  phonenumber: string
  cardNumber: string
  examArea: string
  /** Pictures that prove it, by their addresses. */
  certificate: string[]
}

interface Application {
  wish: Wish
  createTime: string
  review: Review
  /** When the school has decided. */
  answeredAt?: string
}

interface Papers {
  signature?: { signer: Signer; createTime: string }
  /** The newest. */
  application?: Application
  /** When the course was begun anew, in ms, the newest last. */
  renewals: number[]
}

export interface Agreement extends CourseOrder {
  /** Names it once it is signed. */
  treatyId: number | string
  /** What the member has handed in. */
  papers: Papers
}

/** By the number of the course's order. */
const known = rememberOfMember('agreements', () => new Map<string, Papers>())

const signedBefore = rememberOfMember('agreements signed before', ({ signedAgreements = [], nickname: name = '', phone: phonenumber = '' }) => ({
  signed: signedAgreements,
  signer: { name, phonenumber, cardNumber: '430104199203041236' },
}))

/** One that was there before the school started. */
function formerly(member: Member, { courseId }: Course, { payTime }: Order): Papers {
  const { signed, signer } = signedBefore(member)
  const former = signed.find((own) => own.courseId === courseId)
  if (!former) return { renewals: [] }
  const { review } = former
  const { phonenumber, cardNumber } = signer
  const application = review && {
    review,
    wish: { phonenumber, cardNumber, examArea: '湖南省', certificate: ['/static/images/sign.svg'] },
    createTime: dateTimeText(daysFromNow(-GRANTED_AGO - 2, '20:16')),
    answeredAt: review === 'asked' ? undefined : dateTimeText(daysFromNow(-GRANTED_AGO, '15:00')),
  }
  const renewals = review === 'granted' ? [daysFromNow(-GRANTED_AGO, '15:00').getTime()] : []
  return { signature: { signer, createTime: payTime }, application, renewals }
}

/** Some courses come with an agreement, also when they are bought again. The newest first. */
export function agreementsOf(member: Member): Agreement[] {
  const handedIn = known(member)
  return boughtOrders(member)
    .toReversed()
    .flatMap(courseOrdersIn)
    .filter(({ course }) => course.restudies !== undefined)
    .map((bought) => {
      const { orderId, order, course } = bought
      const papers = handedIn.get(orderId) ?? (order.former ? formerly(member, course, order) : { renewals: [] })
      handedIn.set(orderId, papers)
      return { ...bought, papers, treatyId: orderId.replace(order.orderNo, String(order.id)) }
    })
}

/** A course can be studied anew for as long as after its purchase. */
const endOf = ({ order, course: { courseId }, papers }: Agreement): Date =>
  validUntil({ courseId, boughtAt: papers.renewals.at(-1) ?? Date.parse(order.payTime) })

/** The last second in which it holds. */
export const lastMoment = (agreement: Agreement): string => dateTimeText(endOf(agreement))

export const isOver = (agreement: Agreement): boolean => endOf(agreement).getTime() < Date.now()

export const isWaiting = (agreement: Agreement): boolean => !agreement.papers.signature && !isOver(agreement)

/** How often the member may still study the course anew. */
export const restudiesLeft = ({ course, papers }: Agreement): number => course.restudies! - papers.renewals.length

/** What has become of the member's wish. Once a granted one is used up, they may have the next. */
export function applicationOf(agreement: Agreement): Application | undefined {
  const { application } = agreement.papers
  const isUsedUp = application?.review === 'granted' && isOver(agreement) && restudiesLeft(agreement) > 0
  return isUsedUp ? undefined : application
}

export function agreementOfOrder(member: Member, orderId: unknown): Agreement {
  const agreement = agreementsOf(member).find((own) => same(own.orderId, orderId))
  if (!agreement) throw new Refusal(404, '该订单没有需要签署的协议')
  return agreement
}

export function signedAgreement(member: Member, treatyId: unknown): Agreement {
  const agreement = agreementsOf(member).find((own) => own.papers.signature && same(own.treatyId, treatyId))
  if (!agreement) throw new Refusal(404, '协议不存在')
  return agreement
}

/** Applications that the school still has to look at. */
export const openApplications = (call: Pick<Call, 'memory'>) =>
  [...members(call).values()].flatMap((member) =>
    agreementsOf(member)
      .filter(({ papers }) => papers.application?.review === 'asked')
      .map((agreement) => ({ member, agreement })),
  )

export function answerApplication(member: Member, { course, papers }: Agreement, isGranted: boolean): void {
  Object.assign(papers.application!, { review: isGranted ? 'granted' : 'refused', answeredAt: dateTimeText(new Date()) })
  if (!isGranted) return
  papers.renewals.push(Date.now())
  renewCourse(member, course.courseId)
}

/** The course's order as its agreement tells it. */
export const orderRecord = (agreement: Agreement) => {
  const { orderId, order, course } = agreement
  return {
    orderId,
    courseId: course.courseId,
    productName: courseRow(course).courseName,
    createTime: order.createTime,
    payTime: order.payTime,
    validEndTime: dayText(endOf(agreement)),
  }
}
