/*
 * Pins down the arithmetic of prices: exact sums and products, two decimals, and the difference
 * between a price of 0 and none.
 */
import { expect, test } from 'vitest'
import { Add, isZero, Mul, Sub, twoDecimals, yuan } from './money'

test.each([
  [Add(0.1, 0.2), 0.3],
  [Add('19.90', undefined), 19.9],
  [Sub(1_000_000.1, '1000000'), 0.1],
  [Sub(100, 100.01), -0.01],
  [Mul(19.99, 3), 59.97],
  [Mul('1.15', 100), 115],
])('sums and products are exact: %d', (result, amount) => {
  expect(result).toBe(amount)
})

// 1.005 times 100 is 100.49999999999999 in binary fractions; `Mul` makes it 100.5 first, so that
// it rounds up to 101 and gives 1.01.
test.each([
  [1.005, '1.01'],
  [8.345, '8.35'],
  [199 / 360, '0.55'],
  ['123.4', '123.40'],
  [undefined, '0.00'],
])('%s has two decimals: %s', (amount, text) => {
  expect(twoDecimals(amount)).toBe(text)
})

test('a free course costs ¥0; an unknown price shows nothing, and is no price of 0', () => {
  const prices = [0, '0.00', '99.00', undefined, null, '', NaN]
  expect(prices.map(yuan)).toEqual(['¥0', '¥0.00', '¥99.00', '', '', '', ''])
  expect(prices.map(isZero)).toEqual([true, true, false, false, false, false, false])
})
