/*
 * Gathers what members have handed in into titled lists for the desk, and settles the entries when
 * the office answers. The rows carry ids in hidden fields, and the posting routes search the same
 * open lists again for those ids, so list and route must agree on what identifies an entry. An id
 * that is no longer in its list ends in a 404. Uploaded pictures are linked by the office's own
 * address, which a route here serves.
 */
import { answerApplication, openApplications, orderRecord } from '../../account/agreements'
import { contractsOf } from '../../account/contracts'
import { goOnWith, openInvoices } from '../../account/invoices'
import { openMaterials, reviewMaterial } from '../../account/materials'
import { members, type Member } from '../../account/members'
import { courseRow, findCourse } from '../../course/courses'
import { salesActivities } from '../../data/sales-activities'
import { dateTimeText } from '../../dates'
import { escapeHtml, list, same, text } from '../../fields'
import { openQuestions } from '../../learning/study'
import { sendPicture } from '../../pictures'
import { openFeedback } from '../../school/feedback'
import { letters, linesOf } from '../../school/forms'
import { Refusal, type Call, type Routes } from '../../topic'
import { deskEntry, toDesk } from '../parts'
import { boundPhones } from './login-devices'

/**
 * Returns HTML that is already escaped, so it can go straight into markup. The account comes
 * first, then the phone, then the nickname.
 */
const nameOf = ({ account, phone, nickname }: Member): string => escapeHtml(account || phone || nickname)

/** What members have uploaded opens to the office by an address of its own. */
const atOffice = (address: string): string => address.replace('/static/upload/', '/demo/office/pictures/')

/** With the pictures and files that belong to it. */
const written = (lines: string[]): string =>
  lines.map((line) => escapeHtml(line).replace(/\/static\/[\w./-]+/g, (address) => `<a href="${atOffice(address)}">查看</a>`)).join('，')

const restudies = (call: Call): string[] =>
  openApplications(call).map(({ member, agreement }) => {
    // The two assertions count on openApplications giving agreements that have both an application
    // and a signature; one without either would throw here and stop the whole desk page from being
    // built.
    const { phonenumber, examArea, certificate } = agreement.papers.application!.wish
    const { name } = agreement.papers.signature!.signer
    const words = `${name}（${member.account || member.phone}），${orderRecord(agreement).productName}，${examArea}，${phonenumber}`
    // These links are markup, so they are added after the words have been escaped; escaped
    // together with them, they would show as text.
    const proof = certificate.map((address, index) => `<a href="${atOffice(address)}">报考证明${index + 1}</a>`)
    return deskEntry('/demo/office/restudy', { treatyId: agreement.treatyId }, `${escapeHtml(words)}，${proof.join(' ')}`, 'answer', {
      grant: '同意重学',
      refuse: '不同意',
    })
  })

/**
 * deskEntry puts the words inside its form, so a field appended to them is posted along with the
 * button. The name must stay the one that the route reads.
 */
const reason = '<br><input name="reason" placeholder="拒绝原因" aria-label="拒绝原因">'

const materials = (call: Call): string[] =>
  openMaterials(call).map(({ member, material: { courseId, form, values } }) =>
    deskEntry(
      '/demo/office/material',
      { userId: member.userId, courseId, formId: form.id },
      `${nameOf(member)}，${form.name}：${written(linesOf(form.fields, values))}${reason}`,
      'answer',
      { grant: '通过', refuse: '拒绝' },
    ),
  )

const parcel = '<br><input name="company" placeholder="快递公司" aria-label="快递公司"> <input name="number" placeholder="快递单号" aria-label="快递单号">'

/**
 * An application passes through two stages, told apart by invoiceTime. Without one the row offers
 * 开票; once it is set, the row gains the two parcel fields and offers 寄送.
 */
const invoices = (call: Call): string[] =>
  openInvoices(call).map(({ member, orderNo, application: { wish, invoiceTime } }) => {
    // A company's name goes before a person's. Empty parts are dropped, so an application without
    // an address ends after the name instead of with a stray comma.
    const words = [nameOf(member), `订单 ${orderNo}`, escapeHtml(wish.companyName || wish.name), escapeHtml(wish.consigneeAddress)].filter(Boolean).join('，')
    return deskEntry('/demo/office/invoice', { orderNo }, invoiceTime ? words + parcel : words, 'answer', invoiceTime ? { mail: '寄送' } : { issue: '开票' })
  })

/**
 * The browser's required check accepts a reply of nothing but spaces, which is why replyIn trims
 * and checks again.
 */
const reply = '<br><textarea name="reply" rows="3" placeholder="回复" aria-label="回复" required></textarea>'

const feedbacks = (call: Call): string[] =>
  openFeedback(call).map(({ member, feedback: { id, type, content, contact, pictures } }) => {
    // Parts left empty are dropped first. The pictures are passed as lines too, so that written
    // turns their addresses into links.
    const words = written([nameOf(member), ...[type, content, contact, ...pictures].filter(Boolean)])
    return deskEntry('/demo/office/feedback', { userId: member.userId, id }, words + reply, 'answer', { send: '回复' })
  })

