/** News of the school. {major} and {year} are filled in where an article is about one exam. */

export interface Article {
  title: string
  memo: string
  /** Picture at the head of the text and in lists. */
  picture: number
  daysAgo: number
  readNum: number
  paragraphs: string[]
}

/** Written anew for every major. */
export const majorNews: Article[] = [
  {
    title: '{year}年{major}备考时间表：从今天到考前怎么安排',
    memo: '把备考分成三个阶段，每天两小时也能学完。',
    picture: 1, daysAgo: 1, readNum: 3261,
    paragraphs: [
      '距离{year}年{major}考试还有一段时间，现在开始完全来得及。建议把备考分成三个阶段：',
      '<b>打基础。</b>跟着精讲课过一遍教材，每学完一章就做章节练习，不求快，但求每个知识点都见过。',
      '<b>抓重点。</b>用历年真题找出反复考的内容，把错题放进错题本，每周集中重做一次。',
      '<b>练手感。</b>考前一个月按考试时间做整套模拟卷，适应题量和节奏。',
      '通勤路上听一节课、睡前做十道题，坚持下来就是优势。',
    ],
  },
  {
    title: '{major}报名前先核对这四件事',
    memo: '证件照、学历、工作年限、联系方式，缺一不可。',
    picture: 2, daysAgo: 4, readNum: 2087,
    paragraphs: [
      '每年都有学员因为材料问题错过{major}报名。报名开始前，请先核对：',
      '1. 证件照是否符合尺寸与底色要求；',
      '2. 学历信息能否在线核验；',
      '3. 从业年限是否满足报考条件；',
      '4. 预留的手机号是否仍在使用。',
      '具体条件以当年官方报名公告为准。',
    ],
  },
  {
    title: '{major}高频考点整理：先拿稳这些分',
    memo: '讲师团队按历年考查频率整理，适合冲刺阶段使用。',
    picture: 3, daysAgo: 6, readNum: 4512,
    paragraphs: [
      '讲师团队对近几年的{major}试题做了梳理，发现不少考点几乎年年出现。',
      '复习时先看考查频率高的章节，再补边角内容；同一考点至少做三道不同角度的题。',
      '完整的考点清单可在“资料下载”中查看。',
    ],
  },
]

/** For everybody. */
export const generalNews: Article[] = [
  {
    title: '上班族备考：每天两小时怎样最有效',
    memo: '把整块时间留给听课，把零碎时间留给做题。',
    picture: 4, daysAgo: 2, readNum: 5890,
    paragraphs: [
      '下班后的精力有限，关键是把事情分开：整块时间听课，零碎时间做题。',
      '早上通勤时复习昨天的错题，午休做一组每日一练，晚上安静地听一节新课。',
      '每周留半天休息，比硬撑更容易坚持到考试。',
    ],
  },
  {
    title: '谨防冒充老师的诈骗：学校不会私下收费',
    memo: '凡是要求私下转账、索要验证码的，都不是我们的老师。',
    picture: 5, daysAgo: 5, readNum: 7214,
    paragraphs: [
      '近期有人冒充班主任，以“退费”“补缴考务费”为由联系学员。',
      '学校不会通过私人账户收费，也不会向您索要短信验证码。',
      '如有疑问，请通过应用内的客服核实。',
    ],
  },
  {
    title: '考试当天清单：这些东西前一晚就装好',
    memo: '准考证、身份证、文具，再加一瓶水。',
    picture: 6, daysAgo: 8, readNum: 1935,
    paragraphs: [
      '前一晚把准考证和身份证放进同一个袋子，核对考点地址与进场时间。',
      '当天提前一小时出门，留出堵车的余地。',
      '进场后先看完全卷，再从最有把握的题做起。',
    ],
  },
]
