/*
 * Drives the download queue through its public functions and checks the statuses in the store,
 * while the school's calls, the kept files and the phone's plugin are mocked. A test queues
 * lessons or writes the lists itself, the real runner carries them out one at a time, and the
 * mocks decide how each step ends. Stores, storage and most mocks are renewed before each test,
 * but the runner's module variables aren't. A lesson that would stay in transfer therefore has to
 * be stopped before a further test can use the queue.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { refuse, unanswered } from '@/calls'
import { COMMON_ACCOUNT } from '@/cloud-account'
import { events, installPages, messages, NoAnswer } from '@/runtime'
import { useDownloads } from '@/store/downloads'
import type { Chapter, DownloadItem } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { deleteDownloads } from './finished'
import { wakeQueue } from './launch'
import { leaveQueue } from './lists'
import { running } from './progress'
import { downloadVideoArr } from './queue'
import { downloadStart, downloadStop } from './runner'

/** The phone's files by name, what the school answers by lesson, and how a transfer ends. */
const { disk, answers, transfer, opening, phone } = vi.hoisted(() => ({
  phone: { plugin: undefined as object | undefined },
  opening: vi.fn(async () => ({ size: 1 })),
  disk: { names: [] as string[] | undefined },
  answers: { begin: vi.fn(), address: vi.fn(), end: vi.fn(), school: vi.fn() },
  transfer: vi.fn(),
}))

// Vitest lifts these factories above the imports, so what they use has to come from `vi.hoisted`.
vi.mock('@/runtime/kept-files', () => ({
  canKeep: () => true,
  keepForGood: async () => true,
  fileAt: (path: string) => path,
  fileNameOf: async (name: string) => name,
  // While `disk.names` is undefined this answers undefined, the case in which `tidy` can't tell
  // which files there are and removes none. Otherwise it hands out a copy of the names as they are
  // at the time of the call.
  listKept: async () => disk.names && [...disk.names],
  removeKept: async (name: string) => void (disk.names = disk.names!.filter((other) => other !== name)),
  openKept: opening,
  keepDownload: transfer,
  NoRoom: class extends Error {},
}))
// Read anew at each call, so a test can set `phone.plugin` after the modules have been loaded.
vi.mock('@/runtime/download-plugin', () => ({ downloadPlugin: () => phone.plugin }))
vi.mock('./calls', () => ({ logBegin: answers.begin, askAddress: answers.address, logEnd: answers.end, isSchoolThere: answers.school }))

const lesson = (id: number) => ({ chapterId: id, chapterName: `第${id}讲`, videoId: id }) as Chapter
const queue = (...ids: number[]) => downloadVideoArr(ids.map(lesson), { courseId: 1, selectCourseId: 1 })
/**
 * A lesson as an earlier run left it in the lists. Its path equals its id, and `fileAt` and
 * `fileNameOf` change nothing here, so lesson 2 matches the name '2' in `disk.names`.
 */
const item = (videoId: number, downloadStatus: number) =>
  ({ chapterId: videoId, videoId, downloadStatus, selectCourseId: 1, videoPath: String(videoId) }) as DownloadItem
const course = (courseId: number) => ({ courseId, courseName: '', courseType: 1, useStatus: 2, chapters: [] })
/**
 * The statuses in queue order: 0 waits, 1 runs, 2 is finished and -1 has failed. A finished lesson
 * keeps its place in this list, besides being added to `downloadArr`.
 */
const states = () => useDownloads().downloadingArr.map(({ downloadStatus }) => downloadStatus)

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  messages.modals = []
  disk.names = []
  phone.plugin = undefined
  // Without a login `downloadStart` would only note that the queue is due and lead to the login
  // page.
  useSession().setUserInfo({ userId: 5 })
  answers.begin.mockReset().mockResolvedValue({ downloadId: 7 })
  // The address carries the id on to the transfer, which drops the slash: lesson 3 gets '/3' and
  // is kept at path '3'.
  answers.address.mockReset().mockImplementation(async ({ videoId }: DownloadItem) => `/${videoId}`)
  answers.end.mockReset()
  answers.school.mockReset().mockResolvedValue(true)
  transfer.mockReset().mockImplementation(async (url: string) => ({ status: 200, path: url.slice(1) }))
})

