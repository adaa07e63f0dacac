/*
 * Checks that a handed-over text can be read back though each write to browser storage throws.
 */
import { expect, test, vi } from 'vitest'
import { handedOver, handOver } from './hand-over'

test('the next page finds what was handed to it, also where the browser keeps nothing', () => {
  const store = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  // The empty text comes second: it must replace 'name' under the same key.
  for (const text of ['name', '']) {
    handOver('proof', 7, text)
    expect(handedOver('proof', 7)).toBe(text)
  }
  store.mockRestore()
})
