/*
 * Builds the table of pages that the runtime is given, and the types of the paths that exist. Each
 * group below maps a page's path within its package to its style, put together by `page` from a
 * title and shared parts. When the module loads, `list` turns the groups into definitions: it adds
 * the full path, whether the page is a tab, and a function that loads its component. The same
 * objects feed the `PageRegistry` types at the end, so a page added to a group gets its definition
 * and its type at once.
 */
import type { PageDefinition, TabItem } from '@/runtime'
import { globalData } from '@/store/global-data'
import { useSchool } from '@/store/school'
import { tabIcons } from '@/styles/tab-icons'
import Home from './views/homes/home/home.vue'

/**
 * The title of a page that is given none or undefined, as `page()` is for
 * 'pages/users/web_page/index'. An empty string counts as a title, so `page('')` leaves the bar
 * without words.
 */
const APP_NAME = 'Tavrel'

/**
 * What an entry says by hand. The three keys left out follow from the entry's place in its group
 * and are filled in by `list`, so they can't contradict it.
 */
type Style = Omit<PageDefinition, 'path' | 'tab' | 'component'>

/** The phone draws a bar with the way back and this title, until the page draws a head of its own. */
const page = (title = APP_NAME, ...own: Partial<Style>[]): Style => Object.assign({ title, buttons: [] }, ...own)

/**
 * Only a mark that is passed on with the definition; nothing here checks whether anybody has
 * signed in. Its property is copied into each page's own object, so many entries can share this
 * one without sharing a style.
 */
const forMembers: Partial<Style> = { forMembers: true }
/** Shared from the phone's own menu, it leads to the school's home tab. What else a page shares it says itself. */
const sharesSchool: Partial<Style> = { share: (to) => useSchool().shareOf(to) }
/** The pages of a purchase have the shop's colours in place of the school's. */
const inShop: Partial<Style> = { colors: () => globalData.theme }

/**
 * The value names a CSS variable and not a colour, so it is resolved where the bar is drawn. This
 * part and `colouredBar` set the same key: given both, a page would take the later one. The other
 * shared parts each set a key of their own, so their order makes no difference.
 */
const redBar: Partial<Style> = { barColor: 'var(--color-price)' }
/** Of a page that begins in the school's colour, or in the shop's: so does its bar, before the page itself is there. */
const colouredBar: Partial<Style> = { barColor: 'var(--color-main-ground)' }

/**
 * These paths get no package in front: 'views/me/me' becomes '/views/me/me'. All five tabs lie in
 * this group, next to two pages that are none, the cart and 'views/homes/index/index'. The order
 * here has nothing to do with the bar. A tab's key must be spelled as it is in `tabs`, as `list`
 * recognises a tab by comparing the full paths.
 */
const main = {
  'views/homes/home/home': page('首页', sharesSchool),
  'views/exam/home/newHome': page('刷题', sharesSchool),
  'views/majors/course/majorCourse': page('选课'),
  'views/study/study': page('学习', sharesSchool),
  'pages/order_addcart/order_addcart': page('购物车', inShop),
  'views/homes/index/index': page('引流'),
  'views/me/me': page('我的'),
}

/**
 * The name of the group is part of each address: 'pages/goods_list/index' becomes
 * '/packages/shop/pages/goods_list/index'. `inShop` has to be given page by page, and the pages
 * for signing in, `user_info`, `web_page` and `app_update` go without it. Its `colors` is a
 * function, so the theme is read when the colours are wanted and not when this table is built.
 */
