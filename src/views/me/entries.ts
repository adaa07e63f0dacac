/*
 * Builds the two lists of entries on the member's page from the school's settings, the kind of
 * site, the phone and the session. Each function writes out its full list in display order, marks
 * what doesn't apply with `isHidden`, and filters at the end. The stores are read on each call, so
 * Pinia must be active by then, and a list already returned doesn't change with them.
 */
import { config } from '@/config'
import type { Target } from '@/page'
import { isIos } from '@/runtime'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'

/** One way out of the page. */
export interface Entry extends Target {
  label: string
  /** Of the pictures on the static host. */
  picture: string
  /** Open to guests. */
  allow?: boolean
  /**
   * Left out means shown.
   */
  isHidden?: boolean
}

/** A school that pays no commissions. */
const NO_COMMISSIONS = 966

const USERS = '/packages/shop/pages/users'

/** In review mode nothing shows that is for sale. */
export function shortcuts(): Entry[] {
  // Any value other than 0 hides the entries for sale.
  const isHidden = useSchool().isAuditHide !== 0
  // The coins go by the phone alone: they show on iOS, in review mode as well.
  const all: Entry[] = [
    { label: '我的订单', picture: 'me/dingdan', to: `${USERS}/order_list/index`, isHidden },
    { label: '我的学币', picture: 'me/xuebi', to: '/packages/me/views/studyCoin/recharge/recharge', allow: true, isHidden: !isIos() },
    { label: '我的优惠券', picture: 'me/youhuiquan', to: `${USERS}/user_coupon/index`, isHidden },
    { label: '离线缓存', picture: 'me/huancun', to: '/packages/course/views/downloadPage/downloadPage' },
    { label: '我的收藏', picture: 'me/shoucang', to: `${USERS}/user_goods_collection/index`, isHidden },
  ]
  return all.filter((entry) => !entry.isHidden)
}

/**
 * Which entries show depends on `siteType`: 0 brings agreements, help and, where allowed,
 * commissions; 1 brings invoices instead; any other value brings none of these.
 */
export function menu(): Entry[] {
  const { isAuditHide, orgDeptId } = useSchool()
  // Without an amount in the member's record, the commission page gets an empty `extractCount`.
  const { brokeragePrice = '' } = useSession().userInfo
  const isOther = config.siteType !== 0
  // Commissions need three things at once: site type 0, no review mode and a school other than
  // `NO_COMMISSIONS`.
  const all: Entry[] = [
    { label: '我的消息', picture: 'home/xiaoxi', to: '/packages/me/pages/message/message', allow: true },
    { label: '我的课程', picture: 'home/myCourse', to: '/views/study/study', allow: true },
    { label: '我的协议', picture: 'home/xieyi', to: '/packages/me/views/agreement/agreement', allow: true, isHidden: isOther },
    {
      label: '佣金推广',
      picture: 'me/yongjin',
      to: `${USERS}/user_spread_user/index`,
      query: { type: 2, extractCount: brokeragePrice },
      isHidden: isOther || isAuditHide !== 0 || sameId(orgDeptId, NO_COMMISSIONS),
    },
    { label: '我的发票', picture: 'me/fapiao', to: '/packages/me/views/myInvoice/myInvoice', isHidden: config.siteType !== 1 },
    { label: '收货地址', picture: 'me/dizhi', to: `${USERS}/user_address_list/index` },
    { label: '帮助中心', picture: 'me/bangzhu', to: '/packages/me/pages/help/help', allow: true, isHidden: isOther },
    { label: '设置', picture: 'me/shezhi', to: '/packages/me/pages/setting/setting', allow: true },
  ]
  return all.filter((entry) => !entry.isHidden)
}
