import { thisYear } from '../dates'
import { everyBargain, type FormerBargain } from './activities'
import { everyAgreement, ordered, type Review } from './agreements'
import { fullCart, type Carted } from './carts'
import { learnersFeedback, type FormerFeedback } from './feedback'
import { activityOrders, bookOrders, formerOrders, type FormerOrder } from './orders'
import { manyFriends, type FormerWithdrawal, type Friend } from './promotion'
import { dailyNotes, dailyQuestions, type Noted, type OwnQuestion } from './remarks'
import { longBill, type FormerBooking } from './wallet'

/** The people who can sign in from the start. `npm start` lists them at /demo; each journey gets a copy of its own. */

export interface Person {
  /** What can be seen with this account. */
  about: string
  account: string
  /** Empty: none bound yet. */
  phone: string
  nickname: string
  /** Every school that knows the account; at each of them it is a member of its own. */
  schools: number[]
  majorId?: number
  /** Further exams they prepare for. */
  intentions?: number[]
  /** `age`: how many days ago they have got it. */
  courses?: { courseId: number; age?: number }[]
  /** Where they have stopped in which lesson of a course, in seconds, and how many days ago; the last watched first. */
  watched?: { courseId: number; lesson: number; playTime: number; ago?: number }[]
  /** Courses that they have watched to their end. */
  finished?: { courseId: number; ago: number }[]
  /** Courses of the yearly training with an exam at their end: passed, failed, or still to be sat. */
  trainingExams?: { courseId: number; isPassed?: boolean }[]
  /** Uses the app's edition for the yearly training. */
  siteType?: number
  /** Answers to their questions that they haven't read. */
  unreadAnswers?: number
  /** How many questions to teachers their question-bank membership has left. */
  questionsLeft?: number
  /** What they have written down at which second of a lesson, the newest first; at a lecture there is neither. */
  notes?: Noted[]
  /** What they have asked about a lesson, the newest first. */
  questions?: OwnQuestion[]
  /** Live lessons and lectures that they have booked. */
  bookings?: number[]
  /** Courses whose agreement they have signed; others that were ordered with one wait for them. */
  signedAgreements?: { courseId: number; review?: Review }[]
  /** Courses whose contract they have signed; others that come with one wait for them. */
  signedContracts?: number[]
  /** Of this course's contract they have handed in some materials. */
  materials?: number
  /** Of their orders, by course. */
  invoices?: { courseId: number; applyStatus: number }[]
  /** Has used up the phones that one account may sign in on. */
  phonesUsedUp?: true
  /** Also learns on a computer. */
  hasComputer?: true
  /** Products that they have marked in the shop. */
  favourites?: number[]
  /** Pays member prices in the shop. */
  vip?: true
  /** Beside what their sign-ins and the orders listed here have brought. */
  experience?: number
  /** Follows the school's official account. */
  subscribed?: true
  /** What they have written to the school, the newest first; the school has answered. */
  feedback?: FormerFeedback[]
  /** Has read the school's warning of fraud, which greets everybody else who owns a course. */
  warned?: boolean
  /** What their question-bank membership counts for, the benefits that it lacks, and subjects for which it has expired. Who has one has practised already. */
  membership?: { subjects: number[]; without?: string[]; expired?: number[] }
  /** How many wrong questions wait in their error book, by subject. They have cleared others, and marked favourites. */
  mistakes?: Record<number, number>
  /** On how many days up to yesterday they have done the daily practice of their membership's first subject, and nothing else. */
  dailyDays?: number
  /** How many barriers they have cleared in the running contest, and how often they have tried the next one today, by subject. */
  barriers?: Record<number, [cleared: number, tries: number]>
  /** Their teams in the contests, by the contest's id: who has won did better than all others. */
  teams?: { contest: number; subject: number; state: 'waiting' | 'complete' | 'sat' | 'won' }[]
  /** Subjects of which they have passed or failed a mock exam. */
  exams?: Record<number, boolean>
  /** As on their identity card. */
  identity?: { name: string; cardNumber: string }
  /** In yuan. */
  balance?: number
  /** Whom they have brought to the school, and the commission that they have asked for; the newest first. */
  friends?: Friend[]
  withdrawals?: FormerWithdrawal[]
  /** Earlier changes of the balance, beside those by orders. */
  bill?: FormerBooking[]
  /** Can't put money into their balance. */
  withoutRecharge?: true
  points?: number
  /** On how many days up to yesterday they have signed in. */
  signIns?: number
  /** Tries at the lottery each day, 3 unless it says otherwise, and the prizes that come first. */
  draws?: number
  luck?: number[]
  /** Received ones. */
  coupons?: number[]
  /** What is in their cart, the newest last. */
  cart?: Carted[]
  /** What they have ordered before, the newest first. */
  orders?: FormerOrder[]
  /** The newest first. */
  bargains?: FormerBargain[]
  /** The number of the district, and where there; the first is the default one. */
  addresses?: { district: number; detail: string }[]
  /** Subjects that they don't want to see. */
  hiddenSubjects?: number[]
  /** The school waits for their answers to its survey. */
  surveyed?: true
}