const shop = {
  'pages/goods_details/index': page(undefined, inShop),
  'pages/goods_list/index': page('商品列表', inShop),
  'pages/news_list/index': page('资讯', inShop),
  'pages/news_details/index': page('资讯详情', inShop),
  'pages/goods_search/index': page('搜索商品', inShop),
  'pages/order_pay_status/index': page('支付结果', forMembers, inShop),
  'pages/order_details/index': page('订单详情', colouredBar, forMembers, inShop),
  'pages/index/components/a_seckill': page(undefined, inShop),
  'pages/index/components/b_combination': page(undefined, inShop),
  'pages/goods_cate/components/default_cate': page('', inShop),
  'pages/goods_cate/components/optimization': page('', inShop),
  'pages/goods_cate/components/fresh': page('', inShop),
  'pages/goods_cate/components/contracted': page('', inShop),
  'pages/index/components/promotion': page('', inShop),
  'pages/index/components/goodsRank': page('', inShop),
  'pages/users/web_page/index': page(),
  'pages/users/user_info/index': page('个人资料', forMembers),
  'pages/users/user_get_coupon/index': page('领取优惠券', forMembers, inShop),
  'pages/users/user_goods_collection/index': page('收藏商品', forMembers, inShop),
  'pages/users/user_sgin/index': page('签到', colouredBar, forMembers, inShop),
  'pages/users/user_sgin_list/index': page('签到记录', forMembers, inShop),
  'pages/users/user_money/index': page('我的账户', colouredBar, forMembers, inShop),
  'pages/users/user_bill/index': page('账单明细', forMembers, inShop),
  'pages/users/user_integral/index': page('积分详情', colouredBar, forMembers, inShop),
  'pages/users/new_integral/index': page('积分详情', colouredBar, forMembers, inShop),
  'pages/users/integral_details/index': page('积分明细', colouredBar, forMembers, inShop),
  'pages/users/user_coupon/index': page('我的优惠券', forMembers, inShop),
  'pages/users/user_spread_user/index': page('我的推广', colouredBar, forMembers, inShop),
  'pages/users/user_spread_code/index': page('分销海报', colouredBar, forMembers, inShop),
  'pages/users/user_spread_money/index': page('佣金记录', colouredBar, forMembers, inShop),
  'pages/users/user_cash/index': page('提现', colouredBar, forMembers, inShop),
  'pages/users/user_vip/index': page('会员中心', forMembers, inShop),
  'pages/users/user_address_list/index': page('地址管理', forMembers, inShop),
  'pages/users/user_address/index': page('添加地址', forMembers, inShop),
  'pages/users/user_phone/index': page('修改手机号', colouredBar, forMembers, inShop),
  'pages/users/user_payment/index': page('余额充值', colouredBar, forMembers, inShop),
  'pages/users/user_pwd_edit/index': page('修改密码', colouredBar, forMembers, inShop),
  'pages/users/order_confirm/index': page('提交订单', forMembers, inShop),
  'pages/users/goods_details_store/index': page('门店列表', inShop),
  'pages/users/promoter-list/index': page('推广人列表', colouredBar, forMembers, inShop),
  'pages/users/promoter-order/index': page('推广人订单', colouredBar, forMembers, inShop),
  'pages/users/promoter_rank/index': page('推广人排行', colouredBar, forMembers, inShop),
  'pages/users/commission_rank/index': page('佣金排行', colouredBar, forMembers, inShop),
  'pages/users/order_list/index': page('我的订单', colouredBar, forMembers, inShop),
  'pages/users/goods_logistics/index': page('物流信息', forMembers, inShop),
  'pages/users/user_return_list/index': page('退货列表', forMembers, inShop),
  'pages/users/goods_return/index': page('申请退货', forMembers, inShop),
  'pages/users/login/index': page('登录'),
  'pages/users/goods_comment_list/index': page('商品评分', inShop),
  'pages/users/goods_comment_con/index': page('商品评价', forMembers, inShop),
  'pages/users/wechat_login/index': page('账户登录'),
  'pages/users/app_login/index': page('绑定手机号'),
  'pages/users/alipay_return/alipay_return': page('', forMembers, inShop),
  'pages/users/alipay_invoke/index': page('', inShop),
  'pages/users/app_update/app_update': page('检查更新'),
  'pages/activity/goods_bargain/index': page('砍价列表', colouredBar, inShop),
  'pages/activity/goods_bargain_details/index': page('砍价详情', colouredBar, inShop),
  'pages/activity/goods_combination/index': page('拼团列表', colouredBar, inShop),
  'pages/activity/goods_combination_details/index': page('拼团详情', inShop),
  'pages/activity/goods_combination_status/index': page('拼团', forMembers, inShop),
  'pages/activity/goods_seckill/index': page('限时秒杀', inShop),
  'pages/activity/goods_seckill_details/index': page('秒杀详情', inShop),
  'pages/activity/poster-poster/index': page('砍价海报', redBar, forMembers, inShop),
  'pages/activity/bargain/index': page('砍价记录', forMembers, inShop),
  'pages/activity/promotionList/index': page('', inShop),
  'pages/activity/lottery/grids/index': page('抽奖', forMembers, inShop),
}

