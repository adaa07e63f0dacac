/** What the question bank's memberships offer, and what they cost. */

export interface Benefit {
  code: string
  name: string
  subName: string
  /** File name of its picture; the app has pictures of its own for the others. */
  picture?: string
  /** Rich text. */
  content?: string
}

/** In the order in which they are compared. */
export const benefits: Benefit[] = [
  {
    code: 'B100', name: '章节练习', subName: '全部试题', picture: 'zhangjie',
    content: '<p>按教材章节逐点练习，每道题都有答案和解析。</p><p>未开通会员时，每个知识点可免费练习前30%的试题。</p>',
  },
  { code: 'B101', name: '顺序练习', subName: '一题不漏', content: '<p>按教材顺序做完一科的全部试题，随时可以接着上次继续。</p>' },
  { code: 'A100', name: '名师答疑', subName: '有问必答', picture: 'dayi', content: '<p>做题时遇到不懂的地方，可以直接向老师提问，老师会在一个工作日内回复。</p>' },
  { code: 'A101', name: '视频解析', subName: '听懂难题', content: '<p>重点难题配有老师讲解的视频，看文字看不明白的，听一遍就懂。</p>' },
  { code: 'A102', name: '精简试题', subName: '少做巧做', content: '<p>老师从全部试题里挑出最有代表性的部分，适合复习时间不多的学员。</p>' },
  { code: 'A103', name: '随机组题', subName: '打乱顺序' },
  { code: 'B105', name: '智能组卷', subName: '自选考点', picture: 'zujuan', content: '<p>选择想练的知识点、难度和题量，马上得到一份自己的试卷。</p><ul><li>每份会员可组卷20次</li><li>分享给好友可再得1次</li></ul>' },
  { code: 'B106', name: '每日一练', subName: '天天进步', picture: 'meiri', content: '<p>每天一组新题，打卡记录学习天数。</p>' },
  { code: 'B108', name: '组队模考', subName: '结伴备考', content: '<p>和同学组队参加模考大赛，互相督促。</p>' },
  { code: 'B109', name: '智能评测', subName: '找出弱项', content: '<p>用一套评测题找出薄弱的知识点，得到自己的评测报告。</p>' },
  { code: 'B110', name: '高频错题', subName: '专攻易错', content: '<p>汇总全体学员最容易做错的试题，考前重点突破。</p>' },
  { code: 'B111', name: '定时考试', subName: '同场竞技', content: '<p>参加学校组织的定时考试，查看自己的排名。</p>' },
]

export interface Tier {
  name: string
  level: number
  /** Whether it counts for single subjects, or for a whole exam; the free one is everybody's. */
  covers: 'subject' | 'major' | 'free'
  /** By code, with what its column says in place of a tick. */
  benefits: Record<string, string>
  /** Names of the periods that it is sold for: so many months, for so much of its price. */
  periods: [name: string, months: number, share: number][]
  /** For a year, in yuan. */
  price: number
  remark?: string
}

const all = (special: Record<string, string> = {}): Record<string, string> =>
  Object.fromEntries(benefits.map(({ code }) => [code, special[code] ?? '']))

const some = (codes: string, special: Record<string, string> = {}): Record<string, string> =>
  Object.fromEntries(codes.split(' ').map((code) => [code, special[code] ?? '']))

const counted = { A100: '20次', B105: '20次' }

const free: Tier = { name: '免费', level: 0, covers: 'free', benefits: some('B100', { B100: '前30%' }), periods: [], price: 0 }

const usual: Tier[] = [
  free,
  {
    name: '单科', level: 1, covers: 'subject', price: 99.9,
    benefits: some('B100 B101 A100 A101 A102 A103 B105 B106', counted),
    periods: [['半年', 6, 0.6], ['一年', 12, 1]],
    remark: '按科目开通，适合只差一两科的学员。有效期内可不限次数练习所选科目的全部试题，名师答疑和智能组卷各20次。',
  },
  {
    name: '全科', level: 2, covers: 'major', price: 239.7, benefits: all(counted),
    periods: [['半年', 6, 0.6], ['一年', 12, 1]],
    remark: '一次开通当前考试的全部科目，享受题库的全部权益。',
  },
]

const three: Tier[] = [
  free,
  { name: '基础', level: 1, covers: 'subject', price: 59.9, benefits: some('B100 B101 B106'), periods: [['一年', 12, 1]], remark: '练习所选科目的全部试题。' },
  {
    name: '进阶', level: 2, covers: 'subject', price: 128, periods: [['一季', 3, 0.4], ['一年', 12, 1]],
    benefits: some('B100 B101 A100 A101 A102 B105 B106', counted),
    remark: '在基础会员之上，增加名师答疑、视频解析和智能组卷。',
  },
  { name: '尊享', level: 3, covers: 'major', price: 298, benefits: all(counted), periods: [['一年', 12, 1]], remark: '全部科目，全部权益。' },
]

/** By major; all others have the usual ones. */
const others: Record<number, Tier[]> = { 1404: three, 1205: [free] }

export const tiersFor = (majorId: number): Tier[] => others[majorId] ?? usual
