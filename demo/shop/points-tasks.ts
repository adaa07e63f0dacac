import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { rememberOfMember, type Member } from '../account/members'
import { standing } from '../account/routes/account'
import { daily, novice, type PointsTask } from '../data/rewards'
import { dayText } from '../dates'
import { same } from '../fields'
import { secondsOn } from '../learning/learning'
import { isBegun } from '../question/attempts'
import { practiceOf } from '../question/own-practice'
import { feedbackOf } from '../school/feedback'
import { GRANTED, type Order } from './order-record'
import { coursesOf, ordersOf } from './orders'
import { hasSigned, reward } from './rewards'

/** By the task: when it was done last. */
const done = rememberOfMember('points tasks', (): Record<number, string> => ({}))

const isDone = (member: Member, { id }: PointsTask): boolean =>
  daily.some((task) => task.id === id) ? done(member)[id] === dayText(new Date()) : id in done(member)

export const taskRecords = (member: Member, tasks: PointsTask[]) =>
  tasks.map((task) => ({ ...task, icon: `/static/images/${task.icon}.svg`, isFinish: isDone(member, task) ? 1 : 0 }))

/** With which a course was bought today: rather alone than with a group, which may still fail. */
function purchaseOf(member: Member): Order | undefined {
  const today = dayText(new Date())
  const bought = [...ordersOf(member).values()].filter(({ paid, refund, payTime }) => paid && refund.status !== GRANTED && payTime.startsWith(today))
  const ofCourses = bought.filter((order) => coursesOf(order).length)
  return ofCourses.find(({ isHeld }) => !isHeld) ?? ofCourses[0]
}

const PURCHASE = '购买商品'

type Sight = (member: Member) => boolean

const attempted =
  (wanted: number, day = ''): Sight =>
  (member) =>
    practiceOf(member).attempts.some((attempt) => attempt.paperType === wanted && isBegun(attempt) && dayText(new Date(attempt.begun)).startsWith(day))
const attemptedToday =
  (wanted: number): Sight =>
  (member) =>
    attempted(wanted, dayText(new Date()))(member)
const hasStudied: Sight = (member) => secondsOn(member, new Date()) > 0

/** By the task's name: what the school sees by itself. Nothing else counts as these. */
const checked: Partial<Record<string, Sight>> = {
  公众号: (member) => standing(member).subscribe,
  意见反馈: (member) => feedbackOf(member).length > 0,
  每日签到: hasSigned,
  [PURCHASE]: (member) => purchaseOf(member) !== undefined,
}

/** The same of those that it also hears of when they begin: it takes the app's word. */
const trusted: Partial<Record<string, Sight>> = {
  做题闯关: attempted(PAPER_TYPE.barrier),
  能力评测: attempted(PAPER_TYPE.assessment),
  每日一练打卡: attemptedToday(PAPER_TYPE.daily),
  试题纠错: attemptedToday(PAPER_TYPE.errors),
  学习: hasStudied,
  观看视频: hasStudied,
}

/** Once brings its points, a daily one once a day. */
function finish(member: Member, task: PointsTask): void {
  if (isDone(member, task)) return
  done(member)[task.id] = dayText(new Date())
  if (task.name === PURCHASE) purchaseOf(member)!.taskPoints = task.integral
  reward(member, `任务：${task.name}`, { points: task.integral })
}

const all = [...novice, ...daily]

/** The app reports it. */
export function finishTask(member: Member, id: unknown): void {
  const task = all.find((task) => same(task.id, id))
  if (task && checked[task.name]?.(member) !== false) finish(member, task)
}

/** Whatever was done counts, also without a report: nobody is sent to do it again. */
export function finishSeenTasks(member: Member): void {
  for (const task of all) if (!isDone(member, task) && { ...checked, ...trusted }[task.name]?.(member)) finish(member, task)
}
