/*
 * Checks which id and provider askAddress sends for a lesson, by catching its request in a stubbed
 * fetch and reading the query.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, phone } from '@/runtime'
import type { DownloadItem } from '@/store/records'
import { askAddress } from './calls'

beforeEach(() => {
  setActivePinia(createPinia())
  installPages([])
})

// With both ids the plugin decides: 'c' and '3' with it, '1' and '1' without. With one id, that
// one is sent.
test.each([
  [{ videoId: 1, ccVideoId: 'c' }, false, { videoId: '1', serviceProvider: '1' }],
  [{ videoId: 1, ccVideoId: 'c' }, true, { videoId: 'c', serviceProvider: '3' }],
  [{ videoId: 1 }, true, { videoId: '1', serviceProvider: '1' }],
  [{ ccVideoId: 'c' }, false, { videoId: 'c', serviceProvider: '3' }],
])('the file of %j, on a phone with the download plugin: %s', async (lesson, hasPlugin, asked) => {
  phone.plugins['HD-CCView-CCDownload'] = hasPlugin
  const fetched = vi.fn(async (_url: string) => Response.json({ code: 200, data: '/film' }))
  vi.stubGlobal('fetch', fetched)
  await askAddress(lesson as DownloadItem)
  expect(Object.fromEntries(new URL(fetched.mock.calls[0]![0]).searchParams)).toMatchObject(asked)
})
