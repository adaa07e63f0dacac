/*
 * Checks which layout an address picks, as its place among layouts 2 to 5.
 */
import { expect, test } from 'vitest'
import { otherLayout } from './layouts'

const layouts = ['2', '3', '4', '5'].map((number) => otherLayout({ pageUrl: `/views/homes/home${number}/home${number}` }))

// Layout 1 gives undefined, hence -1; an address that doesn't match falls to layout 5, at place 3.
test.each([
  ['/views/homes/home1/home1', -1],
  ['/views/homes/home3/home3', 1],
  ['/views/homes/home1/home1/', 3],
  ['/views/homes/home1/home2', 3],
  [undefined, 3],
])('a template that names %s', (pageUrl, place) => expect(layouts.indexOf(otherLayout({ pageUrl })!)).toBe(place))
