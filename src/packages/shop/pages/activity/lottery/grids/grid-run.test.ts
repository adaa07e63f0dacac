/*
 * Tries all eight prizes from a fixed start and checks the path, not the times.
 */
import { expect, it } from 'vitest'
import { runOf } from './grid-run'

it('runs clockwise from place to place, and stops on the prize', () => {
  for (let winingIndex = 0; winingIndex < 8; winingIndex++) {
    const places = runOf({ startIndex: 3, totalCount: 3, winingIndex, speed: 100 }).map(({ place }) => place)
    expect([places[0], places.at(-1)]).toEqual([3, winingIndex])
    // Three rounds make 24 steps, and the start counts too: a prize on place 3 itself gives 25
    // places.
    expect(places.length).toBeGreaterThan(24)
    expect(places.every((place, index) => !index || place === (places[index - 1]! + 1) % 8)).toBe(true)
  }
})
