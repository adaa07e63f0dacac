import { prizes, type Period } from './contests'

/** Contests that learners enter in teams of two, with a paper for each subject. */

export interface TeamContest {
  id: number
  /** Their papers can be made up for later. */
  period: Period
}

/** By date. */
export const teamContests: TeamContest[] = [
  { id: 1, period: [[-38, '09:00'], [-29, '22:00']] },
  { id: 2, period: [[-20, '09:00'], [-11, '22:00']] },
  { id: 3, period: [[-2, '09:00'], [6, '22:00']] },
  { id: 4, period: [[7, '09:00'], [16, '22:00']] },
]

export const teamRules = [
  '一、活动期间，具有组队模考权益的题库会员可以发起组队。被邀请的好友不需要会员，加入后两人都获得参赛资格。',
  '二、每个科目只能参加一次。开始做题后计时不停，离开后不能继续。',
  '三、排行先比得分，再比用时。奖品在活动结束后公布，可在“我的奖励”中查看。',
  '四、活动结束后可以补考，补考成绩不计入排行。',
].join('\n')

/** The places that win each prize. */
const PLACES = ['1', '2', '3', '4-99']

export const teamPrizes = (subjectId: number) =>
  PLACES.map((ranking, turn) => ({ ranking, ...prizes[(subjectId + turn) % prizes.length]! }))
