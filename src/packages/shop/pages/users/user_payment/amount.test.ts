/*
 * Checks both functions in a row, as the fault is sought in what wholeYuan leaves: '0.5' becomes
 * '0' and is refused.
 */
import { expect, test } from 'vitest'
import { amountFault, wholeYuan } from './amount'

test.each([
  ['12.5', '12', ''],
  ['007', '7', ''],
  ['50000', '50000', ''],
  ['50001', '50001', '充值金额最大值为50000'],
  ['00', '0', '充值金额不能为0'],
  ['0.5', '0', '充值金额不能为0'],
  ['', '', '充值金额必须为数字'],
  ['-5', '', '充值金额必须为数字'],
])('%j is taken as %j yuan: %s', (typed, money, fault) => {
  expect([wholeYuan(typed), amountFault(wholeYuan(typed))]).toEqual([money, fault])
})
