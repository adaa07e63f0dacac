/** How long a course is, in hours to the tenth. */
export const hoursText = (seconds = 0): string => (seconds / 3600).toFixed(1)

/** How long something took, without the parts that are nothing: 01分05秒, 01时05秒. */
export function durationText(seconds: number): string {
  const whole = Math.floor(seconds) || 0
  const parts: [number, string][] = [
    [Math.floor(whole / 3600), '时'],
    [Math.floor(whole / 60) % 60, '分'],
  ]
  const text = (value: number, unit: string): string => String(value).padStart(2, '0') + unit
  return parts.map(([value, unit]) => (value ? text(value, unit) : '')).join('') + text(whole % 60, '秒')
}

/** The same where times stand below each other: 2分5秒, 0分45秒. */
export function minutesText(seconds: number): string {
  const whole = Math.floor(seconds) || 0
  return whole ? `${Math.floor(whole / 60)}分${whole % 60}秒` : '0秒'
}
