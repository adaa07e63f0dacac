import { watch } from 'vue'
import { isOvertaken } from './calls/begun-by'
import { callGate } from './calls/gate'
import { config } from './config'
import {
  events,
  forgetLaunchQuery,
  lockPortrait,
  log,
  modal,
  navigation,
  networkType,
  onNetworkChange,
  phone,
  quietLine,
  restartApp,
  storage,
  tabStorage,
  untilFetched,
  type Query,
} from './runtime'
import type { Link } from './services/account/arrival'
import { checkToken, followPromoter } from './services/account/session'
import { findSchool, getOrgInfo, LONGER_TIMEOUT, type Found } from './services/school/school'
import { useLearner } from './store/learner'
import { useSchool } from './store/school'
import { useScreen } from './store/screen'
import { useSession } from './store/session'
import { LINK } from './store/traces'
import { sameId } from './utils/ids'
import { pause } from './utils/time'

/** In ms: so long a link's school may take before the learner hears of it, and between two tries to find it. */
const PATIENCE = 3000
const AGAIN = 2000

let lastArguments = ''

/** Few starts bring another school or member. */
const arrival = () => import('./services/account/arrival')

const later = () => untilFetched(() => import('./later'))

/** What the member has done and the service hasn't heard of. */
const sendWaiting = async (): Promise<void> => (await later()).sendAll()

const isOwnSchool = (id = ''): boolean => {
  const { lockOrgId, childOrgId } = useSchool()
  return [lockOrgId, childOrgId].some((own) => own && sameId(own, id))
}

/** A build of a school's own begins there. */
function enterBuildSchool(): void {
  const school = useSchool()
  if (!config.lockOrgId || school.lockOrgId) return
  school.setOrgDeptId(config.lockOrgId)
  school.setLockOrgId(config.lockOrgId)
}

/** What a link tells of whoever has followed it. */
function take({ curMajorId, spread }: Link): void {
  if (curMajorId) useLearner().followLink(curMajorId)
  if (spread) followPromoter(spread)
}

/** Once for each run, without waiting for any answer. */
export function launch({ token, ...query }: Query): void {
  lockPortrait()
  if (query.deptId) query.orgDeptId = query.deptId
  storage.set('appQuery', query)
  enterBuildSchool()
  // A card in a chat names the member in its own way.
  const { orgDeptId, curMajorId, spread, inviteeId } = query
  const link = { token, orgDeptId: isOwnSchool(orgDeptId) ? undefined : orgDeptId, curMajorId, spread: spread || inviteeId }
  const isVisit = Boolean(link.token || link.orgDeptId)
  if (isVisit || orgDeptId) tabStorage.set(LINK, isVisit ? JSON.stringify(link) : '')
  if (!isVisit) take(link)
  forgetLaunchQuery(['token', 'memberId', 'orgDeptId', 'deptId', 'curMajorId'])

  navigation.onMove((move, page) => log.info(move, page.path))
  storage.set('updateClose', 1)
  void quietLine().then(async () => {
    const { loadServerUrls, wakeQueue } = await later()
    void loadServerUrls()
    void wakeQueue()
  })
  onNetworkChange((type) => void (type === 'none' || sendWaiting()))
  watch(
    () => useSession().isLogin,
    () => void sendWaiting(),
  )
  // It is sent before the study tab is there.
  events.on('getTaskId', useLearner().setTaskId)
}

/** Another app of the phone hands over a page to open. */
function openHandedOverPage(): void {
  if (!phone.launchArguments || phone.launchArguments === lastArguments) return
  lastArguments = phone.launchArguments
  try {
    const { page } = JSON.parse(lastArguments) as { page?: string }
    if (page) void navigation.follow(page)
  } catch {
    // Arguments for somebody else.
  }
}

/** The school that the app serves: the one it has, else the one that it was downloaded for. */
async function enterOwnSchool(): Promise<void> {
  const school = useSchool()
  if (!config.lockOrgId && !school.orgDeptId) {
    const older = storage.get<string>('deptId')
    if (older) school.setOrgDeptId(older)
    else await (await untilFetched(arrival)).takeSchoolFromClipboard()
  }
  await getOrgInfo()
}

/** The member and the school may be others by now, or have changed. Who previews a paper is nobody's learner. */
function renew(isPreview: boolean): void {
  if (!isPreview)
    void checkToken().then(() => {
      if (!useSession().isLogin) return
      void sendWaiting()
      void later().then(({ getNotifyData }) => getNotifyData())
    })
  void enterOwnSchool()
}

/** Whoever signed in, or up, before it is there would do so at another school. Undefined: they have given up waiting. */
async function findLinkedSchool(id: string): Promise<Found> {
  let found: Found
  let isAwaited = true
  const search = async (): Promise<void> => {
    while (isAwaited && !(found = await findSchool(id, LONGER_TIMEOUT))) await pause(AGAIN)
  }
  const ended = search()
  await Promise.race([ended, pause(PATIENCE)])
  const content = '网络较慢，连上后会自动打开'
  if (!found) await modal({ title: '正在打开网校', content, confirmText: '不再等待', showCancel: false, until: ended })
  isAwaited = false
  return found
}

async function followLink(link: Link): Promise<void> {
  const [{ arrive }, found] = await Promise.all([untilFetched(arrival), link.orgDeptId ? findLinkedSchool(link.orgDeptId) : undefined])
  const left = await arrive(link, found)
  const isOpen = Boolean(left.token || left.orgDeptId)
  tabStorage.set(LINK, isOpen ? JSON.stringify(left) : '')
  if (!isOpen) take(left)
}

let following: Promise<void> | undefined

/** At start and at each return to the foreground, before any page hears of it. */
export function show(query: Query): void {
  if (isOvertaken()) return void restartApp()
  useLearner().reread()
  openHandedOverPage()
  const isPreview = query.examPreview === '1'
  if (isPreview) useScreen().setExamPreview(1)
  const link = tabStorage.get(LINK)
  if (!link) renew(isPreview)
  else
    following ??= callGate
      .deciding(() => followLink(JSON.parse(link) as Link).finally(() => renew(isPreview)))
      .catch((error) => log.error('link', error))
      .finally(() => (following = undefined))
  void networkType().then((type) => useScreen().setIsNetWork(type !== 'none'))
}
