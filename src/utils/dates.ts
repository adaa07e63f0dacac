const two = (value: number): string => String(value).padStart(2, '0')

/**
 * A date text of the services as the phone's local time: "2027-01-05", "2027-01-05 09:30:00" and also
 * "2027-01-05T09:30:00.000Z", whose mark means nothing. Phones read such texts each in their own way, or not at all.
 * A missing or unreadable text gives an invalid date, which is neither before nor after any other.
 */
export function localTime(text: string | null | undefined): Date {
  const parts = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[T ]+(\d\d?):(\d\d?)(?::(\d\d?))?)?/.exec(text ?? '') ?? []
  const [year = NaN, month = NaN, day = NaN, hours = 0, minutes = 0, seconds = 0] = parts.slice(1).map((part) => Number(part ?? 0))
  return new Date(year, month - 1, day, hours, minutes, seconds)
}

export interface TimeLeft {
  days: string
  hours: string
  minutes: string
  seconds: string
}

/** What a countdown shows for so many milliseconds; all "00" once the time is over or unknown. */
export function timeLeft(ms: number): TimeLeft {
  const left = ms > 0 ? Math.floor(ms / 1000) : 0
  return {
    days: two(Math.floor(left / 86_400)),
    hours: two(Math.floor(left / 3600) % 24),
    minutes: two(Math.floor(left / 60) % 60),
    seconds: two(left % 60),
  }
}

export interface SeckillLeft {
  day: number | string
  hour: string
  minute: string
  second: string
}

/** The same for a seckill, whose hours don't make days; all "00" once it is over. */
export function seckillLeft(ms: number): SeckillLeft {
  const { minutes: minute, seconds: second } = timeLeft(ms)
  return ms >= 1000 ? { day: 0, hour: two(Math.floor(ms / 3_600_000)), minute, second } : { day: '00', hour: '00', minute, second }
}

/** A length or a place in a video as minutes and seconds: 75 gives 01:15, and 3725 gives 62:05. */
export function getNoteTime(seconds: number): string {
  const whole = Math.floor(seconds) || 0
  return `${two(Math.floor(whole / 60))}:${two(whole % 60)}`
}
