import { rememberOfMember, type Member } from '../account/members'
import { standing } from '../account/routes/account'
import { daily, novice, type PointsTask } from '../data/rewards'
import { dayText } from '../dates'
import { same } from '../fields'
import { feedbackOf } from '../school/feedback'
import { coursesOf, GRANTED, ordersOf, type Order } from './orders'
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

/** By the task's name: whether the school sees that it was done. Of the others it hears when they begin, and takes the app's word. */
const isSeen: Partial<Record<string, (member: Member) => boolean>> = {
  公众号: (member) => standing(member).subscribe,
  意见反馈: (member) => feedbackOf(member).length > 0,
  每日签到: hasSigned,
  [PURCHASE]: (member) => purchaseOf(member) !== undefined,
}

/** Once brings its points, a daily one once a day; whatever else is reported brings nothing. */
export function finishTask(member: Member, id: unknown): void {
  const task = [...novice, ...daily].find((task) => same(task.id, id))
  if (!task || isDone(member, task) || isSeen[task.name]?.(member) === false) return
  done(member)[task.id] = dayText(new Date())
  if (task.name === PURCHASE) purchaseOf(member)!.taskPoints = task.integral
  reward(member, `任务：${task.name}`, { points: task.integral })
}
