/*
 * Checks which fault a withdrawal request is told, and what is kept of an amount as it is typed.
 */
import { expect, test } from 'vitest'
import type { WithdrawalRequest } from '@/services/shop/promotion'
import { amountIn, faultOf } from './withdrawal'

const bank: WithdrawalRequest = { extractType: 'bank', name: '乔木', cardum: '6222', bankName: '招商银行', money: '50' }

// Each case changes a valid bank request of exactly the least amount, 50. A lone point passes the
// check for decimals, as amountIn leaves it whole, and fails as no number.
test.each<[string, Partial<WithdrawalRequest>, string]>([
  ['the least amount', {}, ''],
  ['no holder', { name: '' }, '请填写持卡人姓名'],
  ['no card', { cardum: '' }, '请填写卡号'],
  ['no bank', { bankName: '' }, '请选择银行'],
  ['WeChat without a name', { extractType: 'weixin', name: '' }, '请填写微信号'],
  ['Alipay needs no card', { extractType: 'alipay', cardum: undefined, bankName: undefined }, ''],
  ['no amount', { money: '' }, '请填写提现金额'],
  ['a point alone', { money: '.' }, '请填写提现金额'],
  ['nothing', { money: '0.00' }, '请填写提现金额'],
  ['three decimals', { money: '50.001' }, '提现金额保留2位小数'],
  ['a cent too little', { money: '49.99' }, '提现金额不能低于50'],
])('%s', (_, given, fault) => {
  expect(faultOf({ ...bank, ...given }, 50)).toBe(fault)
})

// Further decimals are cut off, not rounded, and a leading minus leaves nothing.
test.each([['12.345', '12.34'], ['12.', '12.'], ['12元', '12'], ['-5', ''], ['1.2.3', '1.2']])('%s is taken as %s', (typed, amount) => {
  expect(amountIn(typed)).toBe(amount)
})