/**
 * Two pages, 'views/tv/tv' and 'views/downloadPage/downloadPage', bring a button for the bar.
 * Their list replaces the empty one from `page` as a whole, since `Object.assign` doesn't merge
 * arrays. A second part with `buttons` in the same call would therefore push out the first.
 */
const course = {
  'views/majors/area/area': page('地区'),
  'views/majors/selectSubject/selectSubject': page('选择科目'),
  'views/majors/newMajors': page('选择考试', sharesSchool),
  'views/courseInfo/courseInfo': page('课程详情'),
  'views/coursePlay/coursePlay': page('课程播放'),
  'views/coursePlay/test': page('课程播放'),
  'views/tv/tv': page('选择投屏设备', { buttons: [{ text: '刷新', color: '#666', fontSize: 'var(--font-m)' }] }),
  'views/tv/warn': page('提示'),
  'views/evaluate/evaluate': page('评价课程', forMembers),
  'views/applyCertificate/applyCertificate': page('申请学时证明', forMembers),
  'views/createCertificate/createCertificate': page('学时证明报告', forMembers),
  'views/shareCourse/shareCourse': page('分享'),
  'views/sendComments/sendComments': page('发表评价', forMembers, sharesSchool),
  'pages/resign/resign': page('申请重学', forMembers),
  'views/live/web/h5': page('直播间'),
  'views/freeCourses/freeCourses': page('免费领课', colouredBar, sharesSchool),
  'views/faceCourse/faceCourse': page('面授讲座', sharesSchool),
  'views/pagesCourse/pagesCourse': page('资料包', sharesSchool),
  'views/downloadPage/courseInfo/courseInfo': page('课程详情'),
  'views/downloadPage/downloadPage': page('离线缓存', { buttons: [{ text: '编辑', color: '#333333', fontSize: 'var(--font-m)' }] }),
  'views/downloadPage/downloading/downloading': page('正在下载'),
  'views/downloadPage/downloadCourse/downloadCourse': page('选择下载的课程'),
  'views/bookCourse/bookListCourse/bookListCourse': page('图书', sharesSchool),
  'views/bookCourse/bookDetailCourse/bookDetailCourse': page('图书详情', sharesSchool),
  'views/activeInfo/activeInfo': page('活动详情', sharesSchool),
  'views/faceCourse/faceList/faceList': page('面授讲座'),
  'views/activityAudition/activityAudition': page('免费试听', colouredBar, sharesSchool),
  'views/videoNote/videoNote': page('听课笔记', forMembers),
  'views/videoQuestion/videoQuestion': page('我的提问', forMembers),
  'views/selectArea/selectArea': page('选择地区', sharesSchool),
}

/**
 * A title doesn't tell pages apart, only the whole path does. 'pages/messageDetail/messageDetail'
 * and 'views/messageDetail/messageDetail' are two pages with one title, and
 * 'views/agreement/resign/resign' shares its title with 'pages/resign/resign' in `course`. Before
 * changing one of them, look at which path leads there.
 */
