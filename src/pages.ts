import type { PageDefinition, TabItem } from '@/runtime'
import { setThemeColor } from '@/services/shop/shop-theme'
import { globalData } from '@/store/global-data'
import { tabIcons } from '@/styles/tab-icons'
import Home from './views/homes/home/home.vue'

const APP_NAME = 'Tavrel'

type Style = Omit<PageDefinition, 'path' | 'tab' | 'component'>

const style = (title = APP_NAME, ...own: Partial<Style>[]): Style =>
  Object.assign({ title, bar: 'custom', textStyle: 'black', barColor: '#fff', buttons: [] }, ...own)

/** The page draws its own title bar, or none. */
const custom = style
/** The phone draws a title bar above the page. */
const system = (title?: string, ...own: Partial<Style>[]): Style => style(title, ...own, { bar: 'system' })

const forMembers: Partial<Style> = { forMembers: true }
/** The pages of a purchase have the shop's colours in place of the school's. */
const inShop: Partial<Style> = { colors: globalData.theme }

const redBar: Partial<Style> = { barColor: 'var(--color-price)', textStyle: 'white' }
const shopBar: Partial<Style> = { ...redBar, barColor: setThemeColor() ?? redBar.barColor }

const main = {
  'views/homes/home/home': custom('首页'),
  'views/exam/home/newHome': custom('刷题'),
  'views/majors/course/majorCourse': custom('选课'),
  'views/study/study': custom('学习'),
  'pages/order_addcart/order_addcart': system('购物车', inShop),
  'views/homes/index/index': custom('引流'),
  'views/me/me': custom('我的'),
}

const shop = {
  'pages/goods_details/index': custom(undefined, inShop),
  'pages/goods_list/index': system('商品列表', inShop),
  'pages/news_list/index': system('资讯', inShop),
  'pages/news_details/index': system('资讯详情', inShop),
  'pages/goods_search/index': system('搜索商品', inShop),
  'pages/order_pay_status/index': system('支付结果', forMembers, inShop),
  'pages/order_details/index': system('订单详情', shopBar, forMembers, inShop),
  'pages/index/components/a_seckill': custom(undefined, inShop),
  'pages/index/components/b_combination': custom(undefined, inShop),
  'pages/goods_cate/components/default_cate': custom('', inShop),
  'pages/goods_cate/components/optimization': custom('', inShop),
  'pages/goods_cate/components/fresh': custom('', inShop),
  'pages/goods_cate/components/contracted': custom('', inShop),
  'pages/index/components/promotion': custom('', inShop),
  'pages/index/components/goodsRank': custom('', inShop),
  'pages/users/web_page/index': system(),
  'pages/users/user_info/index': system('个人资料', forMembers),
  'pages/users/user_get_coupon/index': system('领取优惠券', forMembers, inShop),
  'pages/users/user_goods_collection/index': system('收藏商品', forMembers, inShop),
  'pages/users/user_sgin/index': system('签到', forMembers, inShop),
  'pages/users/user_sgin_list/index': system('签到记录', forMembers, inShop),
  'pages/users/user_money/index': system('我的账户', forMembers, inShop),
  'pages/users/user_bill/index': system('账单明细', forMembers, inShop),
  'pages/users/user_integral/index': custom('积分详情', forMembers, inShop),
  'pages/users/new_integral/index': custom('积分详情', forMembers, inShop),
  'pages/users/integral_details/index': system('积分明细', forMembers, inShop),
  'pages/users/user_coupon/index': system('我的优惠券', forMembers, inShop),
  'pages/users/user_spread_user/index': system('我的推广', shopBar, forMembers, inShop),
  'pages/users/user_spread_code/index': system('分销海报', shopBar, forMembers, inShop),
  'pages/users/user_spread_money/index': system('佣金记录', shopBar, forMembers, inShop),
  'pages/users/user_cash/index': system('提现', shopBar, forMembers, inShop),
  'pages/users/user_vip/index': system('会员中心', forMembers, inShop),
  'pages/users/user_address_list/index': system('地址管理', forMembers, inShop),
  'pages/users/user_address/index': system('添加地址', forMembers, inShop),
  'pages/users/user_phone/index': system('修改手机号', shopBar, forMembers, inShop),
  'pages/users/user_payment/index': system('余额充值', forMembers, inShop),
  'pages/users/user_pwd_edit/index': system('修改密码', shopBar, forMembers, inShop),
  'pages/users/order_confirm/index': system('提交订单', forMembers, inShop),
  'pages/users/goods_details_store/index': system('门店列表', inShop),
  'pages/users/promoter-list/index': system('推广人列表', shopBar, forMembers, inShop),
  'pages/users/promoter-order/index': system('推广人订单', shopBar, forMembers, inShop),
  'pages/users/promoter_rank/index': system('推广人排行', shopBar, forMembers, inShop),
  'pages/users/commission_rank/index': system('佣金排行', shopBar, forMembers, inShop),
  'pages/users/order_list/index': system('我的订单', shopBar, forMembers, inShop),
  'pages/users/goods_logistics/index': system('物流信息', forMembers, inShop),
  'pages/users/user_return_list/index': system('退货列表', forMembers, inShop),
  'pages/users/goods_return/index': system('申请退货', forMembers, inShop),
  'pages/users/login/index': custom('登录'),
  'pages/users/goods_comment_list/index': system('商品评分', inShop),
  'pages/users/goods_comment_con/index': system('商品评价', forMembers, inShop),
  'pages/users/wechat_login/index': system('账户登录'),
  'pages/users/app_login/index': system('绑定手机号'),
  'pages/users/alipay_return/alipay_return': custom('', forMembers, inShop),
  'pages/users/alipay_invoke/index': custom('', inShop),
  'pages/users/app_update/app_update': system('检查更新'),
  'pages/activity/goods_bargain/index': system('砍价列表', shopBar, inShop),
  'pages/activity/goods_bargain_details/index': system('砍价详情', inShop),
  'pages/activity/goods_combination/index': system('拼团列表', shopBar, inShop),
  'pages/activity/goods_combination_details/index': custom('拼团详情', inShop),
  'pages/activity/goods_combination_status/index': system('拼团', forMembers, inShop),
  'pages/activity/goods_seckill/index': system('限时秒杀', inShop),
  'pages/activity/goods_seckill_details/index': custom('秒杀详情', inShop),
  'pages/activity/poster-poster/index': system('砍价海报', redBar, forMembers, inShop),
  'pages/activity/bargain/index': system('砍价记录', forMembers, inShop),
  'pages/activity/promotionList/index': system('', inShop),
  'pages/activity/lottery/grids/index': system('抽奖', forMembers, inShop),
}

