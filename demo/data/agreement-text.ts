/** What a learner signs, as schools write it. */

interface Clause {
  title: string
  points: string[]
}

/**
 * Their order counts: the headings are numbered by position, and `textOf` puts the clause on free
 * restudy behind the first two, so the content and the term have to stay in front.
 */
const clauses: Clause[] = [
  {
    title: '服务内容',
    points: [
      '甲方为乙方提供上述课程的录播视频、配套讲义和课后练习。课程目录、课时数以课程详情页展示的内容为准。',
      '课程有效期内，乙方可以不限次数观看课程视频，并使用与课程配套的答疑服务。老师一般在两个工作日内回复提问。',
      '考试大纲或教材发生变化时，甲方会更新相应章节。更新的内容在原有效期内免费学习。',
    ],
  },
  {
    title: '课程有效期',
    points: [
      '课程有效期自付款之日起365天，到期后课程自动关闭，学习记录和笔记会为乙方保留。',
      '因乙方个人原因没有按时学习的，有效期不延长。因甲方系统维护连续无法学习超过24小时的，有效期相应顺延。',
    ],
  },
  {
    title: '乙方账号的使用',
    points: [
      '课程只供乙方本人学习。乙方应妥善保管账号和密码，不得出借、转让或者与他人共用账号。',
      '同一账号可以登录的设备数量有限，超出数量时需要先移除原有设备。',
      '账号在多地同时登录的，甲方可以暂停课程播放，待乙方核实身份后恢复。',
    ],
  },
  {
    title: '知识产权',
    points: [
      '课程视频、讲义、试题和其他资料的著作权归甲方或者原作者所有。',
      '未经书面同意，乙方不得录制、下载后传播、翻印或者销售课程资料。造成损失的，应当承担赔偿责任。',
    ],
  },
  {
    title: '退款',
    points: [
      '付款后7天内，课程学习进度不超过10%的，乙方可以申请全额退款。',
      '付款超过7天，或者学习进度超过10%的，按照已开放课时的比例扣除费用后退还余款。已经寄出的纸质资料按定价扣除。',
      '退款在审核通过后15个工作日内退回原付款账户。退款后课程即关闭。',
    ],
  },
  {
    title: '个人信息保护',
    points: [
      '甲方收集乙方的姓名、身份证号码和联系方式，只用于核对身份、签署协议以及办理与课程有关的手续。',
      '未经乙方同意，甲方不会向无关的第三方提供上述信息，法律另有规定的除外。',
    ],
  },
  {
    title: '双方的说明',
    points: [
      '考试的组织、报名条件和成绩由考试主管部门决定。甲方不承诺考试一定通过，也不代办报名和领证。',
      '课程中的经验分享、历年通过率等内容仅供参考，不构成对乙方考试结果的保证。',
      '因自然灾害、网络中断、政策调整等不能预见的原因导致协议无法履行的，双方协商解决，互不承担违约责任。',
    ],
  },
  {
    title: '争议的解决',
    points: [
      '履行协议时发生争议的，双方先友好协商。协商不成的，可以向甲方所在地人民法院提起诉讼。',
      '乙方阅读全文并提交本人信息后，协议即生效。协议以电子形式保存，乙方可以随时在“我的协议”中查看。',
    ],
  },
]

const restudyClause = (times: number): Clause => ({
  title: '免费重学',
  points: [
    `乙方参加了当年考试但没有通过的，可以申请免费重学本课程，共${times}次。每次重学的有效期为365天。`,
    '申请时需提交报考证明，例如准考证或者报名成功的截图，最多三张。照片应当清楚，能看出姓名和考试科目。',
    '甲方在3个工作日内审核。证明不清楚、与本人不符，或者没有实际报考的，不能重学。',
  ],
})

export interface AgreementFacts {
  school: string
  course: string
  /**
   * Without a unit: the table writes 元 behind it.
   */
  price: string
  end: string
  /**
   * Zero means no restudy. It changes the title and the clauses alike, so both functions need the
   * same number.
   */
  restudies: number
}

/**
 * Asks for `restudies` alone, so a caller need not know the price or the end to name an agreement.
 */
export const titleOf = ({ restudies }: Pick<AgreementFacts, 'restudies'>): string => (restudies ? '课程服务及免费重学协议' : '课程服务协议')

/** HTML */
export function textOf({ school, course, price, end, restudies }: AgreementFacts): string {
  // With a restudy the clauses become nine: 免费重学 is the third, and 乙方账号的使用 moves from third to
  // fourth. The slices are copies, so `clauses` itself keeps its eight for the next agreement.
  const all = restudies ? [...clauses.slice(0, 2), restudyClause(restudies), ...clauses.slice(2)] : clauses
  // The numeral is picked by index, 0 giving 一, and there are ten of them: an eleventh clause
  // would be headed 第undefined条.
  const body = all.map(
    ({ title, points }, index) =>
      `<h3>第${'一二三四五六七八九十'[index]}条　${title}</h3><ol>${points.map((point) => `<li>${point}</li>`).join('')}</ol>`,
  )
  return `<p><strong>甲方：</strong>${school}<br><strong>乙方：</strong>提交本人信息的学员</p>
<p>乙方向甲方购买以下课程。为了明确双方的权利和义务，双方经协商一致，订立本协议。</p>
<table style="width:100%"><tbody><tr><td style="width:5em">课程</td><td>${course}</td></tr><tr><td>金额</td><td>${price}元</td></tr><tr><td>有效期至</td><td>${end}</td></tr></tbody></table>
${body.join('')}<p>请您逐条阅读。对内容有疑问的，可以先联系客服，再决定是否签署。</p>`
}
