import { config } from './config'
import { forgetLaunchQuery, lockPortrait, log, navigation, networkType, phone, storage, takeClipboard, type Query } from './runtime'
import { callGate } from './services/gate'
import { getNotifyData } from './services/notice-check'
import { requestShop } from './services/request-shop'
import { getOrgInfo } from './services/school'
import { loadServerUrls } from './services/server'
import { checkToken } from './services/session'
import { allowLoginRedirect } from './services/to-login'
import { useDownloads } from './store/downloads'
import { globalData } from './store/global-data'
import { useLearner } from './store/learner'
import { useSchool } from './store/school'
import { useScreen } from './store/screen'
import { useSession } from './store/session'
import { sameId, type Id } from './utils/ids'

let linkToken = ''
/** The school before a link led to another one. */
let formerSchool: { orgDeptId: Id; lockOrgId: Id; childOrgId: Id | null } | undefined
let lastArguments = ''

/** Once for each run, without waiting for any answer. */
export function launch({ token = '', ...query }: Query): void {
  lockPortrait()
  if (query.deptId) query.orgDeptId = query.deptId
  storage.set('appQuery', query)
  linkToken = token
  forgetLaunchQuery(['token', 'memberId', 'orgDeptId', 'deptId'])

  navigation.onMove((move, page) => log.info(move, page.path))
  if (query.curMajorId) useLearner().setCurMajorId(query.curMajorId)
  storage.set('updateClose', 1)
  allowLoginRedirect()
  useDownloads().repairQueue()
  // The download plugins and the speed readings of the player are started here.
  void loadServerUrls()
}

/** Another app of the phone hands over a page to open. */
function openHandedOverPage(): void {
  if (!phone.launchArguments || phone.launchArguments === lastArguments) return
  lastArguments = phone.launchArguments
  try {
    const { page } = JSON.parse(lastArguments) as { page?: string }
    if (page) void navigation.open(page)
  } catch {
    // Arguments for somebody else.
  }
}

/** Another school ends the session; one that is already in use, or a branch of it, doesn't. */
function chooseSchool(orgDeptId: string): void {
  const school = useSchool()
  formerSchool = { orgDeptId: school.orgDeptId, lockOrgId: school.lockOrgId, childOrgId: school.childOrgId }
  const isBranch = Boolean(school.childOrgId) && sameId(orgDeptId, school.childOrgId)
  if (!sameId(orgDeptId, school.lockOrgId) && !isBranch) useSession().clearUserInfo()
  if (!isBranch) school.setChildOrgId('')
  school.setOrgDeptId(orgDeptId)
  school.setLockOrgId(orgDeptId)
}

/** Loads the school's settings. A link to a school that the service doesn't know leaves the app with its former one. */
async function enterSchool(): Promise<void> {
  const code = await getOrgInfo()
  // Still open: the next show asks again.
  if (code === undefined) return
  const former = formerSchool
  formerSchool = undefined
  if (!former || code === 200) return
  const school = useSchool()
  school.setOrgDeptId(former.orgDeptId || config.lockOrgId)
  school.setLockOrgId(former.lockOrgId || config.lockOrgId)
  school.setChildOrgId(former.childOrgId)
  await getOrgInfo()
}

/** The page that offers the app for download leaves its school on the clipboard. */
async function takeSchoolFromClipboard(): Promise<void> {
  const school = useSchool()
  try {
    const { orgDeptId = '' } = JSON.parse((await takeClipboard()) ?? '{}') as { orgDeptId?: string }
    if (orgDeptId) school.setLockOrgId(orgDeptId)
    school.setOrgDeptId(orgDeptId)
  } catch {
    // Something else was on the clipboard.
  }
}

/** Answers a promise only when the school isn't known at once. */
function decideSchool({ orgDeptId }: Query): Promise<void> | undefined {
  const school = useSchool()
  const known = school.orgDeptId || storage.get<string>('deptId')
  if (orgDeptId) chooseSchool(orgDeptId)
  else if (config.lockOrgId) {
    if (school.lockOrgId) return
    school.setOrgDeptId(config.lockOrgId)
    school.setLockOrgId(config.lockOrgId)
  } else if (known) school.setOrgDeptId(known)
  else return takeSchoolFromClipboard()
}

/** At start and at each return to the foreground, before any page hears of it. */
export function show(query: Query): void {
  openHandedOverPage()
  const waiting = decideSchool(query.deptId ? { ...query, orgDeptId: query.deptId } : query)
  if (waiting) void callGate.during(() => waiting.then(() => greet(query)))
  else greet(query)
}

/** The school is known: who is signed in, and what did the link ask for? */
function greet(query: Query): void {
  const preview = query.examPreview === '1'
  if (preview) useScreen().setExamPreview(1)
  else void callGate.during(enterSchool)
  const session = useSession()
  void checkToken({ linkToken, preview }).then(() => {
    if (session.isLogin) void getNotifyData()
  })
  linkToken = ''

  if (query.spread) {
    globalData.spread = query.spread
    if (session.isLogin) void requestShop.post('binding/spread', { spread: query.spread }).catch(() => null)
  }
  void networkType().then((type) => useScreen().setIsNetWork(type !== 'none'))
}
