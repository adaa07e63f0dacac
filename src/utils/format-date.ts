import { SCHOOL_ZONE, schoolTime } from './dates'
import { twoDigits } from './duration'

/** `date`: as UTC has it. */
function fillIn(pattern: string, date: Date): string {
  const parts: Record<string, number> = {
    YYYY: date.getUTCFullYear(),
    MM: date.getUTCMonth() + 1,
    DD: date.getUTCDate(),
    HH: date.getUTCHours(),
    mm: date.getUTCMinutes(),
    ss: date.getUTCSeconds(),
  }
  return pattern.replace(/YYYY|MM|DD|HH|mm|ss/g, (part) => twoDigits(parts[part]!))
}

/** As the school's clocks show it, with YYYY, MM, DD, HH, mm and ss filled in. */
export const formatDate = (date: Date, pattern = 'YYYY-MM-DD HH:mm:ss'): string => fillIn(pattern, new Date(date.getTime() + SCHOOL_ZONE))

/** A day as fields and services write it, such as "2027-1-5", in full: "2027-01-05". */
export const fullDay = (day: string): string => formatDate(schoolTime(day), 'YYYY-MM-DD')

/** As the phone's own clock and calendar show it. */
export const formatPhoneDate = (date: Date, pattern: string): string => fillIn(pattern, new Date(date.getTime() - date.getTimezoneOffset() * 60_000))
