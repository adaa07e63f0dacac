import { expect, test } from 'vitest'
import { getNoteTime, localTime, seckillLeft, timeLeft } from './dates'
import { formatDate } from './format-date'

test.each([
  ['2027-01-05 09:30:07', '2027-01-05 09:30:07'],
  ['2027-01-05T09:30:07.000Z', '2027-01-05 09:30:07'],
  ['2027-01-05T09:30:07.000+08:00', '2027-01-05 09:30:07'],
  ['2027/1/5 9:30', '2027-01-05 09:30:00'],
  ['2027-01-05', '2027-01-05 00:00:00'],
])('%s is read as local time', (text, read) => {
  expect(formatDate(localTime(text))).toBe(read)
})

test.each([undefined, null, '', '待定', '09:30'])('%s is no date, and lies neither ahead nor behind', (text) => {
  const time = localTime(text).getTime()
  expect(time > Date.now() || time <= Date.now()).toBe(false)
})

test.each([
  [90_061_999, ['01', '01', '01', '01']],
  [123 * 86_400_000, ['123', '00', '00', '00']],
  [0, ['00', '00', '00', '00']],
  [-5000, ['00', '00', '00', '00']],
  [NaN, ['00', '00', '00', '00']],
])('%i ms are left', (ms, parts) => {
  expect(Object.values(timeLeft(ms))).toEqual(parts)
})

test.each([
  [90_061_000, [0, '25', '01', '01']],
  [-1, ['00', '00', '00', '00']],
])('a seckill with %i ms left shows its hours as they are', (ms, parts) => {
  expect(Object.values(seckillLeft(ms))).toEqual(parts)
})

test.each([
  [0, '00:00'],
  [75.9, '01:15'],
  [600, '10:00'],
  [7500, '125:00'],
])('%f seconds read %s', (seconds, text) => {
  expect(getNoteTime(seconds)).toBe(text)
})
