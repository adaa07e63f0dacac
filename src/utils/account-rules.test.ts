/*
 * Checks the rules for passwords, mobile numbers and account names at their limits, with the exact
 * messages that people see.
 */
import { expect, test } from 'vitest'
import { accountIn, bareNumber, isMobile, passwordFault } from './account-rules'

const LENGTH = '密码规则为8-20位字母加数字'
const KINDS = '输入密码必须包含大小写和数字'

// With all kinds present, 7 and 21 characters fail while 8 and 20 pass. Other characters count
// towards the length and are not refused.
test.each([
  ['Abcdef1', LENGTH],
  ['Abcdefg1', ''],
  ['Abcdefghijklmnopqr12', ''],
  ['Abcdefghijklmnopqrs12', LENGTH],
  ['abcdefg1', KINDS],
  ['ABCDEFG1', KINDS],
  ['Abcdefgh', KINDS],
  ['Ab1 #中文字', ''],
])('a new password %s: %s', (password, fault) => {
  expect(passwordFault(password)).toBe(fault)
})

test('a mobile number has eleven digits and begins with 13 to 19', () => {
  const numbers = ['13000000000', '19999999999', '12000000000', '1390000000', '139000000000', '139 0000000']
  expect(numbers.filter(isMobile)).toEqual(['13000000000', '19999999999'])
})

// A bare 86 is dropped only before a 1 with ten more characters, so `8612345678` stays whole.
// Hyphens go only from what begins like a mobile number.
test.each([
  ['198 0000 0091', '19800000091'],
  ['+86 198-0000-0091', '19800000091'],
  ['\u202d+8619800000091\u202c', '19800000091'],
  ['008619800000091', '19800000091'],
  ['86 19800000091', '19800000091'],
  // Somebody corrects its first digit.
  ['8612345678', '8612345678'],
  ['010-12345678', '010-12345678'],
])('the number %s is %s', (written, number) => {
  expect(bareNumber(written)).toBe(number)
})

test('an account that isn’t a number is taken as it stands', () => {
  expect(['+86 198 0000 0091', ' li ming-1 ', '86 19800000091'].map(accountIn)).toEqual(['19800000091', 'li ming-1', '19800000091'])
})
