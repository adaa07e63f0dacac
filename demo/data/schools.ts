import { BANNER_BOOK } from './products'

export interface Banner {
  blannerUrl: string
  /** A page of the app, a web page, or nothing. */
  toPath: string
}

export interface School {
  id: number
  /** Set for a branch: the school it belongs to. */
  headId?: number
  name: string
  fullName: string
  /** Which categories of majors it offers, in order; 19 is the self-study exam, 20 the public course with its years. */
  categories: number[]
  hotMajors: number[]
  /** Missing: the school has no home page of its own. */
  themeColor?: string
  /** Of that page; unless given it is 1. */
  layout?: number
  banners: Banner[]
  /** Those of the question bank; there may be none. */
  bankBanners?: Banner[]
  /** 1: trial lessons for members only; 2: none. Missing: for everybody. */
  auditionType?: number
  /** Number of its pictures, which a branch shares with its head. */
  logo: number
  phone: string
  wechat: string
  /** Has no online chat, only its service card. */
  withoutChat?: true
  /** Its shop only sends. */
  withoutPickup?: true
  /** Sells nothing online. */
  withoutSales?: true
  /** Takes no WeChat payment at all. */
  withoutWechatPay?: true
  /** Has no WeChat payment for apps, only the provider's pay page. */
  paysInBrowser?: true
  /** Offers no app of its own for download. */
  withoutApp?: true
  /** Learners can follow it there. */
  hasOfficialAccount?: true
  /** A code opens it, which here leads to the app. */
  hasMiniProgram?: true
  about: string
}

/** The platform's own school, served until a learner has found theirs. */
export const PLATFORM = 200

export const SELF_STUDY = 19
export const PUBLIC_COURSE = 20

const banner = (picture: number, toPath: string): Banner => ({ blannerUrl: `/static/images/banners/${picture}.svg`, toPath })

const yuanhang = {
  categories: [15, 16, PUBLIC_COURSE],
  hotMajors: [1502, 1601, 1501],
  themeColor: 'green',
  banners: [
    banner(4, '/demo/activity'),
    banner(5, '/packages/home/pages/courses/courses?type=5'),
    banner(6, '/packages/course/views/freeCourses/freeCourses'),
  ],
  auditionType: 1,
  logo: 900,
  phone: '400-000-0900',
  wechat: 'yuanhang-zhushou',
  withoutPickup: true as const,
  paysInBrowser: true as const,
  hasMiniProgram: true as const,
  about: '远航职业培训学校面向在岗人员开展岗位培训与继续教育，课程可在手机上随时学习，学时由学院统一登记。',
}

export const schools: School[] = [
  {
    id: 1184,
    name: 'Kestrom教育',
    fullName: 'Kestrom教育',
    categories: [11, 12, 13, 14, SELF_STUDY],
    hotMajors: [1101, 1401, 1301, 1201, 1103, 1204],
    themeColor: 'blue',
    banners: [
      banner(7, `/packages/shop/pages/goods_details/index?id=${BANNER_BOOK}`),
      banner(2, '/packages/exam/everyDay/everyDay'),
      // It stays when all have shown.
      banner(11, '/packages/shop/pages/goods_cate/components/optimization'),
    ],
    bankBanners: [banner(2, '/packages/exam/everyDay/everyDay'), banner(4, '/demo/activity'), banner(5, '/packages/home/pages/courses/courses?type=5')],
    logo: 1184,
    hasOfficialAccount: true,
    phone: '400-000-1184',
    wechat: 'kestrom-zhushou',
    about: 'Kestrom教育专注职业资格考试培训，由一线讲师授课，陪在职学员利用零碎时间通过考试。',
  },
  { id: 900, name: '远航职业培训学校', fullName: '远航职业培训学校', ...yuanhang, layout: 2 },
  { id: 901, headId: 900, name: '远航职业培训学校城东分校', fullName: '远航职业培训学校城东分校', ...yuanhang, layout: 3, withoutSales: true },
  { id: 902, headId: 900, name: '远航职业培训学校江北分校', fullName: '远航职业培训学校江北分校', ...yuanhang, layout: 4 },
  {
    id: 300,
    name: '暮禾助学中心',
    fullName: '暮禾自考助学中心',
    categories: [SELF_STUDY],
    hotMajors: [],
    themeColor: 'orange',
    banners: [banner(3, '')],
    auditionType: 2,
    logo: PLATFORM,
    phone: '400-000-0300',
    wechat: 'muhe-zhushou',
    withoutChat: true,
    withoutWechatPay: true,
    withoutApp: true,
    about: '暮禾助学中心帮助在职人员完成高等教育自学考试。',
  },
  {
    id: 600,
    name: '晨屿学堂',
    fullName: '晨屿学堂',
    categories: [11, 12, 13, 14, 15, 16, SELF_STUDY, PUBLIC_COURSE],
    hotMajors: [1101, 1301, 1401, 1501],
    themeColor: 'purple',
    layout: 5,
    banners: [
      banner(8, '/packages/home/pages/news/news'),
      banner(9, '/packages/home/pages/examInfo/examInfo'),
      banner(10, '/packages/home/pages/subscription/subscription'),
    ],
    logo: 600,
    phone: '400-000-0600',
    wechat: 'chenyu-zhushou',
    about: '晨屿学堂汇集各行业的职业资格、岗位与学历课程，一个账号就能换着学。',
  },
  {
    id: PLATFORM,
    name: '学习平台',
    fullName: '职业学习平台',
    categories: [],
    hotMajors: [],
    banners: [],
    logo: PLATFORM,
    phone: '400-000-0200',
    wechat: 'pingtai-zhushou',
    about: '本平台为各网校提供在线学习服务。',
  },
]
