import { expect, test } from 'vitest'
import { durationText } from './duration'

test.each([
  [0, '00秒'],
  [65, '01分05秒'],
  [3605, '01时05秒'],
  [3725.9, '01时02分05秒'],
])('%f seconds took %s', (seconds, text) => {
  expect(durationText(seconds)).toBe(text)
})
