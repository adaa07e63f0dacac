/*
 * Holds the site's texts and pictures as plain data; only the logo addresses in `cases` are put
 * together by code. The pictures are imported, so a missing one fails the build, while the logos
 * are plain paths that nothing checks here.
 */
import bank from './pictures/bank.webp'
import home from './pictures/home.webp'
import play from './pictures/play.webp'
import questions from './pictures/questions.webp'
import study from './pictures/study.webp'

/** What the site says of the platform: only what the app does. */

export const logo = '/static/images/logo-200.svg'

/**
 * Each slide has two pictures, and one picture may serve several slides: `home` is in the first
 * and the second.
 */
export const slides = [
  { title: '一所网校，装进学员的手机', text: '听课、刷题、答疑、看进度，都在一个应用里。坐一趟车，就能学完一讲。', pictures: [home, study] },
  { title: '从上次停下的地方，接着听', text: '录播、直播和面授按章节排好，笔记和提问就在视频旁边。', pictures: [play, home] },
  { title: '做过的题，都有下文', text: '章节练习、历年真题、模拟考试。做错的题自动收进错题本，练到会为止。', pictures: [questions, bank] },
]

/**
 * Each `icon` is the path data of an SVG drawing. They all keep between 4 and 20 both ways, so a
 * new one within these bounds matches them in size.
 */
export const platform = {
  picture: play,
  features: [
    { icon: 'M4 5h16v11H4zM8 20h8M10 8.5v4l3.5-2z', title: '直播与录播', text: '每一讲都记下进度，换一部手机也能接着学。' },
    { icon: 'M6 4h12v16H6zM9 9h6M9 13h6M9 17h3', title: '完整的题库', text: '每日一练、智能组卷、历年真题和模考大赛。' },
    { icon: 'M12 4v11M7.5 10.5 12 15l4.5-4.5M5 19h14', title: '没有网络也能听', text: '提前把课程缓存到手机，地铁里照样学。' },
    { icon: 'M5 8h14l-1.5 11h-11zM9 8a3 3 0 0 1 6 0', title: '自己的课程商城', text: '优惠券、拼团、秒杀和砍价，招生不用另找工具。' },
    { icon: 'M5 19l3-.8L18.5 7.7 16.3 5.5 5.8 16zM13 19h6', title: '手机上签合同', text: '协议、电子合同和发票申请，都能在线办理。' },
    {
      icon: 'M12 4a5 5 0 1 0 0 10 5 5 0 0 0 0-10zM9 13l-1.5 7L12 17.500l4.5 2.500L15 13',
      title: '学时与证明',
      text: '继续教育按年度统计学时，学完就能查看证明。',
    },
  ],
}

export const projects = [
  { title: '建筑工程', text: '一级建造师、二级建造师、监理工程师、一级造价工程师' },
  { title: '财会经济', text: '初级会计、中级会计、税务师、经济师' },
  { title: '医药卫生', text: '执业药师、护士执业资格、临床执业医师' },
  { title: '职业资格', text: '教师资格证、法律职业资格、人力资源管理师' },
  { title: '岗位与新职业', text: '施工员、安全员、健康管理师、养老护理员' },
  { title: '学历与公需课', text: '高等教育自学考试、专业技术人员公需课' },
]

export const modes = [
  { title: '独立网校', text: '用自己的名称、标志和配色，挑选合适的首页，开设自己的课程与商城。' },
  { title: '总校与分校', text: '各地分校共用总校的课程，学员登录时选择自己所在的分校。' },
  { title: '推广合作', text: '推广人分享海报和链接，学员下单后，佣金在应用里查看和提现。' },
]

/**
 * The id and the logo's number are given apart, though they are equal in each case below: 900 and
 * 900 give the id 900 and `/static/images/logo-900.svg`.
 */
const school = (id: number, logo: number, text: string) => ({ id, logo: `/static/images/logo-${logo}.svg`, text })

export const cases = [
  school(1184, 1184, '面向在职考生的职业资格培训，课程、题库和图书一站配齐。'),
  school(900, 900, '岗位培训与继续教育，两个分校共用一套课程，学时统一登记。'),
  school(600, 600, '从职业资格到学历提升，学员用一个账号换着学。'),
]

export const about = {
  title: '让赶路的人，也学得完一门课',
  text: '学习平台为各网校提供在线学习服务：学校专心教课，我们把课堂、题库和教务放进一个应用。',
  principles: [
    { title: '为碎片时间而做', text: '打开就能接着上次学。一讲、一组题，都能在一趟车里完成。' },
    { title: '学校的门面是学校自己的', text: '名称、配色、首页和客服都由学校决定，学员看到的是自己的网校。' },
    { title: '记录属于学员', text: '听到哪里、错在哪里，都跟着账号走，换手机也不会丢。' },
  ],
}

/**
 * The phone number stands twice, in `value` and in `link`, and both have to change together. The
 * second entry has no `link`, so whoever reads the list must allow for that.
 */
export const contact = [
  { label: '电话', value: '400-000-0200', link: 'tel:400-000-0200' },
  { label: '微信', value: 'pingtai-zhushou' },
]
