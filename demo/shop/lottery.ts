/*
 * Runs a prize draw with a daily number of tries for each member. `draw` checks the tries left,
 * lets `choose` pick a prize, hands over points, balance, coupon or course, and records the win in
 * the member's own state, which the other functions read. A parcel goes on from there: `claim`
 * stores the address, `toSend` then lists the win, and `send` marks it as sent. `lotteryRecord`
 * gathers the tries left and the wins for display.
 */
import { members, rememberOfMember, type Member } from '../account/members'
import { giveCourse } from '../course/purchases'
import { BLANK, LOTTERY_SCHOOL, otherWins, prizes, type Prize } from '../data/lottery'
import { nameAt } from '../data/nicknames'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents } from '../money'
import { Refusal, type Call } from '../topic'
import { giveCoupon, hasCoupon } from './coupons'
import { courseObstacle } from './obstacles'
import { reward } from './rewards'
import { carriedBy } from './shipping'
import { book, purseOn } from './wallet'

interface Win {
  id: number
  prizeId: number
  time: string
  /** Where it is to go, once its winner has said it. */
  receiveInfo: string
  /** What carries it. */
  parcel: string
}

const TITLE = '抽奖'

/** Of each day; who has `luck` wins these first. */
const tries = rememberOfMember('lottery', ({ draws = 3, luck = [] }) => ({ draws, luck, wins: [] as Win[] }))

const prizeOf = ({ prizeId }: Win): Prize => prizes.find(({ id }) => id === prizeId)!

export const hasLottery = ({ orgDeptId }: Member): boolean => orgDeptId === LOTTERY_SCHOOL

/**
 * Compares texts, so it relies on `dateTimeText` sorting in the order of time.
 */
const isToday = ({ time }: Pick<Win, 'time'>): boolean => time >= dateTimeText(daysFromNow(0))

/**
 * Nothing is counted down: each win of today uses up one try, blanks included, so a new day
 * restores them all.
 */
const drawsLeft = (member: Member): number => tries(member).draws - tries(member).wins.filter(isToday).length

const isParcel = ({ type, courseId }: Prize): boolean => type === 6 && !courseId

/** Nobody wins what they have already, or have paid for. */
const isOpenTo = (call: Call, member: Member, { courseId, couponId }: Prize): boolean =>
  !(courseId && courseObstacle(call, member, courseId)) && !(couponId && hasCoupon(member, couponId))

function choose(call: Call, member: Member): Prize {
  const open = prizes.filter((prize) => isOpenTo(call, member, prize))
  // Taken off the list even if that prize isn't open to the member; the weights then decide.
  const lucky = tries(member).luck.shift()
  const next = open.find(({ id }) => id === lucky)
  // Weights 5, 3 and 2 with a random 0.6 give 6: minus 5 leaves 1, minus 3 falls below 0, so the
  // second prize wins.
  let place = Math.random() * open.reduce((sum, { weight }) => sum + weight, 0)
  return next ?? open.find(({ weight }) => (place -= weight) < 0) ?? open[0]!
}

/** What is won is there at once; only a parcel waits for its address. */
export function draw(call: Call, member: Member) {
  const own = tries(member)
  // Has to come before `choose`, which already uses up an entry of `luck`.
  if (drawsLeft(member) < 1) throw new Refusal(500, '今天的抽奖次数已用完')
  const prize = choose(call, member)
  const { id, type, points, balance, couponId, courseId } = prize
  reward(member, TITLE, { points })
  if (balance) book(member, purseOn(call), TITLE, toCents(balance))
  if (couponId) giveCoupon(member, couponId)
  if (courseId) giveCourse(member, courseId)
  // The id is built from the count before the win is added: user 12 with two wins gets 12003.
  // Removing wins would let ids repeat.
  const win = { id: member.userId * 1000 + own.wins.length + 1, prizeId: id, time: dateTimeText(new Date()), receiveInfo: '', parcel: '' }
  own.wins.unshift(win)
  return { id, type, recordId: win.id, relevanceCourseId: courseId ?? null }
}

export function claim(member: Member, id: number, receiveInfo: string): void {
  // Only the member's own wins are searched, and a course of type 6 isn't a parcel.
  const win = tries(member).wins.find((win) => win.id === id && isParcel(prizeOf(win)))
  if (!win) throw new Refusal(500, '中奖记录不存在')
  // Until the parcel is sent, a new claim replaces the address.
  if (win.parcel) throw new Refusal(500, '奖品已发货')
  if (!receiveInfo.trim()) throw new Refusal(500, '请填写收货信息')
  win.receiveInfo = receiveInfo.slice(0, 300)
}

const deliverInfo = ({ receiveInfo, parcel }: Win): string => parcel || (receiveInfo && `待发货，${receiveInfo.trim()}`)

const allWins = (call: Pick<Call, 'memory'>) =>
  [...members(call).values()].flatMap((member) => tries(member).wins.map((win) => ({ member, win, prize: prizeOf(win) })))

/** Who has drawn the blank has won nothing. */
const isWon = ({ type }: Prize): boolean => type !== BLANK

/** Those that the shop's staff has to send. */
export const toSend = (call: Call) => allWins(call).filter(({ win }) => win.receiveInfo && !win.parcel)

/**
 * Filling `parcel` takes the win off `toSend`, closes it to `claim` and becomes what the winner
 * reads.
 */
export function send(win: Win): void {
  const { deliveryName, deliveryId } = carriedBy('express', win.id)
  win.parcel = `已发货，${deliveryName} ${deliveryId}`
}

/** The newest first, with those of learners who are only names. */
const recentWins = (call: Call) =>
  [
    ...allWins(call)
      .filter(({ prize }) => isWon(prize))
      .map(({ member, win, prize }) => ({ nickname: member.nickname, name: prize.name, addTime: win.time })),
    ...otherWins.map((prizeId, index) => ({
      nickname: index === 3 ? '' : nameAt(index + 40),
      name: prizes.find(({ id }) => id === prizeId)!.name,
      addTime: dateTimeText(daysFromNow(-1 - Math.floor(index / 4), `${20 - (index % 4) * 3}:15`)),
    })),
  ]
    .sort((a, b) => b.addTime.localeCompare(a.addTime))
    .slice(0, 20)

export const lotteryRecord = (call: Call, member: Member) => ({
  lotteryNum: drawsLeft(member),
  allRecord: recentWins(call),
  userRecord: tries(member)
    .wins.filter((win) => isWon(prizeOf(win)))
    .map((win) => {
      const { name, type, courseId } = prizeOf(win)
      return { id: win.id, name, type, addTime: win.time, relevanceCourseId: courseId ?? null, deliverInfo: deliverInfo(win) }
    }),
})