test('lessons arrive in the order of queuing, each of them once', async () => {
  const onUpdate = vi.fn()
  const stop = events.on('update', onUpdate)
  queue(3, 1)
  queue(1, 2)
  await vi.waitFor(() => expect(useDownloads().downloadIdArr).toEqual([3, 1, 2]))
  queue(3)
  // Five lessons were asked for in all, but 1 and 3 were known the second time. So three are
  // listed, and `update` came once for each.
  expect([states(), onUpdate.mock.calls.length]).toEqual([[2, 2, 2], 3])
  stop()
})

test('a lesson arrives though the school answers nothing to its record', async () => {
  answers.begin.mockResolvedValue(null)
  queue(1)
  await vi.waitFor(() => expect(states()).toEqual([2]))
})

test.each([
  ['its record is refused', () => answers.begin.mockRejectedValueOnce(refuse('refused', 'no'))],
  ['its address is refused', () => answers.address.mockRejectedValueOnce(refuse('refused', 'no'))],
  ['its file isn’t there', () => transfer.mockResolvedValueOnce({ status: 404 })],
  ['a page comes in place of its file', () => transfer.mockResolvedValueOnce({ status: 200 })],
])('a lesson fails when %s; those behind it arrive, and it is offered again', async (_, refuse) => {
  // This is the row's own function, which hides the imported `refuse`. It spoils one answer only,
  // so lesson 2 and the second attempt at lesson 1 get the usual ones.
  refuse()
  queue(1, 2)
  // The question comes only when no lesson waits or runs any more: lesson 1 fails, lesson 2
  // arrives, and then `downloadStart` finds the failed one.
  await vi.waitFor(() => expect(messages.modals).toHaveLength(1))
  expect(states()).toEqual([-1, 2])
  messages.modals[0]!.answer(true)
  await vi.waitFor(() => expect(states()).toEqual([2, 2]))
})

test.each([
  ['stopped', downloadStop, [0, 0]],
  ['deleted', () => leaveQueue(lesson(1)), [0]],
  ['given up by who signs out', () => useDownloads().setDownloadingArr([]), []],
])('a lesson that is %s while its address is asked for isn’t fetched', async (_, act, left) => {
  let answer = (_address: string): void => undefined
  answers.address.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  queue(1, 2)
  await vi.waitFor(() => expect(answers.address).toHaveBeenCalled())
  act()
  answer('/1')
  // Nothing tells that a transfer has not begun, so the late address gets 20 ms of real time to do
  // harm.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(transfer).not.toHaveBeenCalled()
  expect(states()).toEqual(left)
  downloadStart()
  await vi.waitFor(() => expect(states()).toEqual(left.map(() => 2)))
  // The abandoned attempt never reached the transfer, so there is one call for each lesson left:
  // 2, 1 or 0.
  expect(transfer).toHaveBeenCalledTimes(left.length)
})

test('a line that breaks again and again without bringing anything fails a lesson; one that brings something doesn’t', async () => {
  vi.useFakeTimers()
  // `onPart` reports that the transfer moved, which sets the count of vain attempts back. The size
  // of 100 differs from the 1 that `opening` gives, so the stored part isn't taken for a whole
  // file and the next attempt does transfer.
  const broken = (brings: boolean) => async (_url: string, _name: string, { onPart }: { onPart: (part: object) => void }) => {
    if (brings) onPart({ path: '1', size: 100, written: 10 })
    throw new NoAnswer()
  }
  for (let count = 0; count < 8; count++) transfer.mockImplementationOnce(broken(true))
  queue(1)
  await vi.advanceTimersByTimeAsync(12_000)
  expect(states()).toEqual([2])
  transfer.mockImplementation(broken(false))
  queue(2)
  await vi.advanceTimersByTimeAsync(12_000)
  expect(states()).toEqual([2, -1])
  // Lesson 1 takes eight breaks and the attempt that succeeds, 9 calls. Lesson 2 is given up after
  // 5 that brought nothing.
  expect(transfer).toHaveBeenCalledTimes(9 + 5)
  vi.useRealTimers()
})

