import { launchMiniProgram, livePlayer, notice, storage, toast, toAddress, type Page } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { isReady, LIVE_OVER } from './chapters'
import type { Chapter } from './course-api'
import { askPermission } from './permission'
import { storedToken } from './tokens'

// Who carries a live room. Those of all others are web pages.
const VIDEO_CLOUD = 3
const MINI_PROGRAM = 6

const PERMISSIONS = ['CAMERA', 'WRITE_EXTERNAL_STORAGE', 'READ_EXTERNAL_STORAGE', 'RECORD_AUDIO'].map((name) => `android.permission.${name}`)

/** While the app is being reviewed it asks beforehand for what a live room will need. */
export const mayOpenLive = async (): Promise<boolean> =>
  !useSchool().isAuditHide || askPermission('观看直播和回放时需要访问您的相机、读写、录音权限', PERMISSIONS)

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
  return launchMiniProgram({ id: orgInfo.wxLiveGhId ?? '', path: toAddress('/views/homes/home/home', query).full, about: `直播间 ${liveNo}` })
}

async function openInPlugin(plugin: NonNullable<ReturnType<typeof livePlayer>>, lesson: Chapter): Promise<boolean> {
  const { ccLeaderAppId, ccOrgAppId } = useSchool().ccPlay
  const { nickname, name } = useSession().userInfo
  const room = {
    roomId: lesson.liveNo ?? '',
    accountId: sameId(lesson.isLeader, 1) ? ccLeaderAppId : ccOrgAppId,
    userName: nickname || name || '用户',
  }
  const replays = lesson.liveStatus === LIVE_OVER ? (lesson.records ?? []) : []
  const replay = replays.find(isReady)
  if (replays.length && !replay) return false
  const { code, msg } = await notice.during(replay ? plugin.loginReplay({ ...room, recordId: replay.id, password: '' }) : plugin.loginLive(room))
  if (code !== 200) void toast(msg)
  return code === 200
}

/** Takes the learner from a page to where a live lesson is watched, or its replay. Returns whether they got there. */
export async function openLive(lesson: Chapter, page: Pick<Page, 'open'>): Promise<boolean> {
  const { liveNo: vid, isLeader, serviceProvider, records } = lesson
  const plugin = livePlayer()
  if (sameId(serviceProvider, MINI_PROGRAM)) return goToWxLive(lesson)
  if (sameId(serviceProvider, VIDEO_CLOUD) && plugin) return openInPlugin(plugin, lesson)
  // The page finds the replays there.
  storage.set('liveData', JSON.stringify(records ?? []))
  return page.open('/packages/course/views/live/web/h5', { vid, isLeader, serviceProvider, password: '' })
}
