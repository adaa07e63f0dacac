/** Contests in which one barrier opens the next. */

/** Days from today, and the time of day. */
export type Period = [from: [day: number, clock: string], to: [day: number, clock: string]]

export interface Contest {
  /** Also the order in which they are listed: the running one first. */
  id: number
  period: Period
  /** How many barriers each subject has; without any there is nothing to take part in yet. */
  barriers: number
  remark: string
}

const remark = [
  '一、每个科目一条闯关路线，正确率达到60%即为闯关成功，并开启下一关。',
  '二、每一关的第一次挑战免费，再次挑战消耗一张复活卡。每个科目每天有三张复活卡，次日恢复，不累计。',
  '三、开始闯关后计时不停，中途退出视为放弃本次挑战。',
  '四、排行先比通过的关卡数，再比用时。奖品在活动结束后七个工作日内寄出，请保持收货地址有效。',
].join('\n')

export const contests: Contest[] = [
  { id: 1, period: [[-6, '00:00'], [6, '22:00']], barriers: 6, remark },
  { id: 2, period: [[7, '09:00'], [20, '22:00']], barriers: 6, remark },
  { id: 3, period: [[28, '09:00'], [41, '22:00']], barriers: 0, remark: '' },
  { id: 4, period: [[-21, '09:00'], [-8, '22:00']], barriers: 6, remark },
]

/** Products of the shop, by their ids. */
export const prizes = [
  { id: 2103, name: '四色荧光笔' },
  { id: 2101, name: '错题活页本' },
  { id: 2102, name: '答题卡专用铅笔套装' },
  { id: 2104, name: '静音学习计时器' },
].map(({ id, name }) => ({ name, image: `/static/products/${id}-front.svg` }))

/** The second, fourth and last barrier of six bring one each. */
export const prizeAt = (subjectId: number, order: number) => (order % 2 ? undefined : prizes[(subjectId + order / 2) % prizes.length])
