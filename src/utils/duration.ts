export const twoDigits = (value: number): string => String(value).padStart(2, '0')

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
    days: twoDigits(Math.floor(left / 86_400)),
    hours: twoDigits(Math.floor(left / 3600) % 24),
    minutes: twoDigits(Math.floor(left / 60) % 60),
    seconds: twoDigits(left % 60),
  }
}

/** A length or a place in a video as minutes and seconds: 75 gives 01:15, and 3725 gives 62:05. */
export function getNoteTime(seconds: number): string {
  const whole = Math.floor(seconds) || 0
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`
}

/** How long a course is, in hours to the tenth. */
export const hoursText = (seconds = 0): string => (seconds / 3600).toFixed(1)

/** How long something took, without the parts that are nothing: 01分05秒, 01时05秒. */
export function durationText(seconds: number): string {
  const whole = Math.floor(seconds) || 0
  const [hours, minutes] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60]
  return `${hours ? `${twoDigits(hours)}时` : ''}${minutes ? `${twoDigits(minutes)}分` : ''}${twoDigits(whole % 60)}秒`
}

/** The same where times stand below each other: 2分5秒, 0分45秒. */
export function minutesText(seconds: number): string {
  const whole = Math.floor(seconds) || 0
  return whole ? `${Math.floor(whole / 60)}分${whole % 60}秒` : '0秒'
}
