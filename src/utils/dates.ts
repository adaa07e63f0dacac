/** In ms: all dates of a school are in China's time, which knows no summer time, wherever the phone is. */
export const SCHOOL_ZONE = 8 * 3_600_000

const DAY = 86_400_000

/**
 * When it is what a date text of the services says: "2027-01-05", "2027-01-05 09:30:00" and also "2027-01-05T09:30:00.000Z",
 * whose mark means nothing. A missing or unreadable text gives an invalid date, which is neither before nor after any other.
 */
export function schoolTime(text: string | null | undefined): Date {
  const parts = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[T ]+(\d\d?):(\d\d?)(?::(\d\d?))?)?/.exec(text ?? '') ?? []
  const [year = NaN, month = NaN, day = NaN, hours = 0, minutes = 0, seconds = 0] = parts.slice(1).map((part) => Number(part ?? 0))
  return new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds) - SCHOOL_ZONE)
}

/** The school's days are numbered: two of them tell how many lie between. */
export const dayNumber = (time: Date | number): number => Math.floor((Number(time) + SCHOOL_ZONE) / DAY)

/** When the school's next day begins, in ms. */
export const nextMidnight = (time: number): number => (dayNumber(time) + 1) * DAY - SCHOOL_ZONE
