import { change, endpoint, type Reads } from '@/calls'
import type { PayChannel, PayType } from '@/services/shop/order'
import type { Id } from '@/utils/ids'
import { listedIn } from '@/utils/lists'
import { Add, twoDecimals } from '@/utils/money'

/** What memberships of the question bank there are for an exam, and what the learner has. */

export interface VipBenefit {
  id: Id
  /** By which what takes it asks for it. */
  code?: string
  name: string
  subName?: string
  icon?: string
  /** What the comparison says of a tier that has it, in place of a tick. */
  compareTips?: string
  /** Rich text. */
  content?: string
}

/** What can be bought: a subject, or a whole exam, for a period. */
export interface VipAttrValue {
  courseId: Id
  courseName: string
  /** The period, then what it is for. */
  keyValues: { value: string }[]
  price: number | string
  otPrice: number | string
  /** How long it lasts. */
  month?: number
}

/** How a card of a tier looks. */
export interface VipLook {
  name: string
  level?: number
  icon?: string
  iconBg?: string
}

export interface VipProduct extends VipLook {
  isFree: 'Y' | 'N'
  /** 0: it is sold by the subject, else by the exam. */
  feeType: number
  /** Names of its periods, comma-separated. */
  timeAttr?: string | null
  attrValue: VipAttrValue[]
  benefitList: VipBenefit[]
  remark?: string
}

/** A membership that the learner has, or has had. */
export interface MyVipRecord extends VipLook {
  feeType: number
  finishTime: string
  subjectNames?: string | null
  majorName?: string
  /** 0 in force, 1 expired. */
  status: number
}

export interface BuyVipItem {
  uid?: Id
  courseId: Id
  courseName: string
  productType: 11
  primaryPrice: number | string
  salePrice: number | string
  payChannel: PayChannel
  payType: PayType
}

/** The order to pay, or why there is none. */
interface BuyVipAnswer {
  msg?: string
  data?: { orderNo?: string; payType: PayType }
}

const tier: Reads<VipProduct> = { level: 'number', feeType: 'number', attrValue: [{ month: 'number', keyValues: 'list' }], benefitList: 'list' }

/** All tiers of an exam, the free one too. */
export const getVip = endpoint<VipProduct[]>('GET', '/api-pro/exam/vip/getVip', { reads: tier })
export const getBenefit = endpoint<VipBenefit[]>('GET', '/api-pro/exam/vip/getBenefit')
export const myVip = endpoint<MyVipRecord[]>('GET', '/api-pro/exam/vip/myVip', { reads: { feeType: 'number', status: 'number' } })

/** Makes an order of `BuyVipItem`s. */
export const buyVip: (items: BuyVipItem[]) => Promise<BuyVipAnswer | null> = change('POST', '/api-pro/exam/vip/buyVip')

/** Sold by the subject, not by the exam. */
export const isBySubject = ({ feeType }: Pick<VipProduct, 'feeType'>): boolean => feeType === 0

/** For how long something is sold. */
export interface VipPeriod {
  name: string
  list: VipAttrValue[]
}

/** What a tier is sold for, by period. */
export const levelsOf = ({ timeAttr, attrValue }: VipProduct): VipPeriod[] =>
  listedIn(timeAttr).map((name) => ({ name, list: attrValue.filter(({ keyValues }) => keyValues[0]?.value === name) }))

export const sumOf = (items: VipAttrValue[], price: 'price' | 'otPrice'): number => items.reduce((sum, item) => Add(sum, item[price]), 0)

/** Nothing where nobody knows how long it lasts. */
export const dailyPrice = ({ price, month }: VipAttrValue): string => (month ? `${twoDecimals(Number(price) / (30 * month))}元/天` : '')
