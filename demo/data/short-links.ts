/**
 * Lists one sample link for each type from 0 to 12, with what its page has to show. An entry leads
 * on in one of two ways: `to` gives the address behind its code, or `appId` names an app, with
 * `longLink` as the page inside it for the mini-programs. No entry has both. The digits of an id
 * are 20 plus the type, as in gx27 for type 7, so the two should change together.
 */
export interface ShortLink {
  id: string
  type: number
  /** What the page behind /demo calls it. */
  about: string
  /**
   * Left out for types 6 and 8, so a page needs something else to show there.
   */
  name?: string
  describe?: string
  avatar?: string
  appId?: string
  /** The page of a mini-program. */
  longLink?: string
  /** Where its code leads. */
  to?: string
}

/**
 * Drawn portraits for people and groups; `icon` fills the same field for the other kinds.
 */
const avatar = (number: number): string => `/static/images/avatars/${number}.svg`
const icon = (name: string): string => `/static/images/home/${name}.svg`
/**
 * Where the six links to a person or a group lead, types 2 to 6 and 8.
 */
const chat = '/demo/service'

export const shortLinks: ShortLink[] = [
  { id: 'wz20', type: 0, about: '公众号文章', name: '报名前要准备的三样东西', describe: '照片、学历和社保', avatar: icon('xiaoxi'), to: '/mobile/packages/home/pages/news/news' },
  { id: 'gz21', type: 1, about: '公众号', name: 'Kestrom教育', describe: '开课提醒和考试通知', avatar: icon('xiaoxi'), to: '/api-pro/common/wx/index?orgId=1184' },
  { id: 'gr22', type: 2, about: '个人微信', name: '助教小禾', describe: '备考问题随时问', avatar: avatar(2), to: chat },
  { id: 'qu23', type: 3, about: '微信群', name: '一级建造师备考群', describe: '每晚一题，互相监督', avatar: avatar(3), to: chat },
  { id: 'yg24', type: 4, about: '员工活码', name: '课程顾问', to: chat },
  { id: 'kq25', type: 5, about: '客群活码', name: '学员服务群', to: chat },
  { id: 'dg26', type: 6, about: '门店导购活码', to: chat },
  { id: 'dq28', type: 8, about: '门店群活码', to: chat },
  { id: 'gx27', type: 7, about: '个人小程序', name: '备考日历', avatar: icon('shijian'), appId: 'wx-calendar', longLink: 'pages/today/today' },
  { id: 'qx29', type: 9, about: '企业小程序', name: 'Kestrom教育', avatar: icon('myCourse'), appId: 'wx-routine-1184', longLink: 'views/homes/home/home' },
  { id: 'xm30', type: 10, about: '小程序二维码', name: 'Kestrom教育', describe: '打开就能听课', avatar: icon('myCourse'), to: '/mobile/?orgDeptId=1184' },
  { id: 'sp31', type: 11, about: '视频号直播', name: 'Kestrom教育直播间', avatar: icon('myzhibo'), appId: 'sph-kestrom' },
  { id: 'sp32', type: 12, about: '视频号直播（按钮）', name: 'Kestrom教育直播间', avatar: icon('myzhibo'), appId: 'sph-kestrom' },
]
