/*
 * Checks that openDownload drops a lesson only when its file is known to be missing. A phone that
 * fails to answer counts as having the file.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useDownloads } from '@/store/downloads'
import { openDownload } from './finished'
import { finished, keepFilms } from './testing'

beforeEach(() => setActivePinia(createPinia()))

const failure = new DOMException('', 'InvalidStateError')
const opening = () => vi.spyOn(navigator.storage, 'getDirectory')

test.each([
  ['whose file is there stays', [1], () => undefined, true],
  ['whose file is gone leaves the lists', [], () => undefined, false],
  ['stays when the phone fails once', [1], () => opening().mockRejectedValueOnce(failure), true],
  ['stays when the phone can’t tell', [1], () => opening().mockRejectedValue(failure), true],
])('a lesson %s', async (_, films, fail, stays) => {
  keepFilms(...films)
  useDownloads().setDownloadArr([finished(1)])
  fail()
  expect(await openDownload(finished(1))).toBe(stays)
  // The answer alone isn't enough: a lesson without its file must also have left the stored list,
  // and no other outcome may touch it.
  expect(useDownloads().downloadIdArr).toEqual(stays ? [1] : [])
})
