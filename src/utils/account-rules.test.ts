import { expect, test } from 'vitest'
import { isMobile, passwordFault } from './account-rules'

const LENGTH = '密码规则为8-20位字母加数字'
const KINDS = '输入密码必须包含大小写和数字'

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
