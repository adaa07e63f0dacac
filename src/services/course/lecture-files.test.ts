/*
 * Runs the function that `useLectureFiles` gives a page, with the phone's storage and the
 * browser's window calls replaced. By default `keepDownload` puts a blob into `disk`, `openKept`
 * reads it back by path, and `URL.createObjectURL` records in `opened` what is shown. The tests
 * compare the download calls, these blobs and the toast, all of which `beforeEach` resets.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { messages } from '@/runtime'
import { unlisted } from '@/store/downloads'
import { openPage } from '@/testing'
import { useLectureFiles } from './lecture-files'

/** What the phone keeps, by path. */
const { disk, keepDownload, NotKept } = vi.hoisted(() => ({
  disk: new Map<string, Blob>(),
  keepDownload: vi.fn(),
  NotKept: class extends Error {},
}))

// Vitest moves this call above the imports, so its factory can only use what `vi.hoisted` has made
// by then. For a path that `disk` lacks, `openKept` gives undefined: that is how a lost file
// looks.
vi.mock('@/runtime/kept-files', () => ({ keepDownload, NotKept, openKept: async (path: string) => disk.get(path) }))

const opened: Blob[] = []

beforeEach(() => {
  disk.clear()
  opened.length = 0
  messages.toast = null
  vi.stubGlobal('open', () => ({}))
  URL.revokeObjectURL = () => undefined
  URL.createObjectURL = (file) => String(opened.push(file as Blob))
  keepDownload.mockReset().mockImplementation(async (url: string) => {
    disk.set(url, new Blob([`%PDF ${url}`]))
    return { status: 200, path: url }
  })
})

const look = () => openPage(useLectureFiles).result
const fileAt = (link: string) => ({ link, name: '讲义' })

// Only the scheme at the start changes, not the one inside a query. The last host merely begins
// with the page's own origin, so it counts as foreign and gets https.
test.each([
  ['http://files.example/a/讲义.pdf', 'https://files.example/a/讲义.pdf'],
  ['https://files.example/a.pdf?from=http://b', 'https://files.example/a.pdf?from=http://b'],
  [`${location.origin}/a.pdf`, `${location.origin}/a.pdf`],
  [`${location.origin}.example/a.pdf`, `${location.origin}.example/a.pdf`.replace('http:', 'https:')],
])('%s is fetched from %s', async (link, address) => {
  await look()(fileAt(link))
  expect(keepDownload.mock.calls).toEqual([[address, link]])
})

test('a file is fetched once for each link, and again when the phone has lost it', async () => {
  const lookFile = look()
  const [one, other] = [fileAt('https://files.example/1/讲义.pdf'), fileAt('https://files.example/2/讲义.pdf')]
  for (const file of [one, other, one, other]) await lookFile(file)
  expect(keepDownload).toHaveBeenCalledTimes(2)
  // `toBe` asks for the very same blob: the third look reads what the first has stored.
  expect(opened[2]).toBe(opened[0])
  expect(opened[3]).toBe(opened[1])
  disk.clear()
  await lookFile(one)
  expect(keepDownload).toHaveBeenCalledTimes(3)
  expect(opened).toHaveLength(5)
})

test('nobody takes a file that is just coming for left over', async () => {
  const link = 'https://files.example/a.pdf'
  let coming: string[] = []
  // Copies `unlisted` while the download is still running; afterwards the set has to be empty,
  // even though the answer was a 404.
  keepDownload.mockImplementation(async () => (coming = [...unlisted], { status: 404 }))
  await look()(fileAt(link))
  expect(coming).toEqual([link])
  expect(unlisted.size).toBe(0)
})

test('a phone without room opens it all the same; one that can’t be had is said to be missing', async () => {
  keepDownload.mockRejectedValue(new NotKept())
  vi.stubGlobal('fetch', async () => new Response('%PDF'))
  const lookFile = look()
  await lookFile(fileAt('https://files.example/a.pdf'))
  expect(await opened[0]?.text()).toBe('%PDF')
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }))
  await lookFile(fileAt('https://files.example/a.pdf'))
  expect([opened.length, messages.toast?.text]).toEqual([1, '讲义打开失败'])
})

test('a page that comes in place of a file neither opens nor stays', async () => {
  const lookFile = look()
  const page = new Blob(['<script>steal()</script>'], { type: 'text/html' })
  for (const ending of ['pdf', 'docx']) {
    const file = fileAt(`https://files.example/a.${ending}`)
    // Only the first download brings the HTML page. The second look falls back to the default,
    // which stores a PDF; had the page been kept, no new download would replace it.
    keepDownload.mockImplementationOnce(async (url: string) => {
      disk.set(url, page)
      return { status: 200, path: url }
    })
    await lookFile(file)
    expect([opened.length, messages.toast?.text]).toEqual([0, '讲义打开失败'])
    await lookFile(file)
    // `pop()` also empties `opened` again, so the docx round can expect 0 as well.
    expect(await opened.pop()?.text()).toContain('%PDF')
  }
})