const course = {
  'views/majors/area/area': system('地区'),
  'views/majors/selectSubject/selectSubject': custom('选择科目'),
  'views/majors/newMajors': custom('选择考试'),
  'views/courseInfo/courseInfo': custom('课程详情', { textStyle: 'white' }),
  'views/coursePlay/coursePlay': custom('课程播放', { textStyle: 'white' }),
  'views/coursePlay/test': custom('课程播放'),
  'views/tv/tv': system('选择投屏设备', { buttons: [{ text: '刷新', color: '#666', fontSize: 'var(--font-m)' }] }),
  'views/tv/warn': system('提示'),
  'views/evaluate/evaluate': system('评价课程', forMembers),
  'views/applyCertificate/applyCertificate': custom('申请学时证明', forMembers),
  'views/createCertificate/createCertificate': custom('学时证明报告', forMembers),
  'views/shareCourse/shareCourse': custom('分享'),
  'views/sendComments/sendComments': custom('发表评价', forMembers),
  'pages/resign/resign': custom('申请重学', forMembers),
  'views/live/web/h5': system('直播间'),
  'views/freeCourses/freeCourses': custom('免费领课'),
  'views/faceCourse/faceCourse': custom('面授讲座', { textStyle: 'white' }),
  'views/pagesCourse/pagesCourse': system('资料包'),
  'views/downloadPage/courseInfo/courseInfo': custom('课程详情', { textStyle: 'white' }),
  'views/downloadPage/downloadPage': system('离线缓存', { buttons: [{ text: '编辑', color: '#333333', fontSize: 'var(--font-m)' }] }),
  'views/downloadPage/downloading/downloading': system('正在下载'),
  'views/downloadPage/downloadCourse/downloadCourse': system('选择下载的课程'),
  'views/bookCourse/bookListCourse/bookListCourse': custom('图书'),
  'views/bookCourse/bookDetailCourse/bookDetailCourse': custom('图书详情'),
  'views/activeInfo/activeInfo': custom('活动详情'),
  'views/faceCourse/faceList/faceList': system('面授讲座'),
  'views/activityAudition/activityAudition': custom('免费试听', { textStyle: 'white' }),
  'views/videoNote/videoNote': system('听课笔记', forMembers),
  'views/videoQuestion/videoQuestion': system('我的提问', forMembers),
  'views/selectArea/selectArea': system('选择地区'),
}

