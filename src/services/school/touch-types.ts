/** Where short links lead in WeChat: each channel with what can be touched there. */

interface TouchType {
  name: string
  allName: string
  tip: string
  /** What the visitor does there, as the page's title says it. */
  previewMobileTitle: string
}

interface Channel {
  name: string
  touchType: Record<number, TouchType>
}

const touch = (name: string, allName: string, tip: string, previewMobileTitle: string): TouchType => ({
  name,
  allName: `跳入微信-${allName}`,
  tip: `跳转进入微信后，${tip}`,
  previewMobileTitle,
})

const typeDict: Record<number, Channel> = {
  1: {
    name: '公众号',
    touchType: {
      0: touch('文章', '公众号-文章', '打开一篇公众号文章', '打开文章'),
      1: touch('二维码', '公众号-二维码', '展示一张公众号二维码，长按引导关注', '添加公众号'),
    },
  },
  2: {
    name: '个人微信',
    touchType: {
      2: touch('个人二维码', '个人微信-个人二维码', '展示一张个人二维码，长按扫码添加好友', '添加微信'),
      3: touch('群二维码', '个人微信-群二维码', '展示一张微信群二维码，长按扫码入群', '添加微信群'),
    },
  },
  3: {
    name: '企业微信',
    touchType: {
      4: touch('员工活码', '企业微信-员工活码', '展示一张企微员工活码，长按扫码添加企业员工', '添加企业员工'),
      5: touch('客群活码', '企业微信-客群活码', '展示一张企微客群活码，长按扫码入群', '添加企业客群'),
      6: touch('门店导购活码', '企业微信-门店导购码', '展示一张门店导购码，长按扫码添加附近门店的导购', '添加门店导购'),
      8: touch('门店群活码', '企业微信-门店群活码', '展示一张门店群活码，长按扫码进入附近的门店群', '添加门店群'),
    },
  },
  4: {
    name: '小程序',
    touchType: {
      7: touch('个人小程序', '小程序-个人小程序', '直接打开一个个人小程序', '打开小程序'),
      9: touch('企业小程序', '小程序-企业小程序', '直接打开一个企业小程序', '打开小程序'),
      10: touch('小程序二维码', '小程序-小程序二维码', '展示一张小程序二维码，长按扫码打开小程序', '打开小程序'),
    },
  },
}

/** All of them by type. Live streams have none. */
export const touchTypeDict: Record<number, TouchType | undefined> = Object.assign({}, ...Object.values(typeDict).map(({ touchType }) => touchType))
