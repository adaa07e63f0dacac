/*
 * Puts together the HTML of a training contract from the school's name, the member, the contract
 * record and the course it is for. The first clause is built anew for each contract, since it
 * holds the course, price and validity; the others are constant text that follows it. The signing
 * part at the end depends on how far the contract has got. Names and table values are escaped on
 * their way in, while the constant clauses go in as they stand.
 */
import type { Contract } from '../account/contracts'
import { paidFor } from '../account/course-orders'
import type { Member } from '../account/members'
import { courseRow, findCourse } from '../course/courses'
import { validUntil } from '../course/purchases'
import { dayText } from '../dates'
import { escapeHtml } from '../fields'
import { toCents, toYuan } from '../money'

/** As the school's office has written it, in an editor that leaves its fields behind. */

const blank = (words: string): string => `<span class="blank" contenteditable="true"><u>&nbsp;${escapeHtml(words)}&nbsp;</u></span>`

/**
 * Each entry is a heading and then its paragraphs. They begin with the second clause because
 * contractText writes the first itself. Clauses refer to each other by number: the seventh cites
 * paragraphs 2 and 3 of the fourth, so renumbering one means correcting the other. A literal < in
 * here would have to be written as an entity.
 */
const clauses: [heading: string, ...paragraphs: string[]][] = [
  [
    '第二条　培训方式',
    '甲方通过网络向乙方提供录播课程、直播课程、题库练习和在线答疑。乙方使用自己的账号，在课程有效期内可反复观看录播课程和直播回放。',
    '直播课程的时间以应用内公布的课表为准。因授课教师生病、网络故障等原因需要调整的，甲方应提前通知，并另行安排时间补课或提供录播。',
  ],
  [
    '第三条　甲方的义务',
    '1. 按照考试大纲组织教学，在考试大纲调整后三十日内更新相应课程。',
    '2. 安排班主任跟进乙方的学习进度，每周至少提醒一次。',
    '3. 在工作日二十四小时内、节假日四十八小时内答复乙方提出的课程问题。',
    '4. 为乙方的个人信息和学习记录保密，不向与本合同无关的第三方提供。',
  ],
  [
    '第四条　乙方的义务',
    '1. 提供真实的报名信息，并自行确认符合所报考试的报考条件。',
    '2. 账号仅限本人使用，不得出借、转让或多人共用。',
    '3. 课程视频、讲义和试题的著作权归甲方或原作者所有，乙方仅可用于个人学习，不得录制、传播或出售。',
    '4. 按照学习计划完成课程和练习。考试的报名、缴费、准考证打印和参加考试由乙方自行办理。',
  ],
  [
    '第五条　退费',
    '1. 自付款之日起七日内，且已观看的课程不超过总课时的百分之十的，乙方可申请全额退费。',
    '2. 超过前款期限或比例的，甲方扣除已学课时对应的费用和已寄出的教材费用后，退还剩余部分。',
    '3. 乙方向甲方的客服提出退费申请，甲方应在五个工作日内审核，审核通过后十五日内按原支付方式退回。',
    '4. 课程有效期届满后，不再办理退费。',
  ],
  [
    '第六条　重学',
    '乙方在有效期内参加了当年考试但未通过的，可在成绩公布后三十日内凭成绩单申请重学一次，甲方审核后免费延长相应科目的有效期至下一次考试结束。缺考、违纪或未完成半数以上课程的，不适用本条。',
  ],
  [
    '第七条　违约责任',
    '1. 甲方未按约定提供课程，经乙方催告后十日内仍未改正的，乙方有权解除合同，甲方退还未学部分的费用。',
    '2. 乙方违反本合同第四条第二、三款的，甲方有权暂停其账号；造成损失的，乙方应当赔偿。',
    '3. 因不可抗力不能履行合同的，双方互不承担责任，并应及时通知对方，协商变更或解除合同。',
  ],
  [
    '第八条　争议解决',
    '因本合同发生的争议，双方应先协商；协商不成的，任何一方均可向甲方所在地有管辖权的人民法院提起诉讼。',
  ],
  [
    '第九条　其他',
    '1. 乙方在签署前已逐条阅读本合同，对加粗的内容和有关退费、违约责任的条款没有疑问。',
    '2. 本合同以电子方式订立，乙方通过手机验证码确认身份并手写签名后生效，与纸质合同具有同等效力。',
    '3. 合同生效后，乙方可随时在应用的“我的协议”中查看。',
  ],
]