test('at the start the queue waits, and files and lists agree again', async () => {
  const downloads = useDownloads()
  downloads.setDownloadingArr([item(1, 2), item(2, 1), item(3, -1)])
  downloads.setDownloadArr([item(4, 2), item(5, 2)])
  downloads.setDownloadNotes([{ name: '', link: '', filePath: 'note' }])
  downloads.setDownloadCourseArr([course(1), course(9)])
  disk.names = undefined
  await wakeQueue()
  // Lesson 1 was finished and leaves the queue, 2 was running and now waits, 3 stays failed. With
  // the files unknown, 4 and 5 both stay.
  expect([states(), downloads.downloadIdArr]).toEqual([[0, -1], [4, 5]])
  disk.names = ['2', '4', 'note', 'left']
  await wakeQueue()
  // '2' is named by a queued lesson, '4' by a finished one and 'note' by the notes; nothing names
  // 'left'. Lesson 5 has no file and goes from the list below, as does course 9, which no lesson
  // uses.
  expect(disk.names).toEqual(['2', '4', 'note'])
  expect(downloads.downloadIdArr).toEqual([4])
  expect(downloads.downloadCourseArr.every(({ courseId }) => sameId(courseId, 1))).toBe(true)
  expect(transfer).not.toHaveBeenCalled()
})

test('a deleted lesson leaves the queue and the disk, and can be queued again', async () => {
  queue(1)
  await vi.waitFor(() => expect(states()).toEqual([2]))
  // The mocked transfer writes nothing to the disk, so the file is put there by hand.
  disk.names = ['1']
  await deleteDownloads(useDownloads().downloadArr)
  expect([states(), disk.names]).toEqual([[], []])
  queue(1)
  await vi.waitFor(() => expect(transfer).toHaveBeenCalledTimes(2))
})

test('while the school can’t be reached the lessons wait, and then they arrive', async () => {
  vi.useFakeTimers()
  answers.school.mockResolvedValue(false)
  answers.address.mockRejectedValue(unanswered())
  queue(1, 2)
  await vi.advanceTimersByTimeAsync(600_000)
  // After ten minutes lesson 1 still runs and 2 still waits: silence fails no lesson as long as
  // the school itself is out of reach.
  expect([states(), running.value.downloadSpeed]).toEqual([[1, 0], '等待网络'])
  answers.address.mockResolvedValue('/1')
  await vi.advanceTimersByTimeAsync(12_000)
  expect(states()).toEqual([2, 2])
  vi.useRealTimers()
})

test('a lesson about which a school that is there says nothing holds up no other', async () => {
  vi.useFakeTimers()
  // The school counts as reachable here, by the default of `answers.school`, so the silence is
  // held against lesson 1 alone.
  answers.address.mockImplementation(async ({ videoId }: DownloadItem) => (videoId === 1 ? Promise.reject(unanswered()) : '/2'))
  queue(1, 2)
  await vi.advanceTimersByTimeAsync(12_000)
  expect(states()).toEqual([-1, 2])
  vi.useRealTimers()
})