const me = {
  'pages/sendQuestion/sendQuestion': page('我要提问'),
  'pages/message/message': page('系统消息'),
  'pages/messageDetail/messageDetail': page('系统消息'),
  'pages/setting/setting': page('系统设置'),
  'pages/cancel/cancel': page('账号注销', forMembers),
  'pages/subjectInfo/subjectInfo': page(undefined, forMembers),
  'pages/protrol/protrol': page(''),
  'pages/equipment/equipment': page('登录设备管理', forMembers),
  'pages/about/about': page('关于我们'),
  'pages/feedback/feedback': page('意见反馈'),
  'pages/help/help': page('帮助中心', colouredBar, sharesSchool),
  'pages/helpList/helpList': page('帮助中心合集', sharesSchool),
  'pages/helpDetail/helpDetail': page('问题详情', sharesSchool),
  'pages/newFeedback/newFeedback': page('意见反馈', sharesSchool),
  'views/messageDetail/messageDetail': page('系统消息'),
  'views/studyCoin/recharge/recharge': page('我的学币'),
  'views/studyCoin/his/his': page('学币明细', forMembers),
  'views/studyCoin/products/products': page('选择充值学币'),
  'views/myCourse/mealInfo/mealInfo': page('课程列表', forMembers, sharesSchool),
  'views/myCourseInfo/myCourseInfo': page('课程列表', forMembers, sharesSchool),
  'views/myCourseInfo/myVideo/myVideo': page('我的视频', forMembers, sharesSchool),
  'views/myOrder/myOrder': page('我的订单', forMembers, sharesSchool),
  'views/myOrder/orderDetail/orderDetail': page('订单详情', forMembers, sharesSchool),
  'views/myCourse/myCourse': page(undefined, colouredBar, forMembers, sharesSchool),
  'views/lectureRecord/lectureRecord': page('听课记录', forMembers, sharesSchool),
  'views/lectureRecord/lectureRecordList/lectureRecordList': page('听课记录明细', forMembers, sharesSchool),
  'views/agreement/agreement': page(undefined, colouredBar),
  'views/agreement/agreementSign/agreementSign': page('协议', forMembers),
  'views/agreement/writeinfo/writeinfo': page('协议', forMembers),
  'views/agreement/signSuc/signSuc': page('协议', forMembers),
  'views/agreement/resign/resign': page('申请重学', forMembers),
  'views/agreement/resignPolicy/resignPolicy': page('申请重学政策', forMembers),
  'views/agreement/resignDetails/resignDetails': page('申请重学详情', forMembers),
  'views/shareProduct/shareProduct': page('分享商品列表'),
  'views/bind/bind': page('绑定公众号指南'),
  'views/printProve/printProve': page('证书打印', forMembers, sharesSchool),
  'views/studyList/studyList': page('学习清单', forMembers, sharesSchool),
  'views/myInvoice/myInvoice': page('我的发票', forMembers, sharesSchool),
  'views/invoiceDetail/invoiceDetail': page('发票详情', forMembers, sharesSchool),
  'views/manage/manage': page('应用管理'),
}

/**
 * Not the home tab, which is in `main` and has no package in its path. These get '/packages/home'
 * in front, and none of them is a tab.
 */
const home = {
  'pages/examInfo/examInfo': page(undefined, colouredBar),
  'pages/examination/examination': page('报考指南'),
  'pages/teacherTeam/teacherTeam': page('名师团队'),
  'pages/teacherInfo/teacherInfo': page('名师详情', colouredBar),
  'pages/teacherCourses/teacherCourses': page('名师相关课程和直播'),
  'pages/subscription/subscription': page('考试消息订阅提醒', forMembers),
  'pages/news/news': page('资讯动态'),
  'pages/newsDetail/newsDetail': page('详情'),
  'pages/signView/signView': page('签署合同'),
  'pages/service/service': page('客服', sharesSchool),
  'pages/courses/courses': page('选课报名'),
  'pages/courses/newCourses': page('选课报名'),
  'pages/live/live': page('近期直播', sharesSchool),
  'pages/adDetail/web/h5': page('广告详情'),
}

/**
 * The keys here begin right below the package, without 'pages/' or 'views/': 'set/set' becomes
 * '/packages/exam/set/set'. The tab labelled 题库 isn't among them but in `main`. 'vip/vip' is the
 * one page of this group that takes the shop's colours.
 */