/** An evening's lessons of a course, each with the second where it was left; the last watched first. */
const evening = (ago: number, courseId: number, lessons: [lesson: number, playTime: number][]) =>
  lessons.map(([lesson, playTime]) => ({ courseId, lesson, playTime, ago }))

/** Everybody's password. */
export const PASSWORD = 'Xuexi123'

export const people = {
  learner: {
    about: '普通学员，还没有课程',
    account: 'xiaoman', phone: '19900000001', nickname: '林小满', schools: [1184], majorId: 1401, intentions: [1404],
  },
  owner: {
    about: '已购课程（套餐、两个年份、直播、学习条件、三天前购买、已过期），有学习记录、题库会员，会看到安全提醒；收藏的一本书已下架',
    account: 'zhouyan', phone: '19900000002', nickname: '周砚', schools: [1184], majorId: 1101, intentions: [1103, 1104], vip: true,
    courses: [
      { courseId: 110101 }, { courseId: 110103 }, { courseId: 110131 }, { courseId: 110150 }, { courseId: 110301 },
      { courseId: 110403 }, { courseId: 110404, age: 3 }, { courseId: 110405, age: 400 },
    ],
    watched: [
      { courseId: 110103, lesson: 4, playTime: 307 }, { courseId: 110103, lesson: 3, playTime: 114 },
      { courseId: 110131, lesson: 5, playTime: 40 }, { courseId: 900110131, lesson: 3, playTime: 65 },
      { courseId: 110405, lesson: 1, playTime: 90 },
    ],
    notes: [
      { courseId: 110103, lesson: 4, second: 128, content: '三个关键词：时间、条件、例外。考前再看一遍。', hard: true },
      { courseId: 110103, lesson: 1, second: 44, content: '听不懂先往下走，例题会讲清楚。' },
    ],
    bookings: [110109], favourites: [2007, 2102], experience: 460,
    membership: { subjects: [11011, 11012, 11013, 11014] },
  },
  daily: {
    about: '每天学习：两个专业的课程和直播，几周的听课记录，笔记、提问和未读消息；一门课程即将到期，已关注公众号，抽奖次数已用完',
    account: 'jianghe', phone: '19900000010', nickname: '江禾', schools: [1184], majorId: 1101, intentions: [1104],
    vip: true, experience: 1280, signIns: 3, draws: 0, subscribed: true, unreadAnswers: 3, hasComputer: true, feedback: learnersFeedback,
    orders: [...ordered([{ courseId: 110430, ago: 2 }]).orders, ...bookOrders],
    courses: [
      { courseId: 110405, age: 400 }, { courseId: 110101, age: 90 }, { courseId: 110107, age: 88 }, { courseId: 110136, age: 80 },
      { courseId: 110427, age: 380 }, { courseId: 900110431, age: 345 }, { courseId: 110404 }, { courseId: 110406 }, { courseId: 110455 },
      { courseId: 110449, age: 30 }, { courseId: 110403, age: 12 }, { courseId: 110430, age: 2 },
    ],
    watched: [
      ...evening(1, 110103, [[6, 75], [5, 120], [4, 480], [3, 120]]),
      ...evening(2, 110404, [[10, 52], [9, 120], [8, 120], [7, 120], [6, 120], [5, 88], [4, 480], [3, 120], [2, 120]]),
      ...evening(4, 110104, [[5, 33], [4, 390], [3, 120]]),
      ...evening(5, 110107, [[4, 210], [3, 120]]),
      ...evening(8, 110455, [[3, 64], [2, 120], [1, 120]]),
      ...evening(9, 110103, [[2, 120], [1, 97]]),
      ...evening(13, 110406, [[5, 120], [4, 480], [3, 45]]),
      ...evening(20, 900110431, [[4, 300], [3, 120]]),
      ...evening(27, 110405, [[2, 120], [1, 120]]),
      ...evening(34, 110136, [[4, 260], [3, 120]]),
    ],
    bookings: [110109, 110140, 110411, 110161], notes: dailyNotes, questions: dailyQuestions,
  },
  unsigned: {
    about: '有两份合同待签署，签好后才能学习；还有一份已签署',
    account: 'heqing', phone: '19900000003', nickname: '何青', schools: [1184], majorId: 1301, intentions: [1302], signedContracts: [130202],
    courses: [{ courseId: 130102 }, { courseId: 130115 }, { courseId: 130202 }],
  },
  phoneless: {
    about: '未绑定手机号，未开放余额充值',
    account: 'suhe', phone: '', nickname: '苏禾', schools: [1184], majorId: 1201, withoutRecharge: true,
  },
  selfStudy: {
    about: '自考学员（湖南，汉语言文学）',
    account: 'tangli', phone: '19900000005', nickname: '唐梨', schools: [1184], majorId: 431101, intentions: [431202],
  },
  phonesUsedUp: {
    about: '登录设备已达上限，在登录页会被拒绝',
    account: 'fangzhou', phone: '19900000006', nickname: '方舟', schools: [1184], majorId: 1102, phonesUsedUp: true,
  },
  branches: {
    about: '远航职业培训学校的两个分校都有此账号，在登录页要先选分校',
    account: 'luxing', phone: '19900000007', nickname: '陆行', schools: [901, 902], majorId: 1502,
  },
  otherSchool: {
    about: '远航职业培训学校学员；微信支付在浏览器里完成',
    account: 'yezhi', phone: '19900000008', nickname: '叶知', schools: [900], majorId: 1601,
    courses: [{ courseId: 160101 }], watched: [{ courseId: 160102, lesson: 1, playTime: 14 }], addresses: [{ district: 330106, detail: '文三路90号' }],
  },
  allRound: {
    about: '晨屿学堂学员，执业药师和施工员；有做题记录',
    account: 'yufan', phone: '19900000044', nickname: '余帆', schools: [600], majorId: 1301, intentions: [1501],
    membership: { subjects: [13011, 13012, 13013, 13014] },
  },
  trainee: {
    about: '远航职业培训学校学员，继续教育：公需课考试待考、合格、未合格各一场，合格的年度有学时证书',
    account: 'mulan', phone: '19900000043', nickname: '沐岚', schools: [900], majorId: 1502, siteType: 1,
    identity: { name: '沐岚', cardNumber: '330106199205184527' },
    courses: [thisYear, thisYear - 1].map((year) => ({ courseId: year * 100 + 1 })),
    finished: [
      { courseId: thisYear * 100 + 4, ago: 3 }, { courseId: thisYear * 100 + 5, ago: 6 }, { courseId: (thisYear - 1) * 100 + 4, ago: 40 },
    ],
    trainingExams: [
      { courseId: thisYear * 100 + 4 }, { courseId: thisYear * 100 + 5, isPassed: false }, { courseId: (thisYear - 1) * 100 + 4, isPassed: true },
    ],
  },
  buyer: {
    about: '有余额、积分、优惠券和两个收货地址',
    account: 'wenqiu', phone: '19900000009', nickname: '温秋', schools: [1184], majorId: 1101, balance: 500, points: 1200,
    coupons: [61, 64],
    addresses: [{ district: 430104, detail: '麓山南路12号3栋' }, { district: 650102, detail: '解放北路8号' }],
  },
  subjectMember: {
    about: '初级会计学员，只有《初级会计实务》的题库会员，不含章节练习（B100）和视频解析（A101）；有做题记录',
    account: 'baimiao', phone: '19900000016', nickname: '白苗', schools: [1184], majorId: 1401, vip: true,
    membership: { subjects: [14011], without: ['B100', 'A101'] },
  },
  bookkeeper: {
    about: '会计上岗考核学员：有章节真题；题库会员不含顺序练习（B101）、精简试题（A102）和随机组题（A103），答疑只剩一次；有做题记录',
    account: 'qinmu', phone: '19900000017', nickname: '秦牧', schools: [1184], majorId: 2, intentions: [1401], questionsLeft: 1,
    membership: { subjects: [21, 22], without: ['B101', 'A102', 'A103'] },
  },
  reviewer: {
    about: '初级会计学员，三个科目都有错题（其中一科23题）、已消灭的错题和收藏；《初级会计实务》的题库会员生效中，《经济法基础》的已过期',
    account: 'luwen', phone: '19900000019', nickname: '陆闻', schools: [1184], majorId: 1401, intentions: [1101],
    membership: { subjects: [14011], expired: [14012] }, mistakes: { 14011: 23, 14012: 4, 11011: 3 },
  },
  punctual: {
    about: '连续三十天每日一练，在《工程经济》的打卡排行榜前三名；题库会员不含组队模考（B108）',
    account: 'chengzhi', phone: '19900000041', nickname: '程知夏', schools: [1184], majorId: 1101,
    membership: { subjects: [11011, 11012, 11013, 11014], without: ['B108'] }, dailyDays: 30,
  },
  challenger: {
    about: '闯关大赛的四种进度：还在第一关；已过三关、剩两张复活卡；复活卡用完；只剩最后一关',
    account: 'guchuan', phone: '19900000031', nickname: '顾川', schools: [1184], majorId: 1101,
    barriers: { 11012: [3, 2], 11013: [1, 4], 11014: [5, 0] },
  },
  teammate: {
    about: '模考大赛的四种进度：还没组队、等待队友、组队成功、已交卷；上一期得了第一名',
    account: 'jiyun', phone: '19900000051', nickname: '季云', schools: [1184], majorId: 1101,
    membership: { subjects: [11011, 11012, 11013, 11014] },
    teams: [
      { contest: 2, subject: 11014, state: 'won' }, { contest: 3, subject: 11012, state: 'waiting' },
      { contest: 3, subject: 11013, state: 'complete' }, { contest: 3, subject: 11014, state: 'sat' },
    ],
  },
  surveyed: {
    about: '没有题库会员，隐藏了一个科目，进入题库时会看到待填写的问卷',
    account: 'shenyan', phone: '19900000018', nickname: '沈砚', schools: [1184], majorId: 1104,
    hiddenSubjects: [11042], surveyed: true,
  },
  proven: {
    about: '学时证明：三个科目的考试情况分别为合格、不合格和无；最近学的是套餐赠送的课程',
    account: 'jixing', phone: '19900000042', nickname: '纪行', schools: [1184], majorId: 1101, courses: [{ courseId: 110101 }],
    watched: [...evening(1, 110504, [[4, 480], [3, 120]]), ...evening(2, 110103, [[5, 120], [4, 480], [3, 120]]), ...evening(3, 110104, [[4, 300], [3, 120]])],
    exams: { 11011: true, 11012: false }, identity: { name: '纪行', cardNumber: '430104199003072416' },
  },
  applicant: {
    about: '学校表单：课程和套餐的学习条件；合同资料每种状态各有一份；发票每种状态各有一张',
    account: 'heyao', phone: '19900000023', nickname: '何窈', schools: [1184], majorId: 1103, signedContracts: [110302], materials: 110302,
    ...ordered([
      { courseId: 110318, ago: 1, state: 'unpaid' },
      { courseId: 110302, ago: 12 },
      { courseId: 110304, ago: 13, invoice: 1 },
      { courseId: 110316, ago: 14, invoice: 2 },
      { courseId: 110317, ago: 15, invoice: 3 },
      { courseId: 110303, ago: 16, invoice: 4 },
      { courseId: 110306, ago: 20, state: 'refunded' },
    ]),
  },
  signer: {
    about: '课程协议：每种状态各有一份；两份合同待签署；十多个课程订单，其中两个待付款',
    account: 'songyuan', phone: '19900000022', nickname: '宋沅', schools: [1184], majorId: 1104, intentions: [1101], balance: 3000,
    addresses: [{ district: 430104, detail: '阜埠河路21号' }], ...everyAgreement,
  },
  shopper: {
    about: '商城老顾客：二十多个待付款订单，其他状态的订单各有几个；购物车里有二十多种商品，其中一种规格已停售、一种已下架；有各种状态的优惠券、余额、佣金和很长的账单',
    account: 'guran', phone: '19900000020', nickname: '顾然', schools: [1184], majorId: 1101, vip: true, balance: 800, points: 300,
    friends: [{ ago: 45, orders: [[40, 365]] }], bill: longBill,
    courses: [{ courseId: 110102 }], signedContracts: [110102], coupons: [62, 61, 64, 66, 70, 71], orders: formerOrders, cart: fullCart,
    addresses: [{ district: 430104, detail: '桃子湖路8号2栋' }],
  },
  promoter: {
    about: '推广人：二十多位一级推广人，几个月的推广订单，各种状态的提现，两个排行榜上都有名次',
    account: 'qiaomu', phone: '19900000071', nickname: '乔木', schools: [1184], majorId: 1101,
    friends: manyFriends, withdrawals: [[2, 60, 0], [20, 100, 1], [35, 80, -1], [50, 120, 1]],
  },
  bargainer: {
    about: '商城活动：二十多个砍价，各种状态都有；三个拼团，进行中、已成团、未成团（还差十人）',
    account: 'xuyou', phone: '19900000024', nickname: '许柚', schools: [1184], majorId: 1401, balance: 600,
    addresses: [{ district: 430104, detail: '潇湘中路5号' }], bargains: everyBargain, orders: activityOrders,
  },
  collector: {
    about: '连续签到四十多天，有很长的积分明细，冻结积分，再签到一次就升为黄金会员；抽奖先中实物，再中课程',
    account: 'wenxi', phone: '19900000072', nickname: '闻溪', schools: [1184], majorId: 1101, vip: true, points: 860, signIns: 41, luck: [3, 7],
    experience: 78, mistakes: { 11011: 3 }, courses: [{ courseId: 110119 }],
    orders: [
      { ago: 2, state: 'unpaid', lines: [[2103, 2103]], points: 200 },
      { ago: 6, state: 'done', lines: [[2102, 2102]], points: 300 },
      { ago: 15, state: 'refunded', lines: [[2104, 2104]], points: 500 },
    ],
  },
  withoutWechat: {
    about: '暮禾助学中心学员：学校未开通微信支付，也没有在线客服；有余额和一个待付款订单',
    account: 'lanting', phone: '19900000021', nickname: '兰亭', schools: [300], majorId: 431101, balance: 100,
    orders: [{ ago: 1, state: 'unpaid', lines: [[2002, 2002]] }], addresses: [{ district: 430104, detail: '阜埠河路21号' }],
  },
  attendee: {
    about: '面授讲座：已预约四场，分别是正在进行、尚未开始、已结束和没有定时间的；有两份资料包',
    account: 'yubai', phone: '19900000061', nickname: '余柏', schools: [1184], majorId: 1101,
    bookings: [110157, 110114, 110161, 110160], courses: [{ courseId: 110162 }, { courseId: 110165 }],
  },
} satisfies Record<string, Person>

export type Who = keyof typeof people