test('a lesson that is queued while the app still looks after the former ones arrives behind them', async () => {
  const downloads = useDownloads()
  downloads.setDownloadArr([])
  downloads.setDownloadingArr([item(1, 1)])
  let open = (_file: { size: number }): void => undefined
  opening.mockReturnValueOnce(new Promise((resolve) => (open = resolve)))
  const woken = wakeQueue()
  await vi.waitFor(() => expect(opening).toHaveBeenCalled())
  queue(2)
  open({ size: 1 })
  await woken
  await vi.waitFor(() => expect(downloads.downloadIdArr).toEqual([1, 2]))
})

test('a plugin that takes no sessions brings nothing: lessons of the video cloud come as files', async () => {
  // It lacks `setSdkSid`, which the plugins in the later tests have. The lesson has a `ccVideoId`
  // and would go to a usable plugin, but now takes the way of `plainTransfer`.
  phone.plugin = { android: { getFilePath: () => '' } }
  await wakeQueue()
  downloadVideoArr([{ ...lesson(1), videoId: null, ccVideoId: 'c' }], { courseId: 1, selectCourseId: 1 })
  await vi.waitFor(() => expect(states()).toEqual([2]))
})

test('the plugin brings a lesson from the account in which it plays', async () => {
  const startWithDownload = vi.fn()
  phone.plugin = { android: { getFilePath: () => '', setSdkSid: () => undefined, setDownloadPause: () => undefined, update: () => undefined, startWithDownload } }
  // Answers the request for a session, which has to succeed before the plugin is told to start.
  vi.stubGlobal('fetch', async () => Response.json({ code: 200, data: { sdkSid: 's', expire: 60 } }))
  const school = useSchool()
  school.setOrgDeptId(1)
  school.setAccountsOf(1)
  school.setCCPlay({ ccOrgAppId: 'school', ccLeaderAppId: 'platform' })
  downloadVideoArr([{ ...lesson(1), ccVideoId: 'c', isLeader: '0', serviceProvider: '11' }], { courseId: 1, selectCourseId: 1 })
  await vi.waitFor(() => expect(startWithDownload).toHaveBeenCalledWith([expect.objectContaining({ videoId: 'c', userId: COMMON_ACCOUNT })]))
  // This plugin never reports an end, so the lesson would run on and keep the runner awake, and
  // later tests couldn't start their queues. Stopping sets it to waiting, which aborts the
  // transfer.
  downloadStop()
  vi.unstubAllGlobals()
})

// Android is told a list with the video's id, an iPhone the very `iosCache` that was stored with
// the lesson.
test.each([
  ['Android', 'android', undefined, [{ videoId: 'c' }]],
  ['an iPhone', 'ios', { videoId: 'c', state: 1 }, { videoId: 'c', state: 1 }],
])('after a restart the plugin of %s hears that a lesson was deleted which it had begun', async (_, system, iosCache, told) => {
  const setDownloadDelete = vi.fn()
  phone.plugin = { [system]: { getFilePath: () => '', setSdkSid: () => undefined, setDownloadDelete } }
  useDownloads().setDownloadingArr([{ ...item(1, 0), videoId: null, ccVideoId: 'c', iosCache }])
  await wakeQueue()
  leaveQueue({ ccVideoId: 'c' })
  await vi.waitFor(() => expect(setDownloadDelete).toHaveBeenCalledWith(told))
})

test('a login that lapses stops the queue, which goes on once the member is back', async () => {
  await wakeQueue()
  transfer.mockReturnValue(new Promise(() => undefined))
  queue(1, 2)
  await vi.waitFor(() => expect(transfer).toHaveBeenCalled())
  useSession().clearUserInfo({ hasLapsed: true })
  // Checked without waiting: the running lesson has to be set back in the same step in which the
  // login lapses.
  expect(states()).toEqual([0, 0])
  await nextTick()
  useSession().leave()
  useSession().setUserInfo({ userId: 5 })
  // The same member is back, so the queue goes on by itself with lesson 1, the first that waits.
  // It stays at 1 because the transfer never settles.
  await vi.waitFor(() => expect(states()).toEqual([1, 0]))
})