const exam = {
  'everyDay/everyDay': page('每日一练', colouredBar),
  'rank/everydayRank': page('每日一练排行榜'),
  'examRanking/examRanking': page('考试排行', colouredBar, forMembers),
  'chapter/chapter': page('章节练习'),
  'error/error': page('错题练习', forMembers, sharesSchool),
  'error/hisError/hisError': page('历史错题', forMembers),
  'hfError/hfError': page('高频错题', forMembers, sharesSchool),
  'hfError/start/start': page('开始刷题', colouredBar, forMembers, sharesSchool),
  'order/order': page('顺序练习', colouredBar, forMembers),
  'evaluating/evaluating': page('评测系统', forMembers),
  'evaluating/exam/examBegin': page('智能评测', forMembers),
  'evaluating/report/report': page('评测报告'),
  'collect/collect': page('收藏试题', forMembers),
  'history/history': page('历年真题'),
  'set/set': page('设置备考科目', forMembers),
  'makeUp/makeUp': page('智能组卷', forMembers),
  'makeUp/hisMakeUp/hisMakeUp': page('历史组卷', forMembers),
  'makeUp/knowledgePoints/knowledgePoints': page('智能组卷知识点'),
  'makeUp/share/share': page('分享组卷'),
  'competition/competition': page('闯关大赛', colouredBar, sharesSchool),
  'competition/competitionDetails/competitionDetails': page('闯关大赛详情', colouredBar),
  'competition/result/result': page('闯关测试结果', forMembers),
  'competition/competitionRank/competitionRank': page('排行榜', forMembers, sharesSchool),
  'competition/record/record': page('我的通关记录', forMembers, sharesSchool),
  'competition/rule/rule': page('奖品规则', colouredBar, sharesSchool),
  'vip/vip': page('题库会员', inShop, sharesSchool),
  'vip/buyAttention/buyAttention': page('题库会员购买须知', sharesSchool),
  'vip/contrast/contrast': page('权益对比', sharesSchool),
  'vip/introduce/introduce': page('权益介绍', sharesSchool),
  'vip/myVip/myVip': page('我的会员', forMembers, sharesSchool),
  'match/match': page('模考大赛', colouredBar, sharesSchool),
  'match/hisMatch/hisMatch': page('往期大赛', forMembers, sharesSchool),
  'match/teamRecord/teamRecord': page('组队记录', forMembers, sharesSchool),
  'match/myRewards/myRewards': page('我的奖励', sharesSchool),
  'match/rule/rule': page('奖品规则', colouredBar, sharesSchool),
  'match/matchRank/matchRank': page('排行榜', colouredBar, forMembers, sharesSchool),
  'match/shareGroup/shareGroup': page('模考大赛', colouredBar, forMembers),
  'match/paperDetails/paperDetails': page('试卷详情', colouredBar, forMembers, sharesSchool),
  'mockExams/mockExams': page('模拟考试'),
  'record/record': page('做题记录', forMembers),
  'begin/examBegin': page('练习模式', forMembers),
  'begin/examBeginMax': page('练习模式', forMembers),
  'reportList/reportList': page('评估报告', forMembers),
  'examQualifications/examQualifications': page('报考条件', colouredBar),
  'queryMatching/queryMatching': page('结果查询'),
  'examInfo/examInfo': page('试卷详情', colouredBar),
  'report/report': page('评估报告'),
  'examRankingInfo/examRankingInfo': page('考试数据', forMembers),
  'timingExamList/timingExamList': page('定时考试', forMembers),
  'courseInfo/courseInfo': page('课程详情'),
  'protrol/protrol': page(''),
  'note/note': page('试题笔记', forMembers, sharesSchool),
  'questionInfo/questionInfo': page('题目详情', forMembers, sharesSchool),
  'answer/answer': page('题库答疑', forMembers, sharesSchool),
}

/**
 * The first key has no folder, so its path is '/packages/material/material'. Each page here is for
 * members, but the group doesn't see to that: a new entry has to pass `forMembers` itself.
 */
const material = {
  material: page('资料收集', forMembers),
  'requirement/requirement': page('学习条件', forMembers),
  'investigation/investigation': page('问卷调研', forMembers),
  'evaluationForm/evaluationForm': page('智能评测', forMembers),
  'materialList/materialList': page('资料收集列表', forMembers),
}

/** Not for learners: on these pages of `tests` the journeys try out the phone itself. Its settings open them too. */
const sample = {
  'sample/sample': page('示例'),
  'sample/list': page('示例列表'),
  'sample/player': page('示例视频'),
  'sample/web': page('示例网页'),
}

/**
 * The property names go into the paths, both in `pages` and in the types below. Renaming one moves
 * all the pages of its group to other addresses, and links to the old ones no longer match. `main`
 * and `sample` stay out of it because their paths have no package.
 */
const packages = { shop, course, me, home, exam, material }

