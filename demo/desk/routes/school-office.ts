import { answerApplication, openApplications, orderRecord } from '../../account/agreements'
import { escapeHtml, same } from '../../fields'
import { Refusal, Reply, type Call, type Routes } from '../../topic'
import { deskEntry } from '../../web-page'

/** What the school's office has to decide. */
export function officeDesk(call: Call): string {
  const entries = openApplications(call).map(({ member, agreement }) => {
    const { phonenumber, examArea, certificate } = agreement.papers.application!.wish
    const { name } = agreement.papers.signature!.signer
    const proof = certificate.map((address, index) => `<a href="${address}">报考证明${index + 1}</a>`)
    const words = `${name}（${member.account || member.phone}），${orderRecord(agreement).productName}，${examArea}，${phonenumber}`
    return deskEntry('/demo/office/restudy', { treatyId: agreement.treatyId }, `${escapeHtml(words)}，${proof.join(' ')}`, 'answer', { grant: '同意重学', refuse: '不同意' })
  })
  return `<h2>教务老师</h2><h3>重学申请</h3>${entries.length ? `<ul>${entries.join('')}</ul>` : '<p>没有。</p>'}`
}

export const routes: Routes = {
  'POST /demo/office/restudy': (call) => {
    const asked = openApplications(call).find(({ agreement }) => same(agreement.treatyId, call.data.treatyId))
    if (!asked) throw new Refusal(404, '没有这样的申请', 404)
    answerApplication(asked.member, asked.agreement, same(call.data.answer, 'grant'))
    return new Reply(303, '', { location: '/demo' })
  },
}