/** Who has no `name` yet writes it by hand. */
export function contractText(schoolName: string, name: string, member: Member, contract: Contract): string {
  // Printed with its middle hidden: the first three characters, four asterisks, then everything
  // from the eighth on, which leaves an eleven-digit number its last four. An empty phone gives an
  // empty blank, not bare asterisks.
  const { phone } = member
  // A signature image in signProof comes before all else; without one, a contract with signedAt
  // shows the typed name, and one with neither asks for a signature. The date below depends on
  // signedAt alone.
  const { courseId, boughtAt, signedAt, signProof, recordId } = contract
  // The courseId has to be one that findCourse knows, as the rows below read the course's fields
  // without a check.
  const course = findCourse(courseId)!
  // What was really paid goes before the course's current price. Because of ??, a payment of 0
  // still counts as paid, and only null or undefined falls back to salePrice, turned into cents
  // first so that toYuan gets the same unit either way.
  const rows = [
    ['课程名称', courseRow(course).courseName],
    ['班型', course.className],
    ['课时', `${course.hours}课时`],
    ['费用', `人民币${toYuan(paidFor(member, contract) ?? toCents(course.salePrice))}元（已付清）`],
    ['有效期', `${dayText(new Date(boughtAt))}至${dayText(validUntil(contract))}`],
  ].map(([name, value]) => `<tr><th width="30%">${name}</th><td>${escapeHtml(value!)}</td></tr>`)
  // As wide as the name is long
  const ownHand = signProof ? `<p><img src="${signProof}" alt="乙方签名" style="max-height:80px"></p>` : `<p>${signedAt ? escapeHtml(name) : '（待签署，请手写本人真实姓名）'}</p>`
  // blank escapes its words itself, so they are passed raw; escaping them before would show
  // entities as text. An empty name is replaced differently in each place: by a note about the
  // handwritten signature for the learner, by 个人 for the invoice.
  return `<h1 style="text-align:center">培训服务合同</h1>
<p style="text-align:right">编号：${recordId.slice(0, 12).toUpperCase()}</p>
<p>甲方（培训机构）：${blank(schoolName)}</p>
<p>乙方（学员）：${blank(name || '以本人手写签名为准')}　联系电话：${blank(phone && `${phone.slice(0, 3)}****${phone.slice(7)}`)}</p>
<p>根据《中华人民共和国民法典》及有关规定，甲乙双方在平等、自愿的基础上，就乙方参加甲方组织的职业资格考试培训，订立本合同。</p>
<h3>第一条　培训内容和费用</h3>
<table border="1" cellpadding="8" width="100%">${rows.join('')}</table>
<p>发票抬头：<input value="${escapeHtml(name || '个人')}" size="10">　纸质教材：<select><option>不需要</option><option selected>邮寄</option></select></p>
<p><label><input type="checkbox" checked> 乙方同意甲方以短信提醒学习进度</label></p>
${clauses.map(([heading, ...paragraphs]) => `<h3>${heading}</h3>${paragraphs.map((words) => `<p>${words}</p>`).join('')}`).join('\n')}
<h3>签署</h3>
<p>甲方：${escapeHtml(schoolName)}（电子签章）</p>
<p>乙方：</p>${ownHand}
<p>签署日期：${signedAt ? dayText(new Date(signedAt)) : '　　　　年　　月　　日'}</p>`
}
