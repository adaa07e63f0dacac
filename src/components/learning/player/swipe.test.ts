/*
 * Follows made-up finger paths and checks which direction and length they come to mean, and which
 * second or level such a length leads to. Every path begins at (100, 100), and only the answer to
 * its last point is compared.
 */
import { expect, test } from 'vitest'
import { followFinger, levelAfter, secondAfter } from './swipe'

test.each<[string, [x: number, y: number][], ReturnType<ReturnType<typeof followFinger>>]>([
  ['a finger that hardly moves is a tap', [[5, -5]], undefined],
  ['the first direction holds', [[6, 0], [20, 30]], { isSideways: true, way: 6 }],
  ['no further sideways than up is up', [[8, -8], [3, -40]], { isSideways: false, way: -40 }],
  ['back again', [[-40, 3], [-2, 0]], { isSideways: true, way: -2 }],
])('%s', (_, moves, meant) => {
  const follow = followFinger({ x: 100, y: 100 })
  expect(moves.map(([x, y]) => follow({ x: 100 + x, y: 100 + y })).at(-1)).toEqual(meant)
})

// The film stands at 100 of 600 seconds. 200 of 800 px are a quarter of it, 150 seconds, which
// leads to 250; -200 would give -50 and is held at 0, 800 would give 700 and is held at 600. -1 px
// is 0.75 seconds, cut down to 0, so nothing moves.
test.each([[200, 250], [-200, 0], [800, 600], [-1, 100]])('%i px of 800 lead to second %i', (way, second) => {
  expect(secondAfter(way, 800, { currentTime: 100, duration: 600 })).toBe(second)
})

test('a film of unknown length has no other second', () => expect(secondAfter(300, 800, { currentTime: 0, duration: 0 })).toBe(0))

test.each([[-100, 1], [100, 0.3], [400, 0]])('%i px down of 200 lead from 0.8 to %d', (way, level) => {
  expect(levelAfter(way, 200, 0.8)).toBeCloseTo(level)
})
