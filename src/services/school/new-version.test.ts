import { expect, test } from 'vitest'
import { isNewer, versionName } from './new-version'

test.each([
  ['1.10.0', '1.9.0', true],
  ['1.9.0', '1.10.0', false],
  ['1.2.1', '1.2.0', true],
  ['1.2.1', '1.2.1', false],
  ['2.0', '1.9.9', true],
  ['1.2.0.1', '1.2', true],
  ['1.2', '1.2.0.1', false],
])('%s is newer than %s: %s', (version, than, newer) => {
  expect(isNewer(version, than)).toBe(newer)
})

test('a version code is shown level by level', () => {
  expect(versionName('203')).toBe('2.0.3')
  expect(versionName('')).toBe('')
})
