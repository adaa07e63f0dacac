import { twoDigits } from './duration'

/** With YYYY, MM, DD, HH, mm and ss filled in. */
export function formatDate(date: Date, pattern = 'YYYY-MM-DD HH:mm:ss'): string {
  const parts: Record<string, number> = {
    YYYY: date.getFullYear(),
    MM: date.getMonth() + 1,
    DD: date.getDate(),
    HH: date.getHours(),
    mm: date.getMinutes(),
    ss: date.getSeconds(),
  }
  return pattern.replace(/YYYY|MM|DD|HH|mm|ss/g, (part) => twoDigits(parts[part]!))
}
