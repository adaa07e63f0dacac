import { endpoint } from '@/calls'
import { schoolNow } from '@/runtime'
import { schoolTime } from '@/utils/dates'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { dayCount, type TimeAxis, type TimeAxisItem } from './exam-timetable'

export interface NewsType {
  newsTypeId: Id
  typeName: string
}

/** Those at the top, whose `parentId` is 0, or those below one. */
export const getNewsTypes = endpoint<NewsType[]>('GET', '/api-pro/school/org/news/type/list')

/** Named by its `dictLabel`. The last one stands for the whole country. */
export const getProvinces = endpoint<{ dictLabel: string }[]>('GET', '/api-pro/common/selectDictDataByType')

const DAY = 86_400_000

/** How many days the countdown page shows until a time: begun ones count, but those hours don't that lie before the exam on its own day. */
export function daysUntil(time: string | undefined): number {
  const days = Math.trunc((schoolTime(time).getTime() - schoolNow()) / DAY)
  return days > 0 ? days + 1 : dayCount(time)
}

/** The days until then for three boxes, which stay at 0 where they can't show them. */
export function dayDigits(day: string): string[] {
  const days = dayCount(day)
  return Array.from(String(days < 1000 ? days : 0).padStart(3, '0'))
}

/** What is due before the exam and after it. */
export const examSteps = ({ signUpTime, zkzTime, examTime, selectScoreTime, getCardTime }: TimeAxis): { title: string; desc: string }[] =>
  Object.entries({ 报名时间: signUpTime, 准考证打印: zkzTime, 考试时间: examTime, 考试成绩: selectScoreTime, 领证: getCardTime }).map(([title, time]) => ({
    title,
    desc: time || '暂无',
  }))

export interface GuideItem extends TimeAxisItem {
  children: TimeAxisItem[]
}

/** The school's guide on its two levels. What belongs to nothing is left out. */
export function guideItems(list: TimeAxisItem[] | null | undefined): GuideItem[] {
  const items = rowsIn(list) ?? []
  const below = (id: Id): TimeAxisItem[] => items.filter(({ parentId }) => sameId(parentId, id))
  return below(0).map((item) => ({ ...item, children: below(item.itemId) }))
}
