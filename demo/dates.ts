/** All dates follow the day on which the demo school runs, so that it never looks deserted. They are in China's time, wherever that is. */
process.env.TZ = 'Asia/Shanghai'

export const thisYear = new Date().getFullYear()

const two = (value: number): string => String(value).padStart(2, '0')

export const dayText = (date: Date): string => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

export const clockText = (date: Date): string => `${two(date.getHours())}:${two(date.getMinutes())}`

export const dateTimeText = (date: Date): string => `${dayText(date)} ${clockText(date)}:${two(date.getSeconds())}`

/** Such as 5月3日. */
export const monthDayText = (date: Date): string => `${date.getMonth() + 1}月${date.getDate()}日`

export function addDays(date: Date, days: number): Date {
  const moved = new Date(date)
  moved.setDate(moved.getDate() + days)
  return moved
}

/** The same day of a later month, or that month's last one. */
export function addMonths(date: Date, months: number): Date {
  const moved = new Date(date)
  moved.setMonth(moved.getMonth() + months)
  return moved.getDate() === date.getDate() ? moved : addDays(moved, -moved.getDate())
}

/** What names a day as its last holds until that is over. */
export function endOfDay(date: Date): Date {
  const end = new Date(date)
  end.setHours(23, 59, 59, 999)
  return end
}

/** Today plus `days` at a clock time such as "19:30". */
export function daysFromNow(days: number, clock = '00:00'): Date {
  const date = addDays(new Date(), days)
  const [hours = 0, minutes = 0] = clock.split(':').map(Number)
  date.setHours(hours, minutes, 0, 0)
  return date
}

/** The next time that a yearly day such as "09-06" comes, today included. */
export function nextYearly(monthDay: string): Date {
  const [month = 1, day = 1] = monthDay.split('-').map(Number)
  const today = daysFromNow(0)
  const date = new Date(today.getFullYear(), month - 1, day)
  return date < today ? new Date(today.getFullYear() + 1, month - 1, day) : date
}
