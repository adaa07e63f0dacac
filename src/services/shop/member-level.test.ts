/*
 * Checks the level reached and the bar's width at, between and beyond the levels.
 */
import { expect, it } from 'vitest'
import { levelProgress } from './member-level'

const levels = [0, 100, 500, 1000].map((experience) => ({ experience }))

// For 300, two of four are reached: (2 - 0.5 + 200 / 400) / 4 gives 50 percent.
it.each([
  [0, 0, 12.5],
  [100, 100, 37.5],
  [300, 100, 50],
  [1000, 1000, 87.5],
  [9000, 1000, 100],
  [-1, undefined, 0],
])('with an experience of %i the level of %s is reached, and the bar %s percent', (experience, current, widthLen) => {
  expect(levelProgress(levels, experience)).toEqual({ current, widthLen })
})