/**
 * The icons are taken from `tabIcons` by position, so both lists must have the same order: 题库 is
 * at index 3 and gets `tabIcons[3]`. A tab without an entry there would throw as soon as this
 * module loads. The label may differ from the page's title, as 题库 does from 刷题. `as const` keeps
 * each path as a literal type, which the registry needs.
 */
const tabs = [
  ['首页', 'views/homes/home/home'],
  ['选课', 'views/majors/course/majorCourse'],
  ['学习', 'views/study/study'],
  ['题库', 'views/exam/home/newHome'],
  ['我的', 'views/me/me'],
] as const

/** In the order of the bar: a tab's position is its index. */
export const tabItems: TabItem[] = tabs.map(([label, path], index) => ({
  path: `/${path}` as const,
  label,
  icon: tabIcons[index]!.plain,
  selectedIcon: tabIcons[index]!.selected,
}))

/**
 * The path that is given the `Home` component imported above. It is simply that of the first tab,
 * '/views/homes/home/home', so if another tab is put first, that import has to change with it.
 * Otherwise the new first tab would show the old home page.
 */
const HOME = tabItems[0]!.path

/** The home tab is what the app opens with, so it comes with the app; where the others lie is asked for with the first of them. */
const component = (path: string): PageDefinition['component'] =>
  path === HOME ? () => Promise.resolve({ default: Home }) : () => import('./page-files').then(({ loadPage }) => loadPage(path))

/**
 * `root` has no slash at its end, since one is added here; an empty root still gives a path that
 * starts with a slash. The definitions keep the order in which the entries are written.
 */
const list = (root: string, styles: Record<string, Style>): PageDefinition[] =>
  Object.entries(styles).map(([name, own]) => {
    // With the root '/packages/shop' and the name 'pages/users/login/index' this is
    // '/packages/shop/pages/users/login/index'. The type `In` puts paths together in the same way,
    // so a change to one has to be made to the other.
    const path = `${root}/${name}`
    // The style is spread first, so that the three derived values win over anything it might hold.
    // `component(path)` loads nothing yet: it returns a function, and the import starts when that
    // is called.
    return { ...own, path, tab: tabItems.some((tab) => tab.path === path), component: component(path) }
  })

/**
 * This runs while the module loads, so the constants that `list` uses, `tabItems`, `HOME` and
 * `component`, have to be set further up. The functions in the styles, such as `share` and
 * `colors`, are only copied here. That way no store is asked for before the app has set it up.
 */
export const pages: PageDefinition[] = [
  ...list('', main),
  ...Object.entries(packages).flatMap(([name, styles]) => list(`/packages/${name}`, styles)),
  ...list('', sample),
]

/**
 * Works because the groups have no type written on them. Declared as `Record<string, Style>`,
 * their keys would be plain strings, and the registry would take any path below a package for an
 * existing page.
 */
type Packages = typeof packages
/**
 * The union of a group's full paths: for `main` and an empty root it holds '/views/me/me' and six
 * more. `& string` is there because a template type accepts no symbols, which `keyof` might
 * include.
 */
type In<Root extends string, Styles> = `${Root}/${keyof Styles & string}`

/**
 * Adds to the interface that the runtime declares, and leaves nothing behind when the app runs.
 * The runtime can so check paths by type without importing this table. The module name has to be
 * that of the place where `PageRegistry` is declared, or the two don't merge.
 */
declare module '@/runtime/pages/types' {
  interface PageRegistry {
    /**
     * The mapped type makes one union per package, and the index at its end joins them. Each
     * package name is thereby paired with its own pages only: '/packages/exam/set/set' is a page,
     * '/packages/shop/set/set' isn't. `main` and `sample` are added separately, with an empty
     * root.
     */
    page: In<'', typeof main> | { [Name in keyof Packages]: In<`/packages/${Name}`, Packages[Name]> }[keyof Packages] | In<'', typeof sample>
    /**
     * `[number]` stands for any row of `tabs` and `[1]` for the path in it, so this is the union
     * of the five tab paths, such as '/views/study/study'. A tab added to the list is included
     * without a change here.
     */
    tab: `/${(typeof tabs)[number][1]}`
  }
}
