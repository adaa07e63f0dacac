import { rememberOfMember, type Member } from '../account/members'
import { standing } from '../account/routes/account'
import { daily, novice, type PointsTask } from '../data/rewards'
import { dayText } from '../dates'
import { same } from '../fields'
import { feedbackOf } from '../school/feedback'
import { boughtOrders, coursesOf } from './orders'
import { hasSigned, reward } from './rewards'

/** By the task: when it was done last. */
const done = rememberOfMember('points tasks', (): Record<number, string> => ({}))

const isDone = (member: Member, { id }: PointsTask): boolean =>
  daily.some((task) => task.id === id) ? done(member)[id] === dayText(new Date()) : id in done(member)

export const taskRecords = (member: Member, tasks: PointsTask[]) =>
  tasks.map((task) => ({ ...task, icon: `/static/images/${task.icon}.svg`, isFinish: isDone(member, task) ? 1 : 0 }))

/** By the task's name: whether the school sees that it was done. Of the others it hears when they begin, and takes the app's word. */
const isSeen: Partial<Record<string, (member: Member) => boolean>> = {
  公众号: (member) => standing(member).subscribe,
  意见反馈: (member) => feedbackOf(member).length > 0,
  每日签到: hasSigned,
  购买商品: (member) => boughtOrders(member).some((order) => order.payTime.startsWith(dayText(new Date())) && coursesOf(order).length > 0),
}

/** Once brings its points, a daily one once a day; whatever else is reported brings nothing. */
export function finishTask(member: Member, id: unknown): void {
  const task = [...novice, ...daily].find((task) => same(task.id, id))
  if (!task || isDone(member, task) || isSeen[task.name]?.(member) === false) return
  done(member)[task.id] = dayText(new Date())
  reward(member, `任务：${task.name}`, { points: task.integral })
}
