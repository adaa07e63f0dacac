/** The only school that has one. */
export const LOTTERY_SCHOOL = 1184

export interface Prize {
  id: number
  name: string
  /** 1 is the blank, 6 goods, or the course in `courseId`; all others need no address. */
  type: number
  picture: string
  points?: number
  couponId?: number
  /** In yuan. */
  balance?: number
  courseId?: number
  /** How often it comes, beside the others. */
  weight: number
}

export const BLANK = 1

/** As they stand around the grid, clockwise. */
export const prizes: Prize[] = [
  { id: 1, name: '谢谢参与', type: BLANK, picture: 'none', weight: 20 },
  { id: 2, name: '20积分', type: 2, picture: 'points', points: 20, weight: 25 },
  { id: 3, name: '学习笔记礼盒', type: 6, picture: 'parcel', weight: 4 },
  { id: 4, name: '余额1元', type: 3, picture: 'balance', balance: 1, weight: 15 },
  { id: 5, name: '15元通用券', type: 5, picture: 'coupon', couponId: 72, weight: 10 },
  { id: 6, name: '100积分', type: 2, picture: 'points', points: 100, weight: 12 },
  { id: 7, name: '实务课程', type: 6, picture: 'course', courseId: 110106, weight: 4 },
  { id: 8, name: '余额5元', type: 3, picture: 'balance', balance: 5, weight: 10 },
]

/** What learners who are only names have won, the newest first. */
export const otherWins = [2, 5, 3, 6, 4, 2, 8, 7, 2, 6]

export const rules = `<p>1. 每位学员每天有3次抽奖机会，当天有效。</p>
<p>2. 积分、余额、优惠券和课程在中奖后立即到账。</p>
<p>3. 实物奖品请填写收货信息，我们会在3个工作日内寄出，物流信息可以在“我的奖品”里查看。</p>`