const questions = (call: Call): string[] =>
  openQuestions(call).map(({ id, courseId, name, content, img }) => {
    // The assertion relies on each open question belonging to a course that findCourse knows.
    const words = written([name, courseRow(findCourse(courseId)!).courseName, content, ...list(img)])
    return deskEntry('/demo/office/question', { id }, words + reply, 'answer', { send: '回答' })
  })

const letterList = (call: Call): string[] =>
  letters(call).map(({ title, from, time, lines }) => `<li>${time}，${escapeHtml(from)}，${escapeHtml(title)}<br>${written(lines)}</li>`)

/** What the school's office has to decide, and to read. */
export const officeDesk = (call: Call): Record<string, string[]> => ({
  重学申请: restudies(call),
  合同资料: materials(call),
  发票: invoices(call),
  意见反馈: feedbacks(call),
  课程提问: questions(call),
  登录设备: boundPhones(call),
  学员填写的表单: letterList(call),
})

/** Pages of the app that no other one leads to: of each contract only its own member can open the materials. */
export const officeLinks = (call: Call): string[] => [
  '<li><a href="/mobile/packages/me/views/myInvoice/myInvoice">我的发票</a></li>',
  '<li><a href="/mobile/packages/me/pages/subjectInfo/subjectInfo">学业信息</a></li>',
  '<li><a href="/mobile/packages/me/pages/sendQuestion/sendQuestion?id=110103">我要提问</a></li>',
  '<li><a href="/mobile/packages/me/pages/feedback/feedback">意见反馈（短表单）</a></li>',
  '<li><a href="/api-pro/common/wx/index?orgId=1184">学校的公众号</a></li>',
  '<li><a href="/mobile/packages/course/views/sendComments/sendComments?courseId=110103">发表评价</a></li>',
  '<li><a href="/mobile/packages/me/views/shareProduct/shareProduct">分享商品列表</a></li>',
  ...salesActivities.map(
    ({ id, name, schoolId }) => `<li><a href="/mobile/packages/course/views/activeInfo/activeInfo?id=${id}&orgDeptId=${schoolId}">活动详情：${name}</a></li>`,
  ),
  ...[...members(call).values()].flatMap((member) =>
    contractsOf(member).map(
      ({ contractId }) => `<li><a href="/mobile/packages/material/materialList/materialList?id=${contractId}">${nameOf(member)}的合同资料</a></li>`,
    ),
  ),
]

/**
 * Turns a failed search into a 404 and rules out undefined for the compiler, so that the routes
 * can destructure the result at once.
 */
function needed<Entry>(entry: Entry | undefined): Entry {
  if (!entry) throw new Refusal(404, '没有这样的申请', 404)
  return entry
}

/**
 * Throws before its callers store anything: the reply is worked out before the assignment, so a
 * blank one leaves the entry unanswered.
 */
function replyIn({ data }: Call): string {
  const words = text(data.reply).trim()
  if (!words) throw new Refusal(400, '请填写回复', 400)
  return words
}

/**
 * The posting routes find the entry, change it and redirect with 303. The browser then loads the
 * desk with GET, so reloading it doesn't post the answer again.
 */
export const routes: Routes = {
  'GET /demo/office/pictures/:name': (call) => sendPicture(call, true),

  'POST /demo/office/restudy': (call) => {
    const { member, agreement } = needed(openApplications(call).find((asked) => same(asked.agreement.treatyId, call.data.treatyId)))
    // Just the value grant counts as consent; a different answer is passed on as a refusal.
    answerApplication(member, agreement, same(call.data.answer, 'grant'))
    return toDesk()
  },

  'POST /demo/office/material': (call) => {
    const { userId, courseId, formId, answer, reason: why } = call.data
    // All three ids have to match, since one member can have several forms open, even for the same
    // course.
    const { material } = needed(
      openMaterials(call).find((open) => same(open.member.userId, userId) && same(open.material.courseId, courseId) && same(open.material.form.id, formId)),
    )
    reviewMaterial(material, same(answer, 'grant'), why)
    return toDesk()
  },

  'POST /demo/office/invoice': (call) => {
    const { application } = needed(openInvoices(call).find(({ orderNo }) => same(orderNo, call.data.orderNo)))
    // The whole call is handed over because the parcel's company and number travel in its data.
    goOnWith(application, call)
    return toDesk()
  },

  'POST /demo/office/feedback': (call) => {
    const { userId, id } = call.data
    const { feedback } = needed(openFeedback(call).find((open) => same(open.member.userId, userId) && same(open.feedback.id, id)))
    feedback.answer = { text: replyIn(call), time: dateTimeText(new Date()) }
    return toDesk()
  },

  'POST /demo/office/question': (call) => {
    const question = needed(openQuestions(call).find(({ id }) => same(id, call.data.id)))
    // The reply is stored as escaped HTML, so escaping it again on display would show the
    // entities.
    Object.assign(question, { replyContent: escapeHtml(replyIn(call)), replyTime: dateTimeText(new Date()) })
    return toDesk()
  },
}
