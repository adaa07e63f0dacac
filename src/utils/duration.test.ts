/*
 * Checks how lengths of time are split and written, with fractions cut off, not rounded.
 */
import { expect, test } from 'vitest'
import { durationText, getNoteTime, timeLeft } from './duration'

test.each([
  [0, '00秒'],
  [65, '01分05秒'],
  [3605, '01时05秒'],
  [3725.9, '01时02分05秒'],
])('%f seconds took %s', (seconds, text) => {
  expect(durationText(seconds)).toBe(text)
})

// 90,061,999 ms are 90,061 whole seconds: a day, an hour, a minute and a second.
test.each([
  [90_061_999, ['01', '01', '01', '01']],
  [123 * 86_400_000, ['123', '00', '00', '00']],
  [0, ['00', '00', '00', '00']],
  [-5000, ['00', '00', '00', '00']],
  [NaN, ['00', '00', '00', '00']],
])('%i ms are left', (ms, parts) => {
  expect(Object.values(timeLeft(ms))).toEqual(parts)
})

// Minutes run on past the hour: 7500 seconds give 125.
test.each([
  [0, '00:00'],
  [75.9, '01:15'],
  [600, '10:00'],
  [7500, '125:00'],
])('%f seconds read %s', (seconds, text) => {
  expect(getNoteTime(seconds)).toBe(text)
})