const me = {
  'pages/sendQuestion/sendQuestion': custom('我要提问'),
  'pages/message/message': system('系统消息'),
  'pages/messageDetail/messageDetail': system('系统消息'),
  'pages/setting/setting': system('系统设置'),
  'pages/cancel/cancel': system('账号注销', forMembers),
  'pages/subjectInfo/subjectInfo': custom(undefined, forMembers),
  'pages/protrol/protrol': system(''),
  'pages/equipment/equipment': system('登录设备管理', forMembers),
  'pages/about/about': system('关于我们'),
  'pages/feedback/feedback': system('意见反馈'),
  'pages/help/help': system('帮助中心'),
  'pages/helpList/helpList': system('帮助中心合集'),
  'pages/helpDetail/helpDetail': system('问题详情'),
  'pages/newFeedback/newFeedback': system('意见反馈'),
  'views/messageDetail/messageDetail': custom('系统消息'),
  'views/studyCoin/recharge/recharge': system('我的学币'),
  'views/studyCoin/his/his': system('学币明细', forMembers),
  'views/studyCoin/products/products': system('选择充值学币'),
  'views/myCourse/mealInfo/mealInfo': custom('课程列表', forMembers),
  'views/myCourseInfo/myCourseInfo': custom('课程列表', forMembers),
  'views/myCourseInfo/myVideo/myVideo': system('我的视频', forMembers),
  'views/myOrder/myOrder': custom('我的订单'),
  'views/myOrder/orderDetail/orderDetail': custom('订单详情', { textStyle: 'white' }, forMembers),
  'views/myCourse/myCourse': custom(undefined, forMembers),
  'views/lectureRecord/lectureRecord': system('听课记录', forMembers),
  'views/lectureRecord/lectureRecordList/lectureRecordList': system('听课记录明细', forMembers),
  'views/agreement/agreement': custom(),
  'views/agreement/agreementSign/agreementSign': system('协议', forMembers),
  'views/agreement/writeinfo/writeinfo': custom('协议', { textStyle: 'white' }, forMembers),
  'views/agreement/signSuc/signSuc': custom('协议', { textStyle: 'white' }, forMembers),
  'views/agreement/resign/resign': custom('申请重学', forMembers),
  'views/agreement/resignPolicy/resignPolicy': custom('申请重学政策', forMembers),
  'views/agreement/resignDetails/resignDetails': custom('申请重学详情', forMembers),
  'views/shareProduct/shareProduct': custom('分享商品列表'),
  'views/bind/bind': system('绑定公众号指南'),
  'views/printProve/printProve': system('证书打印', forMembers),
  'views/studyList/studyList': system('学习清单', forMembers),
  'views/myInvoice/myInvoice': system('我的发票', forMembers),
  'views/invoiceDetail/invoiceDetail': system('发票详情', forMembers),
  'views/manage/manage': system('应用管理'),
}

const home = {
  'pages/examInfo/examInfo': custom(undefined, { textStyle: 'white' }),
  'pages/examination/examination': system('报考指南'),
  'pages/teacherTeam/teacherTeam': system('名师团队'),
  'pages/teacherInfo/teacherInfo': custom('名师详情', { textStyle: 'white' }),
  'pages/teacherCourses/teacherCourses': system('名师相关课程和直播'),
  'pages/subscription/subscription': system('考试消息订阅提醒', forMembers),
  'pages/news/news': system('资讯动态'),
  'pages/newsDetail/newsDetail': system('详情'),
  'pages/signView/signView': system('签署合同'),
  'pages/service/service': system('客服'),
  'pages/courses/courses': system('选课报名'),
  'pages/courses/newCourses': system('选课报名'),
  'pages/live/live': custom('近期直播'),
  'pages/adDetail/web/h5': custom('广告详情'),
}

