import { expect, test } from 'vitest'
import { tagsOf } from './assessments'

const choice = (labelVal: string, ...ids: number[]) => ({ labelVal, labelName: labelVal.toUpperCase(), tags: ids.map((id) => ({ id })) })

test.each([
  [[choice('a', 7, 8), choice('b'), choice('c', 9)], 'a,b,c', '7,,9'],
  [[choice('a', 7), choice('b', 8)], ['b', 'a'], '7,8'],
  [[choice('a', 7), choice('b', 8)], 'b', '8'],
  [[choice('a', 7), choice('b')], 'b', ''],
  [[choice('a'), choice('b', 8)], 'b', undefined],
  [undefined, 'b', undefined],
])('of %j the choice %j says %j', (otherContent, value, tags) => {
  expect(tagsOf({ labelVal: 'x', labelName: '', type: 4, otherContent }, value)).toBe(tags)
})
