/*
 * Checks putRight with 30 as the most, including text that is no number.
 */
import { expect, it } from 'vitest'
import { putRight } from './number-field'

it.each([
  ['45', '30'],
  ['30', '30'],
  ['0', '1'],
  ['-3', '1'],
  ['2.5', '2'],
  [' 7 ', '7'],
  ['', ''],
  ['abc', ''],
])('puts "%s" right as "%s"', (typed, shown) => {
  expect(putRight(typed, 30)).toBe(shown)
})
