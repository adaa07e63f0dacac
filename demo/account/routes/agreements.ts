/*
 * Answers the requests with which a member lists, reads and signs the agreements for bought
 * courses, and asks to study such a course again. Each route first gets the member through
 * needMember and then the agreement by order or treaty number; the builders at the top turn it
 * into the reply. All state lies in the agreement's papers: signing fills papers.signature, and a
 * request to restudy fills papers.application, which needs that signature. Form values are trimmed
 * and checked before anything is stored, and a refusal leaves the papers as they were.
 */
import { isDeepStrictEqual } from 'node:util'
import { isPhone } from '../../../src/utils/account-rules'
import { isIdCard } from '../../../src/utils/id-card'
import { textOf, titleOf } from '../../data/agreement-text'
import { dateTimeText } from '../../dates'
import { list, text } from '../../fields'
import { toYuan } from '../../money'
import { ownPicture } from '../../pictures'
import { findSchool } from '../../school/catalogue'
import { defaultAddress } from '../../shop/addresses'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { needMember } from '../access'
import {
  agreementOfOrder,
  agreementsOf,
  applicationOf,
  isOver,
  lastMoment,
  orderRecord,
  restudiesLeft,
  signedAgreement,
  type Agreement,
  type Signer,
  type Wish,
} from '../agreements'
import { contractRow, signedContracts, unsignedContracts } from '../contracts'
import type { Member } from '../members'

const MOST_PICTURES = 3
/**
 * The status that signatureOf reports for each state of a review. The numbers start at 1 because 0
 * is what it sends while there is no application.
 */
const reviews = { asked: 1, refused: 2, granted: 3 } as const

/**
 * Fills the agreement's title and text with the facts of this purchase. It counts on the member's
 * school being in the catalogue and on the course having a number of restudies, since neither is
 * checked here.
 */
function wordsOf({ orgDeptId }: Member, agreement: Agreement) {
  const { course, price } = agreement
  const { productName, validEndTime } = orderRecord(agreement)
  const facts = {
    school: findSchool(orgDeptId)!.name,
    course: productName,
    price: toYuan(price),
    end: validEndTime,
    restudies: course.restudies!,
  }
  return { title: titleOf(facts), detail: textOf(facts) }
}

/**
 * Also works before anything is signed: the signer's fields are then simply absent. The treaty
 * type turns from 1 to 2 with the first renewal, and the certificate pictures go out as one string
 * joined by commas, or null without an application.
 */
function signatureOf(agreement: Agreement) {
  const { treatyId, orderId, papers } = agreement
  const application = applicationOf(agreement)
  return {
    ...papers.signature?.signer,
    createTime: papers.signature?.createTime,
    treatyId,
    orderId,
    treatyType: papers.renewals.length ? 2 : 1,
    status: application ? reviews[application.review] : 0,
    certificate: application?.wish.certificate.join(',') ?? null,
  }
}

/** Where they live is known from where their parcels go. */
function signerOf(member: Member, { papers }: Agreement) {
  // Without a default address all three parts become null rather than undefined, so the keys still
  // appear in the JSON.
  const { province = null, city = null, district: area = null } = defaultAddress(member) ?? {}
  return { userName: member.account || member.phone, cardNumber: papers.signature?.signer.cardNumber ?? null, province, city, area }
}

/**
 * A row of either list. It offers a new signature (isReSign 1) only if the agreement is signed and
 * a restudy is left, and it carries the signature and signer only once there is a signature.
 */
const rowOf = (member: Member, agreement: Agreement) => ({
  title: titleOf({ restudies: agreement.course.restudies! }),
  agreementEndTime: lastMoment(agreement),
  isReSign: agreement.papers.signature && restudiesLeft(agreement) > 0 ? 1 : 0,
  orderDetailVo: orderRecord(agreement),
  ...(agreement.papers.signature && { agreement: signatureOf(agreement), member: signerOf(member, agreement) }),
})

function signedRecord(member: Member, agreement: Agreement) {
  const application = applicationOf(agreement)
  return {
    agreement: wordsOf(member, agreement),
    memberAgreement: signatureOf(agreement),
    member: signerOf(member, agreement),
    order: orderRecord(agreement),
    application: application ? { ...application.wish, createTime: application.createTime } : null,
  }
}

/**
 * Refuses at the first field that fails, so the member is told of one mistake at a time. A name of
 * 30 characters passes, one of 31 doesn't. Callers trim first, which turns a name of mere blanks
 * into an empty one that is refused.
 */
