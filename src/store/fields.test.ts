/*
 * Stores one value in a kept field, then builds the table anew to see what `readKept` takes over.
 */
import { expect, test } from 'vitest'
import { kept, useFields } from './fields'

test.each<[unknown, unknown, unknown]>([
  [true, false, false],
  [20, 0, 0],
  ['blue', '', 'blue'],
  ['blue', null, 'blue'],
  [[1], false, [1]],
  [[1], [], []],
])('what starts as %j and is stored as %j starts again as %j', (initial, stored, after) => {
  const start = () => useFields({ choice: kept(initial) })
  localStorage.clear()
  const first = start()
  expect(first.choice.value).toEqual(initial)
  first.setChoice(stored)
  expect(first.choice.value).toEqual(stored)
  // A stored false is read back over true, but not over [1], whose type differs.
  expect(start().choice.value).toEqual(after)
})
