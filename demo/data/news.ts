/** News of the school. {major} and {year} are filled in where an article is about one exam. */

export interface NewsType {
  /**
   * Has one digit for the headings listed below, and two for what stands under them. A child's
   * number is ten times its parent's plus its place counted from one: the second name under 2 has
   * index 1, so 2 * 10 + 1 + 1 = 22. This holds for at most nine children. A tenth under 2 would
   * get 30, which no longer begins with 2, and an eleventh would get 31, the number of the first
   * child of 3.
   */
  newsTypeId: number
  /**
   * Only a label: articles point to a type by its number, so rewording this leaves them where they
   * are.
   */
  typeName: string
  /**
   * Goes one level deep, as an entry here has no children of its own. A type that is built without
   * further names gets an empty array, so a loop over it needs no check for a missing value.
   */
  children: { newsTypeId: number; typeName: string }[]
}

/** The id of one below another begins with that one's. */
const newsType = (newsTypeId: number, typeName: string, ...below: string[]): NewsType => ({
  newsTypeId, typeName, children: below.map((name, index) => ({ newsTypeId: newsTypeId * 10 + index + 1, typeName: name })),
})

/**
 * The leading digits are written by hand, but the numbers below them come from the order of the
 * names: 11 to 13, 21 and 22, 31 and 32. Articles repeat these numbers as plain literals, which
 * the compiler doesn't compare with this list. Putting a name in front of another would therefore
 * move existing articles under a different heading without any error; add names at the end of
 * their row.
 */
export const newsTypes: NewsType[] = [
  newsType(1, '考试资讯', '报名通知', '政策解读', '成绩证书'),
  newsType(2, '备考经验', '学习方法', '考点整理'),
  newsType(3, '学校动态', '开课通知', '学员服务'),
]

/**
 * Holds no id, since `articleId` works it out from the place in the array. The third article
 * (place 2) of major 1404 gets 1404 * 100 + 2 + 1 = 140403. Removing or moving an entry thus
 * changes the ids of those after it. Each major has room for a hundred places: place 100 would
 * give 140501, which is also the first id of major 1405.
 */
export interface Article {
  /**
   * Braces without a dollar sign are ordinary text to TypeScript, so a misspelt placeholder
   * compiles and stays in the title as it is.
   */
  title: string
  /**
   * None of the summaries here contains a placeholder, unlike the titles and paragraphs.
   */
  memo: string
  /** One below a type of news. */
  type: number
  /** The only one that it is about. */
  province?: string
  /** Picture at the head of the text and in lists. */
  picture?: number
  /**
   * Counted back in days instead of being a fixed date, so the spacing between articles stays the
   * same as time passes. The arrays aren't sorted by it: `majorNews` begins with 1, 4, 6, 3. Sort
   * a copy for display, because `sort` works in place and would change the places from which ids
   * are made. Between the two lists, 2 and 5 occur twice, so a merged list has ties.
   */
  daysAgo: number
  /**
   * Belongs to the shared entry, so every major starts from the same figure.
   */
  readNum: number
  /**
   * In reading order, one entry for each paragraph. Some contain markup, such as the bold openings
   * in the first article, so escaping the text would show the tags to the reader.
   */
  paragraphs: string[]
}

