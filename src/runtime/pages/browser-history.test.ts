/*
 * Runs the browser's history wrapper on the global history object, on jumps within and beyond its
 * entries.
 */
import { expect, test, vi } from 'vitest'
import { createBrowserHistory } from './browser-history'

test('asked for an entry that the browser no longer has, it stays and goes on', async () => {
  const browser = createBrowserHistory('/mobile/')
  const moved = vi.fn()
  browser.onMove(moved)
  browser.replace(7, '/a')
  browser.push(8, '/b?id=1', '/a')
  // No popstate answers this jump, so the promise resolves only when the LOST_MS timer fires.
  await browser.travel(-7)
  expect([browser.position(), browser.address()]).toEqual([8, '/b?id=1'])
  await browser.travel(-1)
  expect([browser.position(), browser.address()]).toEqual([7, '/a'])
  expect(moved).not.toHaveBeenCalled()
  history.forward()
  await vi.waitFor(() => expect(moved).toHaveBeenCalledOnce())
})
