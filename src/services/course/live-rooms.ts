import { storedToken } from '@/calls'
import { config } from '@/config'
import { askPermission, handedOver, handOver } from '@/page'
import { encodeQuery, launchMiniProgram, livePlayer, notice, phone, toast, toAddress, type Page } from '@/runtime'
import { getQrcode } from '@/services/shop/page-codes'
import { useLearner } from '@/store/learner'
import type { Chapter, LiveRecord } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { readJson } from '@/utils/json'
import { rowsIn } from '@/utils/records'
import { isReady, LIVE_OVER } from './chapters'

// Who carries a live room. Those of all others are web pages.
const VIDEO_CLOUD = 3
const MINI_PROGRAM = 6

const PERMISSIONS = ['CAMERA', 'WRITE_EXTERNAL_STORAGE', 'READ_EXTERNAL_STORAGE', 'RECORD_AUDIO'].map((name) => `android.permission.${name}`)

/** While the app is being reviewed it asks beforehand for what a live room will need. */
export const mayOpenLive = async (): Promise<boolean> =>
  !useSchool().isReviewed || askPermission('观看直播和回放时需要访问您的相机、读写、录音权限', PERMISSIONS)

/** The school's own mini program, where the learner stays signed in. */
function goToWxLive({ liveNo, broId }: Chapter): Promise<boolean> {
  const { orgInfo, orgDeptId } = useSchool()
  const query = {
    orgDeptId,
    memberId: useSession().uid,
    liveNo,
    broId,
    curMajorId: useLearner().curMajorId || '',
    token: storedToken(),
  }
  const path = toAddress('/views/homes/home/home', query).full
  return launchMiniProgram({ id: orgInfo.wxLiveGhId ?? '', path, about: `直播间 ${liveNo}`, link: webRoomAddress({ vid: String(liveNo) }) })
}

/** On a phone without WeChat the mini program can't open. Another one that has it can scan a code. */
export const needsCode = ({ serviceProvider }: Chapter): boolean => sameId(serviceProvider, MINI_PROGRAM) && !phone.hasWechat

/** A picture of the code that opens a live room of the mini program. It rejects with the shop's reason. */
export async function liveCode(liveNo: Id): Promise<string> {
  const { orgInfo, orgDeptId } = useSchool()
  const { code } = await getQrcode({ appId: orgInfo.wxLiveAppId, liveNo, path: 'views/homes/home/home', pid: useSession().uid, orgDeptId })
  return code
}

function viewerName(): string {
  const { nickname, name } = useSession().userInfo
  return nickname || name || '用户'
}

async function openInPlugin(plugin: NonNullable<ReturnType<typeof livePlayer>>, lesson: Chapter): Promise<boolean> {
  const { ccLeaderAppId, ccOrgAppId } = useSchool().ccPlay
  const room = {
    roomId: lesson.liveNo ?? '',
    accountId: sameId(lesson.isLeader, 1) ? ccLeaderAppId : ccOrgAppId,
    userName: viewerName(),
  }
  const replays = lesson.liveStatus === LIVE_OVER ? (lesson.records ?? []) : []
  const replay = replays.find(isReady)
  if (replays.length && !replay) return false
  const { code, msg } = await notice.during(replay ? plugin.loginReplay({ ...room, recordId: replay.id, password: '' }) : plugin.loginLive(room))
  if (code !== 200) void toast(msg)
  return code === 200
}

/** What the web page of a live room is opened with. */
export interface WebRoom {
  vid: string
  isLeader: string
  serviceProvider: string
  password: string
}

function keptReplay(vid: string): string | undefined {
  const records = rowsIn(readJson<LiveRecord[]>(handedOver('liveData', vid)))
  return records?.find(({ replayUrl }) => replayUrl)?.replayUrl
}

/** Where a live room is watched on the web, or the replay that the phone keeps of it. */
export function webRoomAddress({ vid = '', isLeader, serviceProvider, password = '' }: Partial<WebRoom>): string {
  if (!sameId(serviceProvider, VIDEO_CLOUD)) return `${config.liveUrl}/watch/${encodeURIComponent(vid)}`
  const viewer = { viewertoken: password, autoLogin: true, viewername: viewerName() }
  const replay = keptReplay(vid)
  if (replay) return `${replay}${replay.includes('?') ? '&' : '?'}${encodeQuery(viewer)}`
  const { ccLeaderAppId, ccOrgAppId } = useSchool().ccPlay
  const userid = sameId(isLeader, 0) ? ccOrgAppId : ccLeaderAppId
  return `${config.cloudLiveUrl}/api/view/index?${encodeQuery({ roomid: vid, userid, ...viewer })}`
}

/** Takes the learner from a page to where a live lesson is watched, or its replay. Returns whether they got there. */
export async function openLive(lesson: Chapter, page: Pick<Page, 'open'>): Promise<boolean> {
  const { liveNo: vid, isLeader, serviceProvider, records } = lesson
  const plugin = livePlayer()
  if (sameId(serviceProvider, MINI_PROGRAM)) return goToWxLive(lesson)
  if (sameId(serviceProvider, VIDEO_CLOUD) && plugin) return openInPlugin(plugin, lesson)
  // The page finds the replays there.
  handOver('liveData', vid, records ?? [])
  return page.open('/packages/course/views/live/web/h5', { vid, isLeader, serviceProvider, password: '' })
}
