/*
 * Checks by MIME type which files `openDocument` opens in a tab, counting calls of a stubbed
 * `open`; downloads end in a click that does nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openDocument } from './documents'

beforeEach(() => {
  URL.createObjectURL = () => 'blob:file'
  URL.revokeObjectURL = () => undefined
  // Returns an object, since a falsy result would make `openDocument` ask through a modal.
  vi.stubGlobal('open', vi.fn(() => ({})))
  HTMLAnchorElement.prototype.click = () => undefined
})

test.each([
  ['image/png', 1],
  ['image/svg+xml', 0],
  ['text/html', 0],
  ['application/xhtml+xml', 0],
  ['text/xml', 0],
  ['', 0],
])('a file that could run scripts as the app’s own never opens in a tab: "%s"', async (type, tabs) => {
  await openDocument(new Blob(['<script>steal()</script>'], { type }), '讲义')
  expect(open).toHaveBeenCalledTimes(tabs)
})