function checked(signer: Signer): Signer {
  if (!signer.name || signer.name.length > 30) throw new Refusal(500, '请输入真实姓名')
  if (!isPhone(signer.phonenumber)) throw new Refusal(500, '请输入正确的联系方式')
  if (!isIdCard(signer.cardNumber)) throw new Refusal(500, '请输入正确的身份证号码')
  return signer
}

const trimmed = (value: unknown): string => text(value).trim()

/**
 * Reads the form for a restudy. The name isn't asked for again: it comes from the signature and
 * goes along only because checked wants a whole signer, and it isn't part of the wish.
 */
function wishIn({ data }: Call, { name, cardNumber: known }: Signer): Wish {
  // The shorter form sends no number: then it is the one that was signed with.
  const { phonenumber, cardNumber } = checked({ name, phonenumber: trimmed(data.phonenumber), cardNumber: trimmed(data.cardNumber) || known })
  const examArea = trimmed(data.examArea)
  if (!examArea) throw new Refusal(500, '请选择考试地区')
  // Addresses that ownPicture doesn't accept drop out silently, and the limit applies to what is
  // left: of four sent with one dropped, three remain and pass; if none remains, the request is
  // refused.
  const certificate = list(data.certificate).flatMap((address) => ownPicture(address) ?? [])
  if (!certificate.length || certificate.length > MOST_PICTURES) throw new Refusal(500, '请添加报考证明')
  return { phonenumber, cardNumber, examArea, certificate }
}

/** What members sign for courses that they have bought. An answer can get lost: whoever asks again gets it again. */
export const routes: Routes = {
  'GET /api-pro/school/member/agreement/getUnSignAgreementInfo': (call) => {
    const member = needMember(call)
    return ok({
      agreementList: agreementsOf(member)
        .filter(({ papers }) => !papers.signature)
        .map((agreement) => rowOf(member, agreement)),
      contractList: unsignedContracts(member).map(contractRow),
    })
  },

  'GET /api-pro/school/member/agreement/getAgreementInfo': (call) => {
    const member = needMember(call)
    return ok({
      agreementList: agreementsOf(member)
        .filter(({ papers }) => papers.signature)
        .map((agreement) => rowOf(member, agreement)),
      contractList: signedContracts(member).map(contractRow),
    })
  },

  'GET /api-pro/school/member/agreement/getAgreementById': (call) => {
    const member = needMember(call)
    const agreement = agreementOfOrder(member, call.data.orderId)
    // The signature is looked at before the end date, so a signed agreement can still be read when
    // it is over, while an unsigned one is refused then.
    if (agreement.papers.signature) return ok(signedRecord(member, agreement))
    if (isOver(agreement)) throw new Refusal(500, '该协议已失效')
    return ok({ agreement: wordsOf(member, agreement), order: orderRecord(agreement) })
  },

  'GET /api-pro/school/member/agreement/selectAgreement': (call) => {
    const member = needMember(call)
    return ok(signedRecord(member, signedAgreement(member, call.data.treatyId)))
  },

  'GET /api-pro/school/member/agreement/signAgreement': (call) => {
    const { data } = call
    const agreement = agreementOfOrder(needMember(call), data.orderId)
    const signer = checked({ name: trimmed(data.name), cardNumber: trimmed(data.cardNumber), phonenumber: trimmed(data.phonenumber) })
    const { papers } = agreement
    // The same signer sending the same data again gets the first answer back; any difference in
    // name, phone or card number counts as a second signature and is refused. The end date matters
    // only for a first signature, so a repeat works even after it.
    if (papers.signature && !isDeepStrictEqual(papers.signature.signer, signer)) throw new Refusal(500, '该协议已签署')
    if (!papers.signature && isOver(agreement)) throw new Refusal(500, '该协议已失效')
    // Assigned only if empty, so a repeat keeps the time of the first signature.
    papers.signature ??= { signer, createTime: dateTimeText(new Date()) }
    return ok(signatureOf(agreement))
  },

  'POST /api-pro/school/member/agreement/reSignAgreement': (call) => {
    const agreement = signedAgreement(needMember(call), call.data.treatyId)
    const { papers } = agreement
    const wish = wishIn(call, papers.signature!.signer)
    const application = applicationOf(agreement)
    // The wish is compared as a whole, including the order of the pictures. An equal one is a
    // repeat and skips the count of restudies, which may have run out since; a different one is
    // refused while an application exists.
    if (application && !isDeepStrictEqual(application.wish, wish)) throw new Refusal(500, '您已申请过重学')
    if (!application && restudiesLeft(agreement) < 1) throw new Refusal(500, '该协议不支持免费重学')
    // A repeat writes the existing application back, with its time and the state of its review;
    // only a new one starts as 'asked'.
    papers.application = application ?? { wish, createTime: dateTimeText(new Date()), review: 'asked' }
    return ok()
  },
}
