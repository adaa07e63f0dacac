/*
 * Checks that toAddress encodes a record once and takes a text address as encoded already, even
 * where its escapes are malformed.
 */
import { expect, test } from 'vitest'
import { toAddress } from './address'

const name = '造价&计量 #1 100% a+b'

test('a record is encoded once and arrives as it was', () => {
  const first = toAddress('/a/b', { name, none: null, missing: undefined, empty: '' })
  expect(first.query).toEqual({ name, empty: '' })
  // Had the text been encoded again, its % signs would come back as %25 and the name would differ.
  expect(toAddress(first.full)).toEqual(first)
})

test.each([
  ['/a?x=100%', { x: '100%' }],
  ['/a?x=100%25&x=2', { x: '2' }],
  ['/a?x=%E9%A2%98100%', { x: '题100%' }],
  ['/a?x=c#&y', { x: 'c#', y: '' }],
  ['/a?x=a+b%2Bc&&', { x: 'a+b+c' }],
  ['/a?url=http://s/p?q=1', { url: 'http://s/p?q=1' }],
  ['a', {}],
])('an address given as text is taken as encoded: %s', (address, query) => {
  const read = toAddress(address)
  expect(read.path).toBe('/a')
  expect(read.query).toEqual(query)
})
