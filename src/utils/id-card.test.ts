/*
 * Checks the shape test of identity numbers by whole numbers that pass and near misses that differ
 * in one place.
 */
import { expect, it } from 'vitest'
import { isIdCard } from './id-card'

// Lengths of 17 and 19 fail, as does an X before the end.
it.each([
  ['430104199203041234', true],
  ['43010419920304123x', true],
  ['43010418991231123X', true],
  ['430104300001011234', true],
  ['430104199213041234', false],
  ['430104199200041234', false],
  ['430104199203001234', false],
  ['430104199203321234', false],
  ['430104179203041234', false],
  ['030104199203041234', false],
  ['43010419920304123', false],
  ['4301041992030412345', false],
  ['43010419920304X234', false],
])('the identity number %s: %s', (number, isOne) => {
  expect(isIdCard(number)).toBe(isOne)
})
