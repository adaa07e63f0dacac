import type { Major } from './majors'

/** What the school tells about an exam, with the marks that its editor leaves. {major}, {year} and {fee} are filled in. */
export interface GuideItem {
  name: string
  details?: string
  below?: GuideItem[]
}

const line = (words: string): string => `<p style="line-height: 1.75em; text-indent: 2em;"><span style="font-size: 15px; color: rgb(51, 51, 51);">${words}</span></p>`
const cells = (...words: string[]): string => `<tr>${words.map((word) => `<td style="border: 1px solid rgb(221, 221, 221); padding: 6px 10px;">${word}</td>`).join('')}</tr>`

/** Each province has its own: what most of them ask for, by kind of exam, and of single exams by their major. */
const fees: Partial<Record<Major['kind'] | number, string>> = {
  exam: '每科约60—80元',
  announced: '每科约60—80元',
  job: '每人约200—500元',
  'self-study': '每科约30—60元',
  1201: '笔试每科约70—90元，面试约200—300元',
  1202: '每人约200—600元',
  1204: '客观题与主观题合计约200—300元',
  1302: '两科合计约130—200元',
  1303: '实践技能约200—300元，医学综合约200—300元',
  1401: '每科约50—70元',
  1403: '每科约70—100元',
}

export const feeOf = ({ majorId, kind }: Major): string => fees[majorId] ?? fees[kind] ?? ''

export const guide: GuideItem[] = [
  {
    name: '报名指南',
    below: [
      { name: '报名条件', details: line('报考{major}，请先核对学历与从业年限要求，具体以当年报名公告为准。') + line('学历需能在线核验；从业年限计算到报名当年的年底。') },
      { name: '报名流程', details: line('注册账号 → 填写信息 → 上传照片 → 资格核查 → 缴费 → 打印报名表。') + line('<strong>缴费成功才算报名完成</strong>，请保留缴费截图。') },
      { name: '报名费用', details: line('{major}考试费：<strong>{fee}</strong>。各地标准不同，以报名页面显示的金额为准。') + line('逾期未缴费的，视为放弃报名。') },
      { name: '报名材料', details: '<ol><li>身份证正反面照片</li><li>学历证书或学信网备案表</li><li>近期白底证件照</li><li>单位开具的工作年限证明</li></ol>' },
      { name: '常见问题', details: line('问：报名信息填错了怎么办？') + line('答：缴费前可以自行修改；缴费后请联系当地考试机构。') },
    ],
  },
  {
    name: '教材大纲',
    details: line('{year}年{major}沿用现行教材，新增内容以学校的更新说明为准。') +
      `<table><tbody>${cells('教材', '用途')}${cells('官方教材', '系统学习')}${cells('学校讲义', '课堂笔记与重点')}${cells('历年真题', '考前练习')}</tbody></table>`,
  },
  { name: '准考证', details: line('考前一周起在报名网站打印准考证，建议打印两份。') + line('准考证上的姓名、照片有误的，请在考前三天联系当地考试机构。') },
  { name: '考场须知', details: line('开考三十分钟后不得入场，开考两小时内不得交卷。') + line('手机、手表和计算器请按考场要求存放。') },
  { name: '成绩与证书' },
]
