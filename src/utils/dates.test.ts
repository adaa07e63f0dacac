/*
 * Checks that date texts are read as China's time whatever zone or mark they carry, and that
 * `formatDate` writes them back so.
 */
import { expect, test } from 'vitest'
import { schoolTime } from './dates'
import { formatDate } from './format-date'

test.each([
  ['2027-01-05 09:30:07', '2027-01-05 09:30:07'],
  ['2027-01-05T09:30:07.000Z', '2027-01-05 09:30:07'],
  ['2027-01-05T09:30:07.000+08:00', '2027-01-05 09:30:07'],
  ['2027/1/5 9:30', '2027-01-05 09:30:00'],
  ['2027-01-05', '2027-01-05 00:00:00'],
])('%s is read as the time in China, and written so', (text, read) => {
  const time = schoolTime(text)
  // The explicit offset makes the expected moment independent of the zone of the machine.
  expect(time).toEqual(new Date(`${read.replace(' ', 'T')}+08:00`))
  expect(formatDate(time)).toBe(read)
})

test.each([undefined, null, '', '待定', '09:30'])('%s is no date, and lies neither ahead nor behind', (text) => {
  const time = schoolTime(text).getTime()
  // An invalid date gives NaN, for which both comparisons are false.
  expect(time > Date.now() || time <= Date.now()).toBe(false)
})