/** Written anew for every major; a lesson can be one of them, so new ones go to the end. */
export const majorNews: Article[] = [
  {
    title: '{year}年{major}备考时间表：从今天到考前怎么安排',
    memo: '把备考分成三个阶段，每天两小时也能学完。',
    type: 21, picture: 1, daysAgo: 1, readNum: 3261,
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
    type: 11, picture: 2, daysAgo: 4, readNum: 2087,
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
    type: 22, picture: 3, daysAgo: 6, readNum: 4512,
    paragraphs: [
      '讲师团队对近几年的{major}试题做了梳理，发现不少考点几乎年年出现。',
      '复习时先看考查频率高的章节，再补边角内容；同一考点至少做三道不同角度的题。',
      '完整的考点清单可在“资料下载”中查看。',
    ],
  },
  {
    title: '湖南{year}年{major}报名审核：三种情况要到现场',
    memo: '网上核验没通过的，请在截止前三天去现场。',
    type: 11, province: '湖南', picture: 2, daysAgo: 3, readNum: 1206,
    paragraphs: [
      '湖南考生在网上提交{major}报名信息后，一般一个工作日内会有核验结果。',
      '学历在境外取得、姓名有过变更、工作单位不在省内的，需要带原件到现场审核。',
      '现场审核的地点以报名系统里显示的为准，去之前请先电话确认。',
    ],
  },
  {
    title: '湖南考区提醒：{major}准考证照片要重新核对',
    memo: '部分考点今年启用人脸识别，照片不清晰的请尽早更换。',
    type: 11, province: '湖南', picture: 1, daysAgo: 7, readNum: 864,
    paragraphs: [
      '湖南部分考点今年启用人脸识别入场。',
      '请登录报名系统看一看自己的照片：五官清楚、没有反光即可。',
      '需要更换的，请在准考证打印开始前提交。',
    ],
  },
  {
    title: '湖北{year}年{major}考点安排与乘车指南',
    memo: '三个考区的交通方式和提前到场时间。',
    type: 11, province: '湖北', picture: 3, daysAgo: 5, readNum: 973,
    paragraphs: [
      '湖北今年设三个考区，准考证上会写明具体考点。',
      '考点周边不提供停车位，建议乘坐公共交通，提前四十分钟到场。',
    ],
  },
  {
    title: '{year}年{major}大纲有哪些变化',
    memo: '新增内容不多，已经学过的章节不用重来。',
    type: 12, picture: 4, daysAgo: 9, readNum: 5120,
    paragraphs: [
      '{year}年{major}大纲与上一年相比，主体结构没有变化。',
      '新增的内容集中在最近更新的法规和标准，课程里已经补充了对应的讲解。',
      '已经学完旧版课程的学员，只需要再看“延伸阅读”里的更新说明。',
    ],
  },
  {
    title: '{major}补贴申领：证书到手后别忘了这一步',
    memo: '符合条件的在职人员可以申请技能提升补贴。',
    type: 12, picture: 5, daysAgo: 12, readNum: 2740,
    paragraphs: [
      '取得{major}相关证书后，缴纳失业保险满一年的在职人员，可以向参保地申请技能提升补贴。',
      '申请期限一般是发证之日起十二个月内，具体标准以当地公布的为准。',
    ],
  },
  {
    title: '{major}成绩什么时候出？怎样申请复核',
    memo: '成绩公布后有十天的复核申请期。',
    type: 13, picture: 6, daysAgo: 14, readNum: 3318,
    paragraphs: [
      '{major}成绩一般在考试结束两个月后公布。',
      '对成绩有疑问的，可以在公布后十天内申请复核。复核只核对有无漏判和加分错误，不重新评卷。',
    ],
  },
  {
    title: '电子证书和纸质证书：{major}两种都有用',
    memo: '电子证书可以自己下载，效力相同。',
    type: 13, daysAgo: 17, readNum: 1582,
    paragraphs: [
      '{major}证书同时提供电子版和纸质版，两者效力相同。',
      '投标、注册等需要原件的场合，请提前领取纸质证书。',
    ],
  },
  {
    title: '零基础学{major}，第一周应该做什么',
    memo: '先看目录，再听入门课，最后做二十道题。',
    type: 21, picture: 4, daysAgo: 10, readNum: 4266,
    paragraphs: [
      '第一周不要急着背书。先用半小时把教材目录看一遍，知道要学什么。',
      '接着听完入门课，最后做二十道基础题，看看自己的起点在哪里。',
      '有了起点，再按自己的时间排计划。',
    ],
  },
  {
    title: '一位宝妈的{major}备考日记',
    memo: '孩子睡后的一小时，也能学完整本教材。',
    type: 21, picture: 1, daysAgo: 15, readNum: 6023,
    paragraphs: [
      '小林备考{major}时，孩子刚满一岁。她每天只有晚上九点到十点这一个小时。',
      '她的办法是把一节课拆成两次听，第二天早上用十分钟回想。',
      '四个月后，她一次通过了全部科目。',
    ],
  },
  {
    title: '{major}案例题总丢分？先练会审题',
    memo: '把问题抄在草稿纸上，答案就不会跑偏。',
    type: 22, picture: 2, daysAgo: 18, readNum: 3879,
    paragraphs: [
      '案例题丢分，多半不是不会，而是没看清问的是什么。',
      '先把问题抄在草稿纸上，圈出“谁、什么时候、做什么”，再回到材料里找依据。',
    ],
  },
  {
    title: '{major}十个最容易记混的概念',
    memo: '对比着记，比单独背省一半时间。',
    type: 22, picture: 3, daysAgo: 20, readNum: 4107,
    paragraphs: [
      '讲师把{major}教材里最容易混淆的十组概念放在一起做了对比。',
      '每组先看不同点，再看共同点；第二天只看左边，说出右边。',
    ],
  },
  {
    title: '{major}新班开课：本周六晚八点第一讲',
    memo: '报名的学员会收到短信提醒，错过可以看回放。',
    type: 31, picture: 4, daysAgo: 2, readNum: 1450,
    paragraphs: [
      '{major}新一期班级本周六晚八点开课，第一讲介绍全年的学习安排。',
      '报名的学员会提前一小时收到短信提醒；临时有事也不要紧，第二天就能看回放。',
    ],
  },
  {
    title: '{major}面授集训营开始预约',
    memo: '小班上课，老师当面批改。',
    type: 31, picture: 6, daysAgo: 11, readNum: 921,
    paragraphs: [
      '考前集训营为期两天，每班不超过四十人，由主讲老师当面批改模拟卷。',
      '名额有限，请在“面授讲座”里预约。',
    ],
  },
  {
    title: '{major}学员怎样申请延长听课时间',
    memo: '没考过的学员可以在有效期内申请。',
    type: 32, picture: 5, daysAgo: 21, readNum: 1733,
    paragraphs: [
      '因为工作或身体原因没能参加{major}考试的学员，可以在课程有效期内申请延长。',
      '申请时请准备好准考证或成绩截图，班主任会在两个工作日内回复。',
    ],
  },
]

