import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { handedOver, handOver } from '@/page'
import { messages, phone, storage } from '@/runtime'
import type { Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { openLive, webRoomAddress } from './live-rooms'

const opened = vi.hoisted(() => vi.fn<(where: string, ...facts: unknown[]) => void>())

vi.mock('@/runtime', async (importOriginal) => {
  const runtime = await importOriginal<typeof import('@/runtime')>()
  const shown = (where: string) => async (facts: { userName: string }) => {
    opened(where, facts)
    return facts.userName === '迟到' ? { code: 500, msg: '人数已满' } : { code: 200, msg: '' }
  }
  return {
    ...runtime,
    launchMiniProgram: async (program: object) => (opened('mini program', program), true),
    livePlayer: () => (runtime.phone.plugins['dh-livePlayer'] ? { loginLive: shown('room'), loginReplay: shown('replay') } : undefined),
  }
})

const replays = [{ id: 1, recordStatus: 0 }, { id: 2, recordStatus: 1 }]
const lesson = (serviceProvider: number | string, own: Partial<Chapter> = {}): Chapter =>
  ({ chapterId: 5, serviceProvider, liveNo: 'r5', broId: 'b5', isLeader: '0', liveStatus: 1, records: [], ...own }) as Chapter

const page = { open: async (address: string, query?: unknown) => (opened(address, query), true) }
const open = (chapter: Chapter): Promise<boolean> => openLive(chapter, page)

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  setActivePinia(createPinia())
  opened.mockClear()
  phone.plugins['dh-livePlayer'] = true
  useSession().setUserInfo({ userId: 7, nickname: '林小满' })
  useSchool().setCCPlay({ ccOrgAppId: 'school', ccLeaderAppId: 'platform', ccOrgSecret: '', ccLeaderSecret: '' })
  storage.set('token', 'secret')
})

const WEB = '/packages/course/views/live/web/h5'

test.each<[string, Chapter, [string, object] | undefined]>([
  ['of the video cloud, in the plugin', lesson(3), ['room', { roomId: 'r5', accountId: 'school', userName: '林小满' }]],
  ['of the platform’s own account', lesson('3', { isLeader: 1 }), ['room', { accountId: 'platform' }]],
  ['that is over, as its replay', lesson(3, { liveStatus: 3, records: replays }), ['replay', { recordId: 2, password: '' }]],
  ['whose replays aren’t ready, nowhere', lesson(3, { liveStatus: 3, records: replays.slice(0, 1) }), undefined],
  ['that is over without any, in its room', lesson(3, { liveStatus: 3, records: null }), ['room', { roomId: 'r5' }]],
  ['of anybody else, on a web page', lesson(1), [WEB, { vid: 'r5', isLeader: '0', serviceProvider: 1, password: '' }]],
])('a live lesson opens %s', async (_, chapter, where) => {
  expect(await open(chapter)).toBe(where !== undefined)
  expect(opened.mock.calls).toEqual(where ? [[where[0], expect.objectContaining(where[1])]] : [])
})

test('on a phone without the plugin a web page shows the room, and finds the replays', async () => {
  phone.plugins['dh-livePlayer'] = false
  await open(lesson(3, { records: replays }))
  expect(opened.mock.calls[0]![0]).toBe(WEB)
  expect(JSON.parse(handedOver('liveData', 'r5'))).toEqual(replays)
})

test('the school’s mini program keeps the learner signed in, and the phone shows no token', async () => {
  await open(lesson(6))
  const [, { path, about }] = opened.mock.calls[0] as [string, { path: string; about: string }]
  expect(path).toMatch(/^\/views\/homes\/home\/home\?orgDeptId=.*&memberId=7&liveNo=r5&broId=b5&curMajorId=&token=secret$/)
  expect(about).toBe('直播间 r5')
})

test('a plugin that refuses says why', async () => {
  useSession().setUserInfo({ userId: 8, nickname: '迟到' })
  expect(await open(lesson(3))).toBe(false)
  expect(messages.toast?.text).toBe('人数已满')
})

const viewer = 'viewertoken=&autoLogin=true&viewername=A%26B'

test.each<[string, Parameters<typeof webRoomAddress>[0], unknown[], string]>([
  ['of the school', { isLeader: '0' }, [], `/api/view/index?roomid=r5&userid=school&${viewer}`],
  ['of the platform', { isLeader: '1' }, [{ id: 1 }], `/api/view/index?roomid=r5&userid=platform&${viewer}`],
  ['with a replay', {}, [{ id: 1 }, { id: 2, replayUrl: 'https://live.test/2' }], `https://live.test/2?${viewer}`],
  ['whose replay has a query', {}, [{ id: 1, replayUrl: 'https://live.test/?id=1' }], `https://live.test/?id=1&${viewer}`],
  ['of another service', { serviceProvider: '1' }, [{ id: 1, replayUrl: 'https://live.test/1' }], '/watch/r5'],
])('the web shows a room %s', (_, query, records, address) => {
  useSession().setUserInfo({ userId: 7, nickname: 'A&B' })
  handOver('liveData', 'r5', records)
  expect(webRoomAddress({ vid: 'r5', serviceProvider: '3', password: '', ...query }).replace(location.origin, '')).toBe(address)
})

test('a reload finds the replay of its own room, whichever was opened since', async () => {
  phone.plugins['dh-livePlayer'] = false
  await open(lesson(3, { records: [{ id: 1, replayUrl: 'https://live.test/own' }] }))
  await open(lesson(3, { liveNo: 'r6', records: [{ id: 2, replayUrl: 'https://live.test/next' }] }))
  expect(webRoomAddress({ vid: 'r5', serviceProvider: '3' })).toContain('https://live.test/own?')
})