const exam = {
  'everyDay/everyDay': custom('每日一练'),
  'rank/everydayRank': custom('每日一练排行榜'),
  'examRanking/examRanking': custom('考试排行', forMembers),
  'chapter/chapter': custom('章节练习'),
  'error/error': custom('错题练习', forMembers),
  'error/hisError/hisError': custom('历史错题', forMembers),
  'hfError/hfError': custom('高频错题', forMembers),
  'hfError/start/start': custom('开始刷题', forMembers),
  'order/order': custom('顺序练习', forMembers),
  'evaluating/evaluating': custom('评测系统', forMembers),
  'evaluating/exam/examBegin': custom('智能评测', forMembers),
  'evaluating/report/report': custom('评测报告'),
  'collect/collect': custom('收藏试题', forMembers),
  'history/history': custom('历年真题'),
  'set/set': system('设置备考科目', forMembers),
  'makeUp/makeUp': system('智能组卷', forMembers),
  'makeUp/hisMakeUp/hisMakeUp': custom('历史组卷', forMembers),
  'makeUp/knowledgePoints/knowledgePoints': custom('智能组卷知识点'),
  'makeUp/share/share': system('分享组卷'),
  'competition/competition': custom('闯关大赛'),
  'competition/competitionDetails/competitionDetails': custom('闯关大赛详情'),
  'competition/result/result': custom('闯关测试结果', forMembers),
  'competition/competitionRank/competitionRank': custom('排行榜', forMembers),
  'competition/record/record': system('我的通关记录', forMembers),
  'competition/rule/rule': custom('奖品规则'),
  'vip/vip': custom('题库会员', inShop),
  'vip/buyAttention/buyAttention': system('题库会员购买须知'),
  'vip/contrast/contrast': custom('权益对比'),
  'vip/introduce/introduce': custom('权益介绍'),
  'vip/myVip/myVip': custom('我的会员', forMembers),
  'match/match': custom('模考大赛'),
  'match/hisMatch/hisMatch': custom('往期大赛', forMembers),
  'match/teamRecord/teamRecord': custom('组队记录', forMembers),
  'match/myRewards/myRewards': system('我的奖励'),
  'match/rule/rule': custom('奖品规则'),
  'match/matchRank/matchRank': custom('排行榜', forMembers),
  'match/shareGroup/shareGroup': custom('模考大赛', forMembers),
  'match/paperDetails/paperDetails': custom('试卷详情', forMembers),
  'mockExams/mockExams': custom('模拟考试'),
  'record/record': custom('做题记录', forMembers),
  'begin/examBegin': custom('练习模式', forMembers),
  'begin/examBeginMax': custom('练习模式', forMembers),
  'reportList/reportList': system('评估报告', forMembers),
  'examQualifications/examQualifications': system('报考条件'),
  'queryMatching/queryMatching': system('结果查询'),
  'examInfo/examInfo': custom('试卷详情'),
  'report/report': custom('评估报告'),
  'examRankingInfo/examRankingInfo': custom('考试数据', forMembers),
  'timingExamList/timingExamList': custom('定时考试', forMembers),
  'courseInfo/courseInfo': custom('课程详情'),
  'protrol/protrol': custom(''),
  'note/note': custom('试题笔记', forMembers),
  'questionInfo/questionInfo': system('题目详情', forMembers),
  'answer/answer': custom('题库答疑', forMembers),
}

const material = {
  'material': system('资料收集', forMembers),
  'requirement/requirement': system('学习条件', forMembers),
  'investigation/investigation': system('问卷调研', forMembers),
  'evaluationForm/evaluationForm': system('智能评测', forMembers),
  'materialList/materialList': system('资料收集列表', forMembers),
}

/** Not for learners: on these pages of `tests` the journeys try out the phone itself. Its settings open them too. */
const sample = {
  'sample/sample': system('示例'),
  'sample/list': system('示例列表'),
  'sample/player': system('示例视频'),
  'sample/web': system('示例网页'),
}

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

const HOME = tabItems[0]!.path

/** The home tab is what the app opens with, so it comes with the app; where the others lie is asked for with the first of them. */
const component = (path: string): PageDefinition['component'] =>
  path === HOME ? () => Promise.resolve({ default: Home }) : () => import('./page-files').then(({ loadPage }) => loadPage(path))

const list = (root: string, styles: Record<string, Style>): PageDefinition[] =>
  Object.entries(styles).map(([name, own]) => {
    const path = `${root}/${name}`
    return { ...own, path, tab: tabItems.some((tab) => tab.path === path), component: component(path) }
  })

export const pages: PageDefinition[] = [
  ...list('', main),
  ...list('/packages/shop', shop),
  ...list('/packages/course', course),
  ...list('/packages/me', me),
  ...list('/packages/home', home),
  ...list('/packages/exam', exam),
  ...list('/packages/material', material),
  ...list('', sample),
]

type In<Root extends string, Styles> = `${Root}/${keyof Styles & string}`

declare module '@/runtime/pages/types' {
  interface PageRegistry {
    page:
      | In<'', typeof main>
      | In<'/packages/shop', typeof shop>
      | In<'/packages/course', typeof course>
      | In<'/packages/me', typeof me>
      | In<'/packages/home', typeof home>
      | In<'/packages/exam', typeof exam>
      | In<'/packages/material', typeof material>
      | In<'', typeof sample>
    tab: `/${(typeof tabs)[number][1]}`
  }
}
