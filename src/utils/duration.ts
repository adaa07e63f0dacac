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
