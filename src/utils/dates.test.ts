import { expect, test } from 'vitest'
import { localTime } from './dates'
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
