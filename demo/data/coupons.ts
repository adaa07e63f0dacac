import type { Product } from '../shop/products'

export interface Coupon {
  id: number
  name: string
  money: number
  minPrice: number
  /** 1 for everything, 2 for the products in `applies`, 3 for the categories in it. */
  useType: 1 | 2 | 3
  applies?: (number | Product['kind'])[]
  /** Valid for so many days once received; else until so many days from today, and from today on unless `from` says otherwise. */
  day?: number
  until?: number
  from?: number
  /** None left. */
  gone?: true
  /** Comes from the lottery only. */
  won?: true
}

export const coupons: Coupon[] = [
  { id: 61, name: '全场通用券', money: 5, minPrice: 39, useType: 1, day: 30 },
  { id: 62, name: '新学期通用券', money: 20, minPrice: 199, useType: 1, until: 45 },
  { id: 63, name: '限量通用券', money: 15, minPrice: 59, useType: 1, until: 7, gone: true },
  { id: 64, name: '建造师教材券', money: 8, minPrice: 50, useType: 2, applies: [2001], day: 15 },
  { id: 65, name: '会员好书券', money: 6, minPrice: 36, useType: 2, applies: [2001, 2003, 2005], until: 20 },
  { id: 66, name: '图书品类券', money: 10, minPrice: 88, useType: 3, applies: ['book'], day: 30 },
  { id: 67, name: '文具品类券', money: 2.5, minPrice: 15, useType: 3, applies: ['stationery'], until: 30 },
  { id: 68, name: '课程品类券', money: 50, minPrice: 500, useType: 3, applies: ['course'], day: 7 },
  { id: 69, name: '团报课程券', money: 800, minPrice: 20000, useType: 3, applies: ['course'], day: 7 },
  { id: 70, name: '开年学习券', money: 10, minPrice: 99, useType: 1, from: -40, until: -9 },
  { id: 71, name: '考前冲刺券', money: 12, minPrice: 99, useType: 1, from: 10, until: 40 },
  { id: 72, name: '抽奖专享券', money: 15, minPrice: 59, useType: 1, day: 30, won: true },
]
