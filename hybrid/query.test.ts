/*
 * Sets a fixed address and checks that getQueryVariable() returns the raw, still encoded value, or
 * an empty string.
 */
import { expect, it } from 'vitest'
import { getQueryVariable } from './query'

it.each([
  ['memberId', 'a=b='],
  ['YEAR', '2027'],
  ['name', '%E6%9E%97'],
  ['none', ''],
])('reads %s from the address, in any case and up to the next parameter', (name, value) => {
  history.replaceState(null, '', '?year=2027&MemberID=a=b=&name=%E6%9E%97')
  expect(getQueryVariable(name)).toBe(value)
})
