/** What each day of signing in brings, day after day; a missed one begins it anew. */
export const signDays = [5, 5, 10, 10, 15, 15, 50]

/** Experience for each of them, and for each whole yuan that is paid. */
export const SIGN_EXPERIENCE = 5

/** From how much experience on a member has them. */
export const levels = [
  { name: '普通会员', experience: 0 },
  { name: '黄金会员', experience: 300 },
  { name: '钻石会员', experience: 1000 },
]

export interface PointsTask {
  id: number
  name: string
  integral: number
  remark: string
  pageUrl: string
  icon: string
}

/** Once for each member. */
export const novice: PointsTask[] = [
  { id: 1, name: '浏览', integral: 5, remark: '看看报考指南，了解考试动态', pageUrl: '/packages/home/pages/examination/examination?tab=0', icon: 'home/dongtai' },
  { id: 2, name: '公众号', integral: 20, remark: '关注学校公众号，接收学习提醒', pageUrl: '/packages/me/views/bind/bind', icon: 'home/lianxi' },
  { id: 3, name: '意见反馈', integral: 10, remark: '告诉我们哪里可以做得更好', pageUrl: '/packages/me/pages/newFeedback/newFeedback', icon: 'home/xiaoxi' },
  { id: 4, name: '做题闯关', integral: 15, remark: '在闯关大赛里挑战一关', pageUrl: '/packages/exam/competition/competition', icon: 'home/tiku' },
  { id: 5, name: '能力评测', integral: 15, remark: '完成一次智能评测，找到薄弱点', pageUrl: '/packages/exam/evaluating/evaluating', icon: 'home/zujuan' },
]

/** Once a day. */
export const daily: PointsTask[] = [
  { id: 11, name: '每日一练打卡', integral: 10, remark: '完成今天的每日一练', pageUrl: '/packages/exam/everyDay/everyDay', icon: 'home/meiri' },
  { id: 12, name: '每日签到', integral: 5, remark: '签到之外，再得一份积分', pageUrl: '/packages/shop/pages/users/new_integral/index', icon: 'home/shijian' },
  { id: 13, name: '学习', integral: 10, remark: '打开一门课程，学一会儿', pageUrl: '/views/study/study', icon: 'home/myCourse' },
  { id: 14, name: '试题纠错', integral: 10, remark: '重做一道错题', pageUrl: '/packages/exam/error/error', icon: 'home/zhangjie' },
  { id: 15, name: '购买商品', integral: 30, remark: '购买任意一门课程', pageUrl: '/packages/home/pages/courses/courses', icon: 'home/xuanke' },
  { id: 16, name: '观看视频', integral: 10, remark: '看一节课程视频', pageUrl: '/views/study/study', icon: 'home/myzhibo' },
]
