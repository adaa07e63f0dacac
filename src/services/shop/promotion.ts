import { datedRows, endpoint, requestShop, shopRecord, shopRows, type Flags, type Params } from '@/calls'
import { sendOnce } from '@/page'
import { courseReads, type Course } from '@/services/course/courses'
import type { Id } from '@/utils/ids'
import type { Amount } from '@/utils/money'
import { changing } from './changes'

/** What the member has earned by bringing others. */
export interface SpreadInfo {
  commissionCount: Amount
  lastDayCount?: Amount
  extractCount: Amount
}

export const getSpreadInfo = shopRecord<SpreadInfo>('user/getSpreadInfo')

/** Backgrounds of posters. */
export const spreadBanner = shopRows<{ pic: string }>('user/spreadBanner')

/** Whom the member has brought, and whom these have. */
export const spreadPeoCount = shopRecord<{ count: number; total: number; totalLevel: number }>('user/spreadPeoCount')

export interface PromotedUser {
  avatar: string
  nickname: string
  time?: string
  childCount?: number
  orderCount?: number
  numberCount?: Amount
}

/** Of one level, `grade` 0 or 1, with `keyword` in their names, by `sortKey` and `isAsc`, "DESC" or "ASC". */
export const spreadPeople = shopRows<PromotedUser>('user/spreadPeople')

interface PromotionOrder {
  avatar: string
  nickname: string
  /** What it has earned the member. */
  number: Amount
  orderId: string
  time: string
}

interface PromotionMonth {
  time: string
  /** Of the whole month. */
  count?: number
  child: PromotionOrder[]
}

const getPromotionMonths = shopRecord<{ count?: number; list: PromotionMonth[] }>('user/spreadOrder', { list: [{ child: 'list' }] })

/** Order by order, as pages count them; each tells how many there are in its `month` and in all. */
export async function spreadOrder({ pageNum: page, pageSize: limit }: Params, flags: Flags) {
  const { list = [], count: allCount = 0 } = (await getPromotionMonths({ page, limit }, flags)) ?? {}
  return list.flatMap(({ time: month, count: monthCount = 0, child }) => child.map((order) => ({ ...order, month, monthCount, allCount })))
}

/** Courses that they can share, of one major. */
export const getSharedCourses = endpoint<Course[]>('GET', '/api2/course/shareGoodsList', { reads: courseReads })

/** By `type`, "week" or "month". */
export const getRankList = shopRows<{ uid: Id; avatar: string; nickname: string; spreadCount: number }>('user/getRankList')
export const getBrokerageRank = shopRows<{ avatar: string; nickname: string; brokeragePrice: Amount }>('user/getBrokerageRank')
/** The member's own place there, 0 or nothing without one. */
export const brokerageRankNumber = shopRecord('user/brokerageRankNumber')

export interface CommissionRecord {
  title: string
  updateTime: string
  /** 1: gained. */
  type: number
  price: Amount
}

export const getCommissionInfo = datedRows<CommissionRecord>('user/getCommissionInfo', { type: 'number' })

export interface WithdrawalRecord {
  /** -1 refused, 0 under review, 1 paid. */
  status: number
  createTime: string
  extractPrice: Amount
}

export const getRecordApi = datedRows<WithdrawalRecord>('user/getRecordApi', { status: 'number' })

export const extractBank = shopRows<string>('user/extractBank')

export const extractUser = shopRecord<{ minPrice: Amount }>('user/extractUser')

export interface WithdrawalRequest {
  extractType: 'bank' | 'weixin' | 'alipay'
  name: string
  money: string
  cardum?: string
  bankName?: string
  wechat?: string
  alipayCode?: string
  qrcodeUrl?: string
}

const newestWithdrawal = async (): Promise<string> => (await getRecordApi({ pageNum: 1, pageSize: 10 }))[0]?.createTime ?? ''

/** Pays out commission. */
export async function withdraw(request: WithdrawalRequest): Promise<void> {
  await changing(
    sendOnce(['withdrawal'], {
      send: () => requestShop.post('user/extractCash', { ...request }),
      look: newestWithdrawal,
      content: { ...request, money: Number(request.money) },
      each: true,
      maybe: '提现可能已提交',
      former: '上一笔提现已提交，请先查看提现记录',
    }),
  )
}