/** For everybody. */
export const generalNews: Article[] = [
  {
    title: '上班族备考：每天两小时怎样最有效',
    memo: '把整块时间留给听课，把零碎时间留给做题。',
    type: 21, picture: 4, daysAgo: 2, readNum: 5890,
    paragraphs: [
      '下班后的精力有限，关键是把事情分开：整块时间听课，零碎时间做题。',
      '早上通勤时复习昨天的错题，午休做一组每日一练，晚上安静地听一节新课。',
      '每周留半天休息，比硬撑更容易坚持到考试。',
    ],
  },
  {
    title: '谨防冒充老师的诈骗：学校不会私下收费',
    memo: '凡是要求私下转账、索要验证码的，都不是我们的老师。',
    type: 32, picture: 5, daysAgo: 5, readNum: 7214,
    paragraphs: [
      '近期有人冒充班主任，以“退费”“补缴考务费”为由联系学员。',
      '学校不会通过私人账户收费，也不会向您索要短信验证码。',
      '如有疑问，请通过应用内的客服核实。',
    ],
  },
  {
    title: '考试当天清单：这些东西前一晚就装好',
    memo: '准考证、身份证、文具，再加一瓶水。',
    type: 21, picture: 6, daysAgo: 8, readNum: 1935,
    paragraphs: [
      '前一晚把准考证和身份证放进同一个袋子，核对考点地址与进场时间。',
      '当天提前一小时出门，留出堵车的余地。',
      '进场后先看完全卷，再从最有把握的题做起。',
    ],
  },
  {
    title: '课程可以在哪些设备上看？一个账号最多两台',
    memo: '换新手机前，先在旧手机上退出登录。',
    type: 32, picture: 2, daysAgo: 13, readNum: 2260,
    paragraphs: [
      '同一个账号可以在两台手机上学习，进度会自动同步。',
      '换新手机之前，请先在旧手机的“登录设备管理”里退出。',
    ],
  },
  {
    title: '做题总是粗心？试试这个三步检查法',
    memo: '读题、选项、单位，各看一眼。',
    type: 21, picture: 3, daysAgo: 16, readNum: 3420,
    paragraphs: [
      '交卷前留五分钟，按三步检查：题目问的是“正确”还是“错误”；选项有没有看漏；计算题的单位对不对。',
      '坚持两周，粗心丢的分能少一半。',
    ],
  },
  {
    title: '职业资格证书可以抵扣个人所得税',
    memo: '取得证书当年可按规定享受专项附加扣除。',
    type: 12, picture: 4, daysAgo: 19, readNum: 4875,
    paragraphs: [
      '在职人员取得职业资格证书的当年，可以按规定享受继续教育专项附加扣除。',
      '请在个人所得税应用里填写证书编号和发证机关。',
    ],
  },
]

/** The id that an article about an exam has, by its place above; those for everybody count from 1. */
export const articleId = (majorId: number, place: number): number => majorId * 100 + place + 1
